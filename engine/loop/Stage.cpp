#include "engine/loop/Stage.h"

#include <malloc.h>

#include <chrono>
#include <optional>
#include <sstream>
#include <thread>

#include "engine/animation/Animation.h"
#include "engine/asset/Assets.h"
#include "engine/asset/Scenes.h"
#include "engine/audio/Audio.h"
#include "engine/input/Input.h"
#include "engine/input/Window.h"
#include "engine/loop/ContentCheck.h"
#include "engine/loop/ScriptedRun.h"
#include "engine/loop/State.h"
#include "engine/math/Random.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/Log.h"
#include "engine/object/World.h"
#include "engine/physics/Physics.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Storage.h"
#include "engine/render/Renderer.h"
#include "engine/render/paint/PaintedTexture.h"
#include "engine/time/Pace.h"
#include "engine/time/Profile.h"
#include "engine/time/Routines.h"
#include "engine/time/Time.h"
#include "engine/time/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Canvases.h"
#include "engine/video/VideoPlayer.h"

namespace Engine {

static Options chosen;
static std::optional<int> exitCode;

template <class Part>
static void Timed(const char* name, Part part) {
    Profile::Timer timer(name);
    Guarded(name, part);
}

void Stage::Frame(float seconds) {
    Profile::Timer whole("frame");
    Time::Advance(seconds);
    Timed("physics", [] { Physics::Update(Time::deltaTime()); });
    Timed("navigation", [] { Navigation::Update(Time::deltaTime()); });
    Timed("touches", [] {
        Input::Update();
        Canvases::DispatchTouches();
    });
    Timed("steps", World::RunFrameSteps);  // the entry object's first, with the framework's services
    Timed("routines", Routines::Update);
    Timed("tweens", Tweens::Update);
    Timed("animation", [] { Animation::Update(Time::deltaTime()); });
    Timed("after steps", World::RunAfterFrameSteps);
    Timed("layout", Canvases::LayOut);
    Timed("sound", [] { Audio::Update(Time::unscaledDeltaTime()); });
    Timed("drawing", Renderer::Draw);
    Timed("ends", [] { World::EndFrame(Time::deltaTime()); });
    Timed("loads", [] {
        Scenes::FinishLoads(Sixtieths(Time::unscaledDeltaTime()));
        Assets::FinishLoads(!Time::keepsPace());
    });
}

static void TellMemory(const std::string&) {
    size_t sum = 0;
    for (auto& [what, bytes] : Renderer::textures()) {
        Log::Info(double(bytes / 10'000) / 100, " MB ", what);
        sum += bytes;
    }
    Log::Info(sum / 1'000'000, " MB of textures");
}

// "Retouch Life 1.8 0.5": another size and opacity for a part of the screen, where a film shows little of it.
static void Retouch(const std::string& words) {
    std::istringstream in(words);
    std::string name;
    float size = 1, opacity = 1;
    in >> name >> size >> opacity;
    auto part = Canvases::FindVisible(name);
    if (!part) throw std::runtime_error(name + " is not on the screen");
    part->transform().localScale({size, size, 1});
    auto group = part->GetComponent<CanvasGroup>();
    (group ? *group : part->AddComponent<CanvasGroup>()).alpha = opacity;
}

// Nobody plays what he can't see; a script does.
static void OpenWindow() {
    auto& options = Stage::options();
    if (Window::Open("Lamplit", options.width, options.height) && Renderer::Open())
        return PaintedTexture::PaintAhead();
    if (!options.script.empty()) return;
    Window::Tell(
        "Lamplit",
        "This machine can't draw the game: it needs a graphics card with OpenGL 3.3, whose driver may want a "
        "restart after an upgrade, and under Wayland Xwayland.\n"
        "这台电脑画不出这个游戏：需要支持 OpenGL 3.3 的显卡（升级系统后，驱动可能要重启才能用），"
        "Wayland 桌面还需要 Xwayland。");
    Stage::Quit(1);
}

void Stage::Open(const Options& options) {
    // Larger blocks go back to the system as soon as they are free. Left to itself, the C library would soon
    // keep them, too, with holes between them.
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    mallopt(M_TRIM_THRESHOLD, 4 << 20);  // what each frame needs anew stays
    mallopt(M_ARENA_MAX, 2);             // or each core that loads has holes of its own
    chosen = options;
    exitCode.reset();
    if (!options.data.empty()) Storage::SetFolder(options.data);
    if (!options.profile.empty()) Profile::Record(options.profile);
    Random::Seed(
        options.seed.value_or(uint64_t(std::chrono::steady_clock::now().time_since_epoch().count())));
    Screen::SetSize(options.width, options.height);

    Classes::Add<Transform>();
    AddAssetClasses();
    AddPhysicsClasses();
    AddNavigationClasses();
    AddAnimationClasses();
    AddAudioClasses();
    AddRenderClasses();
    AddUiClasses();
    AddVideoClasses();

    State::Add("frame", [] { return Json(Time::frame()); });
    State::Add("scene", [] { return Json(World::activeScene().name); });
    State::AddAction("CheckContent", CheckContent);
    State::AddAction("Memory", TellMemory);
    State::AddAction("Retouch", Retouch);
    State::AddAction("Seed", [](auto& number) { Random::Seed(std::stoul(number)); });
    State::Add("timeScale", [] { return Json(Time::timeScale()); });

    if (!options.headless) OpenWindow();
    if (options.hear.empty())
        Audio::Open(options.mute || options.headless);
    else if (!Guarded("--hear", [&] { Audio::OpenForFile(options.hear); }))
        Quit(1);
}

void Stage::Close() {
    PaintedTexture::StopPainting();
    World::Notify([](Component& component) { component.OnApplicationQuit(); });
    Routines::Clear();
    Tweens::Clear();
    Scenes::Clear();
    World::Clear();
    Canvases::Clear();
    Animation::Clear();
    Navigation::Clear();
    Physics::Clear();
    Audio::Clear();
    Assets::Clear();
    Audio::Close();
    Renderer::Close();
    Window::Close();
    Input::Clear();
    State::Clear();
    Time::Reset();
    Profile::Write();
}

using Clock = std::chrono::steady_clock;

// Keeps to the frame rate, whatever the display can do. A little above it: the display sets the pace itself,
// and a wait here could miss its next picture.
static void AwaitFrame(Clock::time_point& due) {
    due += std::chrono::microseconds(980'000 / Window::Pace(Stage::frameRate));
    Renderer::ShowUntil(due);
    auto now = Clock::now();
    if (due < now)
        due = now;
    else
        std::this_thread::sleep_until(due);
}

// Of a script that is to meet what players do: never quite even, and one in a hundred as long as any may be.
static float UnevenFrame(float longest) {
    static Dice dice(int(chosen.seed.value_or(1)));
    return dice.Roll() < 0.01f ? longest : std::min(dice.Roll(0.95f, 1.05f) / chosen.frames, longest);
}

int Stage::Run() {
    // A scripted or timed run takes frames of one length, so that it goes the same way on every machine.
    constexpr float steady = 1 / 30.0f, longest = 0.1f;
    ScriptedRun script;
    if (!chosen.script.empty()) script.Read(chosen.script);
    bool fixed = !chosen.script.empty() || chosen.seconds > 0;
    // Pictures are drawn when they are taken; the frames between count only where they are measured.
    if (!chosen.script.empty() && chosen.profile.empty()) {
        Renderer::drawInterval(5);
        Renderer::sendsSoon(false);
    }
    Time::keepsPace(!fixed || !chosen.profile.empty());
    auto last = Clock::now(), due = last;
    while (!exitCode) {
        float seconds = chosen.frames > 0 ? UnevenFrame(longest) : steady;
        if (!fixed) {
            AwaitFrame(due);
            auto now = Clock::now();
            seconds = std::min(std::chrono::duration<float>(now - last).count(), longest);
            last = now;
        }
        if (!script.Update(seconds)) Quit(script.failed() ? 1 : 0);
        if (exitCode) break;
        if (fixed && hasWindow() && chosen.profile.empty() && script.leavesTheGame()) {
            fixed = false;
            Time::keepsPace(true);
            Renderer::drawInterval(1);
            Renderer::sendsSoon(true);
            last = due = Clock::now();
        }
        Frame(seconds);
        if (exitCode) {
            script.EndEarly();
            Quit(script.failed() ? 1 : 0);
        }
        Profile::EndFrame();
        if (Input::quitRequested()) Quit();
        if (chosen.seconds > 0 && Time::unscaledSinceStart() >= chosen.seconds) Quit();
    }
    return *exitCode;
}

void Stage::Quit(int code) {
    exitCode = std::max(code, exitCode.value_or(0));
}

const Options& Stage::options() {
    return chosen;
}

bool Stage::hasWindow() {
    return Renderer::isOpen();
}

}  // namespace Engine
