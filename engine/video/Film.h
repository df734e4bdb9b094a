#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <vector>

struct AVFormatContext;
struct AVCodecContext;
struct AVFrame;
struct AVPacket;
struct SwsContext;

namespace Engine {

// Private to this room: reads a film picture by picture, each brought to the size asked for. Raises
// std::runtime_error for a file that it can't read. May work in a thread of its own, but only in one at a
// time.
class Film {
public:
    Film(const std::filesystem::path& file, int width, int height);

    const int width, height;    // of its pictures
    void Next(double seconds);  // to the first picture that is due then or later
    void Rewind();

    bool isOver() const { return over; }  // there was no next picture
    const std::vector<uint8_t>& pixels() const { return rgba; }
    double time() const { return shownAt; }  // when the picture is due
    double length() const;

private:
    struct Free {
        void operator()(AVFormatContext* file) const;
        void operator()(AVCodecContext* decoder) const;
        void operator()(AVFrame* frame) const;
        void operator()(AVPacket* packet) const;
        void operator()(SwsContext* scaler) const;
    };
    bool Decode();

    std::unique_ptr<AVFormatContext, Free> file;
    std::unique_ptr<AVCodecContext, Free> decoder;
    std::unique_ptr<AVFrame, Free> frame;
    std::unique_ptr<AVPacket, Free> packet;
    std::unique_ptr<SwsContext, Free> scaler;
    int stream = 0;
    std::vector<uint8_t> rgba;
    double shownAt = 0;
    bool over = false;
};

}  // namespace Engine
