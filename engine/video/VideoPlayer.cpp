#include "engine/video/VideoPlayer.h"

#include "engine/asset/Assets.h"
#include "engine/object/Classes.h"
#include "engine/object/Log.h"
#include "engine/time/Time.h"
#include "engine/video/Film.h"

namespace Engine {

VideoPlayer::VideoPlayer() = default;
VideoPlayer::~VideoPlayer() = default;

static bool IsMade(const std::future<std::unique_ptr<Film>>& film) {
    return film.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

// Nobody waits for what was begun in vain: to open a film takes longer than a frame.
static void LetGo(std::future<std::unique_ptr<Film>> unwanted) {
    static std::vector<std::future<std::unique_ptr<Film>>> ending;
    std::erase_if(ending, IsMade);
    if (unwanted.valid()) ending.push_back(std::move(unwanted));
}

void VideoPlayer::Prepare() {
    Stop();
    if (!target || target->width() == 0)
        return Log::Error(address, ": there is no texture to show the film in");
    auto file = Assets::Find(address);
    if (file.empty()) file = address;
    begun = Time::frame();
    making = std::async(std::launch::async, [file, width = target->width(), height = target->height()] {
        auto opened = Film::Open(file, width, height);
        opened->Next(0);
        return opened;
    });
}

void VideoPlayer::Play() {
    if (!prepared && !making.valid()) Prepare();
    playing = prepared || making.valid();
}

void VideoPlayer::Stop() {
    playing = prepared = false;
    clock = 0;
    LetGo(std::exchange(making, {}));
    film = nullptr;
}

void VideoPlayer::MakeNext(bool again) {
    making = std::async(std::launch::async, [film = std::move(film), due = clock, again]() mutable {
        if (again) film->Rewind();
        film->Next(due);
        return std::move(film);
    });
}

void VideoPlayer::OnFrame() {
    if (making.valid()) {
        // Once it plays, the next picture is waited for: it was begun a frame ago.
        if (!prepared && (begun == Time::frame() || (Time::keepsPace() && !IsMade(making)))) return;
        if (!Guarded(address.c_str(), [this] { film = making.get(); })) return Stop();
        if (!std::exchange(prepared, true)) onPrepared();
    }
    if (!playing || !film) return;
    clock += Time::unscaledDeltaTime();
    if (!film->isOver()) {
        if (film->time() > clock) return;
        if (!Guarded(address.c_str(),
                     [this] { target->Update(0, 0, film->width, film->height, film->pixels().data()); }))
            return Stop();
        MakeNext(false);
    } else if (clock >= film->length()) {
        if (loop) {
            clock = 0;
            MakeNext(true);
        } else {
            Stop();
            onEnded();
        }
    }
}

void VideoPlayer::OnDisabled() {
    Stop();
}

void AddVideoClasses() {
    Classes::Add<VideoPlayer>();
}

}  // namespace Engine
