/*
 * Encodes a one-second film of ten flat grey pictures and plays it through a VideoPlayer, so that
 * the grey found on the target texture tells which picture is shown. The fixture writes the film
 * into its own folder, wires a player to a 16 by 8 texture and counts the prepared and ended
 * calls. Tests move time by hand through Frames, and WaitUntilPrepared sleeps between frames of
 * zero length, so that preparing uses up no play time.
 */
#include <gtest/gtest.h>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

#include <fstream>
#include <thread>

#include "../../TestFolder.h"
#include "engine/asset/Assets.h"
#include "engine/object/Log.h"
#include "engine/object/World.h"
#include "engine/time/Time.h"
#include "engine/video/VideoPlayer.h"

using namespace Engine;

namespace {

constexpr int size = 64, picturesPerSecond = 10;

// A second of grey shades, ten pictures, each lighter than the one before.
void WriteFilm(const std::filesystem::path& path) {
    AVFormatContext* file = nullptr;
    ASSERT_GE(avformat_alloc_output_context2(&file, nullptr, "matroska", path.c_str()), 0);
    const AVCodec* codec = avcodec_find_encoder(AV_CODEC_ID_FFV1);
    AVCodecContext* encoder = avcodec_alloc_context3(codec);
    encoder->width = encoder->height = size;
    encoder->pix_fmt = AV_PIX_FMT_YUV420P;
    encoder->time_base = {1, picturesPerSecond};
    ASSERT_EQ(avcodec_open2(encoder, codec, nullptr), 0);
    AVStream* stream = avformat_new_stream(file, codec);
    stream->time_base = encoder->time_base;
    avcodec_parameters_from_context(stream->codecpar, encoder);
    ASSERT_GE(avio_open(&file->pb, path.c_str(), AVIO_FLAG_WRITE), 0);
    ASSERT_GE(avformat_write_header(file, nullptr), 0);

    AVFrame* frame = av_frame_alloc();
    frame->width = frame->height = size;
    frame->format = encoder->pix_fmt;
    ASSERT_EQ(av_frame_get_buffer(frame, 0), 0);
    AVPacket* packet = av_packet_alloc();
    // One round more than there are pictures: the round with i = 10 sends null, which drains the
    // packets the encoder still holds.
    for (int i = 0; i <= picturesPerSecond; i++) {
        if (i < picturesPerSecond) {
            // The encoder may still refer to the buffer of the last picture, so it must not be
            // overwritten in place.
            ASSERT_EQ(av_frame_make_writable(frame), 0);
            // Luma goes from 30 for the first picture to 210 for the tenth; linesize may exceed
            // 64, so the padding is filled too.
            memset(frame->data[0], 30 + 20 * i, size_t(frame->linesize[0] * size));
            memset(frame->data[1], 128, size_t(frame->linesize[1] * size / 2));
            memset(frame->data[2], 128, size_t(frame->linesize[2] * size / 2));
            frame->pts = i;
        }
        avcodec_send_frame(encoder, i < picturesPerSecond ? frame : nullptr);
        while (avcodec_receive_packet(encoder, packet) == 0) {
            // One tick of a tenth of a second; it is set before the rescaling, which converts the
            // duration as well.
            packet->duration = 1;
            av_packet_rescale_ts(packet, encoder->time_base, stream->time_base);
            av_interleaved_write_frame(file, packet);
        }
    }
    av_write_trailer(file);
    avio_closep(&file->pb);
    av_packet_free(&packet);
    av_frame_free(&frame);
    avcodec_free_context(&encoder);
    avformat_free_context(file);
}

struct VideoPlayerTest : testing::Test {
    const TestFolder folder;
    std::vector<std::string> faults;
    LogListener listener = LogListener::ErrorsInto(faults);
    Ref<VideoPlayer> player;
    int prepared = 0, ended = 0;

