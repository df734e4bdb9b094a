#include "engine/video/Film.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

#include <algorithm>
#include <stdexcept>

namespace Engine {

static int Check(int result) {
    if (result >= 0) return result;
    char why[AV_ERROR_MAX_STRING_SIZE] = {};
    av_strerror(result, why, sizeof why);
    throw std::runtime_error(why);
}

class FilmFile final : public Film {
public:
    FilmFile(const std::filesystem::path& path, int width, int height);
    void Next(double seconds) override;
    void Rewind() override;
    double length() const override;

private:
    struct Free {
        void operator()(AVFormatContext* file) const { avformat_close_input(&file); }
        void operator()(AVCodecContext* decoder) const { avcodec_free_context(&decoder); }
        void operator()(AVFrame* frame) const { av_frame_free(&frame); }
        void operator()(AVPacket* packet) const { av_packet_free(&packet); }
        void operator()(SwsContext* scaler) const { sws_freeContext(scaler); }
    };
    bool Decode();

    std::unique_ptr<AVFormatContext, Free> file;
    std::unique_ptr<AVCodecContext, Free> decoder;
    std::unique_ptr<AVFrame, Free> frame{av_frame_alloc()};
    std::unique_ptr<AVPacket, Free> packet{av_packet_alloc()};
    std::unique_ptr<SwsContext, Free> scaler;
    int stream = 0;
};

FilmFile::FilmFile(const std::filesystem::path& path, int width, int height) : Film(width, height) {
    av_log_set_level(AV_LOG_FATAL);  // faults are told by whoever plays the film
    AVFormatContext* opened = nullptr;
    Check(avformat_open_input(&opened, ("file:" + path.string()).c_str(), nullptr, nullptr));
    file.reset(opened);
    Check(avformat_find_stream_info(file.get(), nullptr));
    const AVCodec* codec = nullptr;
    stream = Check(av_find_best_stream(file.get(), AVMEDIA_TYPE_VIDEO, -1, -1, &codec, 0));
    decoder.reset(avcodec_alloc_context3(codec));
    Check(avcodec_parameters_to_context(decoder.get(), file->streams[stream]->codecpar));
    Check(avcodec_open2(decoder.get(), codec, nullptr));
}

bool FilmFile::Decode() {
    for (;;) {
        int result = avcodec_receive_frame(decoder.get(), frame.get());
        if (result == AVERROR_EOF) return false;
        if (result != AVERROR(EAGAIN)) return Check(result), true;
        result = av_read_frame(file.get(), packet.get());
        if (result < 0)
            avcodec_send_packet(decoder.get(), nullptr);  // the end: what is still inside comes out
        else if (packet->stream_index == stream)
            Check(avcodec_send_packet(decoder.get(), packet.get()));
        av_packet_unref(packet.get());
    }
}

void FilmFile::Next(double seconds) {
    const AVStream& source = *file->streams[stream];
    int64_t start = source.start_time == AV_NOPTS_VALUE ? 0 : source.start_time;
    do {
        if (!Decode()) {
            over = true;
            return;
        }
        if (frame->best_effort_timestamp != AV_NOPTS_VALUE)
            shownAt = double(frame->best_effort_timestamp - start) * av_q2d(source.time_base);
    } while (shownAt < seconds);
    scaler.reset(sws_getCachedContext(scaler.release(), frame->width, frame->height,
                                      AVPixelFormat(frame->format), width, height, AV_PIX_FMT_RGBA,
                                      SWS_BILINEAR, nullptr, nullptr, nullptr));
    if (!scaler) throw std::runtime_error("its kind of picture is unknown");
    uint8_t* planes[] = {rgba.data()};
    int lines[] = {width * 4};
    sws_scale(scaler.get(), frame->data, frame->linesize, 0, frame->height, planes, lines);
}

void FilmFile::Rewind() {
    Check(av_seek_frame(file.get(), stream, 0, AVSEEK_FLAG_BACKWARD));
    avcodec_flush_buffers(decoder.get());
    shownAt = 0;
    over = false;
}

double FilmFile::length() const {
    return std::max(double(file->duration) / AV_TIME_BASE, shownAt);
}

// What engine/video looks for here.
extern "C" Film* OpenFilm(const std::filesystem::path& path, int width, int height) {
    return new FilmFile(path, width, height);
}

}  // namespace Engine
