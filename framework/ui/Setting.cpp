/*
 * Carries out the settings: the Apply methods pass current values on to audio and rendering, and
 * Setting runs its groups in turn. Init completes its process before it returns, so nothing here
 * loads in the background. After that Update counts frames, watches for F11 and stores the
 * window's size when it changes.
 */
#include "framework/ui/Setting.h"

#include <chrono>

#include "engine/input/Input.h"
#include "engine/loop/Stage.h"
#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"
#include "engine/render/Renderer.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/values/Culture.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/kit/AudioManager.h"

namespace Module {

Pin<AsyncLoadProcess> Setting::Init(Pin<AsyncLoadProcess> process) {
    process->Reset();
    for (SettingConfig* group : groups()) group->Init();
    process->SetComplete();
    return process;
}

void Setting::Update() {
    for (SettingConfig* group : groups()) group->Update();
}

void MusicVolume::Apply() {
    AudioManager::SetMusicVolume(value());
}
void AudioVolume::Apply() {
    AudioManager::SetAudioVolume(value());
}
void Mute::Apply() {
    AudioManager::MuteMusic(value());
    AudioManager::MuteAudio(value());
}

void AudioSetting::Init() {
    musicVolume.Init();
    audioVolume.Init();
    mute.Init();
}

void GraphicSetting::Init() {
    // Must come before quality.Init, which falls back on graphicSetting when no quality is stored:
    // Medium from a frequency of 2400 up, else Low.
    graphicSetting = CheckAndroid();
    quality.Init();
    resolution.Init();
}

QualityType GraphicSetting::CheckAndroid() {
    int frequency = Device::processorFrequency();
    GameDebug::LogErrorFormat("安卓手机配置: 系统内存{0},系统显存{1},系统主频{2}",
                              {Device::systemMemory(), Device::graphicsMemory(), frequency});
    return frequency >= 2400 ? QualityType::Medium : QualityType::Low;
}

QualityType Quality::Standard() const {
    return GraphicSetting::graphicSetting;
}
void Quality::Apply() {
    Renderer::quality(int(value()));
}

void Fps::Update() {
    using namespace std::chrono;
    mFrameCount++;
    int64_t now = duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
    // The first call only sets the start of the count.
    if (mLastFrameTime == 0) mLastFrameTime = now;
    if (now - mLastFrameTime < 1000) return;
    // Divides by the time that really passed: 45 frames in 1500 ms give 30.
    mLastFps = int(mFrameCount / (float(now - mLastFrameTime) / 1000));
    mFrameCount = 0;
    mLastFrameTime = now;
}

void Fps::ChangeRenderInterval(int interval) {
    minRenderInterval = interval;
    Renderer::drawInterval(interval);
}

constexpr const char* spanKey = "WindowSetting";

void Resolution::Init() {
    if (Stage::options().isSized || !LocalFileMgr::ContainKey(key)) return;
    auto size = LocalFileMgr::GetVector2Int(key, '_');
    std::optional<WindowSpan> span;  // older games kept the size alone
    if (LocalFileMgr::ContainKey(spanKey)) span = WindowSpan(LocalFileMgr::GetInt(spanKey));
    if (size.x > 0 && size.y > 0) Window::Restore(size.x, size.y, span);
}

void Resolution::Update() {
    if (Input::wentDown("F11")) Window::ToggleFullScreen();
    Vector2Int size{Screen::width(), Screen::height()};
    WindowSpan now = Window::isSeen() ? Window::span() : span;  // as which it comes back
    // The exchange stands first so that || cannot skip it: span is brought up to date even when
    // the size has changed too.
    bool isChanged = std::exchange(span, now) != now || !(value == size);
    // The first pass finds a value of zero and only notes the size, so opening the window stores
    // nothing. A later change from 1280 by 720 to 1920 by 1080 is stored together with the span.
    if (std::exchange(value, size) == Vector2Int() || !isChanged) return;
    LocalFileMgr::SetVector2Int(key, size, '_');
    LocalFileMgr::SetInt(spanKey, int(span));
}

void ControllerSetting::Init() {
    sensitivity.Init();
    vibrate.Init();
    gyro.Init();
}

void ControllerSetting::SetGyroOpen(bool open) {
    // WriteData would stop here, because the factor stays the same, so the switch is stored
    // directly.
    gyro.isOpen = open;
    gyro.Store();
}

float Gyro::ReadData() {
    // "1_0.8" gives open and 0.8. Text without exactly two parts, or with a second part that is no
    // number, gives closed and 1.
    auto parts = ExtendUtil::Split(LocalFileMgr::GetString(key()), '_');
    auto factor = parts.size() == 2 ? Culture::Decimal(parts[1]) : std::nullopt;
    // factor exists only when there are two parts, so parts[0] is there to read.
    isOpen = factor && parts[0] == "1";
    return factor ? float(*factor) : 1;
}

void Gyro::Store() {
    LocalFileMgr::SetString(key(), std::string(isOpen ? "1_" : "0_") + Culture::Text(value()));
}

UILocation UILocationSetting::GetPositon(const std::string& uiName, const std::string& itemName) const {
    // "BagUI" and "okBtn" are looked up under "BagUI_okBtn".
    return UILocation(uiName, itemName, LocalFileMgr::GetString(uiName + "_" + itemName));
}

void UILocationSetting::SetLocation(const std::string& uiName, const std::string& itemName, float x, float y,
                                    float scale, float alpha) const {
    UILocation(uiName, itemName, "").Set({x, y}, scale, alpha);
}

void UILocationSetting::DeleteLocation(const std::string& uiName, const std::string& itemName) const {
    UILocation(uiName, itemName, "").Delete();
}

void Setting::Clear() {
    // The groups are static and outlast a run. Init reads the audio, quality and controller values
    // anew, but Resolution::Init leaves the last seen size in place, so it is dropped here.
    graphicSetting.resolution.Forget();
}

}  // namespace Module