    void SetUp() override {
        WriteFilm(folder / "Shades.mkv");
        Assets::AddRoot(folder);
        player = SceneObject::Create("Screen").AddComponent<VideoPlayer>();
        player->address = "Shades.mkv";
        player->target = Texture::Create(16, 8);
        player->onPrepared.Add([this] { prepared++; });
        player->onEnded.Add([this] { ended++; });
        Time::keepsPace(true);
    }
    void TearDown() override {
        World::Clear();
        Time::keepsPace(false);
    }
    void Frames(int count, float seconds) {
        for (int i = 0; i < count; i++) {
            Time::Advance(seconds);
            World::RunFrameSteps();
        }
    }
    bool WaitUntilPrepared() {
        // Gives up after 500 rounds of 10 ms, about five seconds, or at the first fault, so a
        // broken film does not cost the whole wait.
        for (int i = 0; i < 500 && !player->isPrepared() && faults.empty(); i++) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            Frames(1, 0);
        }
        return player->isPrepared();
    }
    // First channel of the pixel in column 8 of row 4, near the middle: (16 * 4 + 8) * 4 = byte
    // 288.
    int Shade() { return player->target->pixels()[(16 * 4 + 8) * 4]; }
};

}  // namespace

TEST_F(VideoPlayerTest, PreparesPlaysAndEnds) {
    player->Prepare();
    EXPECT_EQ(prepared, 0);
    ASSERT_TRUE(WaitUntilPrepared());
    Frames(10, 0.1f);
    EXPECT_EQ(prepared, 1);
    EXPECT_EQ(Shade(), 0);  // nothing is shown before it plays
    Time::timeScale(0);     // it plays while the game is paused
    player->Play();
    std::vector<int> shades;
    // Two steps of 0.05 s make one picture, so the nine rounds end at 0.9 s, on the tenth picture.
    for (int i = 0; i < 9; i++) {
        Frames(2, 0.05f);
        shades.push_back(Shade());
    }
    Time::timeScale(1);
    EXPECT_TRUE(std::is_sorted(shades.begin(), shades.end()));
    // Luma 16 becomes black and the rest is stretched by 1.164: 50 gives about 40, and 210 about
    // 226. One picture is 20 * 1.164, about 23, so 26 allows being one picture off.
    EXPECT_NEAR(shades[0], (30 + 20 - 16) * 1.164f, 26);
    EXPECT_NEAR(shades[8], (30 + 20 * 9 - 16) * 1.164f, 26);
    EXPECT_EQ(ended, 0);
    Frames(5, 0.05f);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(player->isPlaying());
}

TEST_F(VideoPlayerTest, IsThereInTheNextFrameWhenNobodyWatches) {
    Time::keepsPace(false);
    player->Prepare();
    Frames(1, 0);
    EXPECT_EQ(prepared, 1);
}

TEST_F(VideoPlayerTest, LoopsUntilStopped) {
    player->loop = true;
    player->Play();
    ASSERT_TRUE(WaitUntilPrepared());
    int last = 0, rounds = 0;
    // 70 steps of 0.05 s are 3.5 s, so the film begins again at 1, 2 and 3 s; each time the shade
    // falls from light to dark, which counts a round.
    for (int i = 0; i < 70; i++) {
        Frames(1, 0.05f);
        rounds += Shade() < last;
        last = Shade();
    }
    EXPECT_EQ(rounds, 3);
    EXPECT_EQ(ended, 0);
    player->Stop();
    last = Shade();
    Frames(10, 0.05f);
    EXPECT_EQ(Shade(), last);
    player->Play();
    player->sceneObject().SetActive(false);
    EXPECT_FALSE(player->isPlaying());
}

TEST_F(VideoPlayerTest, NamesWhatItCannotShow) {
    std::ofstream(folder / "Broken.mkv") << "no film";
    for (const char* address : {"Broken.mkv", "Missing.mkv"}) {
        // WaitUntilPrepared gives up while faults holds anything, so the error of the address
        // before must go first.
        faults.clear();
        player->address = address;
        player->Play();
        EXPECT_FALSE(WaitUntilPrepared());
        EXPECT_FALSE(player->isPlaying());
        ASSERT_EQ(faults.size(), 1u);
        EXPECT_NE(faults[0].find(address), std::string::npos);
    }
    player->target = nullptr;
    player->Play();
    EXPECT_FALSE(player->isPlaying());
    EXPECT_EQ(prepared, 0);
    player->address = "Shades.mkv";
    player->target = Texture::Create(16, 8);
    faults.clear();
    ASSERT_TRUE((player->Play(), WaitUntilPrepared()));
    player->target = Texture::Create(4, 4);  // too small for what was prepared
    Frames(3, 0.1f);
    EXPECT_FALSE(player->isPlaying());
    EXPECT_EQ(faults.size(), 1u);
}
