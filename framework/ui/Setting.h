/*
 * Holds the player's settings in four groups, with one static object of each in Setting.
 * SettingData gives the common path: Init reads the stored value, or else the standard one, and
 * applies it; WriteData sets, stores and applies a value that differs. A single setting overrides
 * just the steps in which it is special. Fps and Resolution stand outside this path and are polled
 * through GraphicSetting::Update.
 */
#pragma once

#include <array>

#include "engine/input/Window.h"
#include "framework/core/settings/Config.h"
#include "framework/core/waits/AsyncLoadProcess.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/ui/UILocation.h"

namespace Module {

// One thing that the player sets; it is kept on this device.
template <class T>
class ISettingData {
public:
    virtual ~ISettingData() = default;
    virtual const char* key() const = 0;
    virtual T value() const = 0;
    virtual void value(T value) = 0;
    virtual void Init() = 0;
    virtual T ReadData() = 0;
    virtual void WriteData(T value) = 0;  // keeps and applies it, when it is another
    virtual bool HasSetting() const = 0;
};

template <class T>
class SettingData : public ISettingData<T> {
public:
    SettingData(const char* name, T standard) : name(name), current(standard), standard(standard) {}
    const char* key() const override { return name; }
    T value() const override { return current; }
    // Changes the value in memory alone: nothing is stored or applied.
    void value(T value) override { current = value; }
    bool HasSetting() const override { return LocalFileMgr::ContainKey(name); }
    // Applies a standard value too, so that what is in effect agrees with current from the start.
    void Init() override { current = ReadData(), Apply(); }
    T ReadData() override {
        // Asks the virtual method and not the field, so that Quality can answer by the device.
        if (!HasSetting()) return Standard();
        // Chosen when compiled: bool and floating-point types have calls of their own, and the
        // rest, such as the enum QualityType, goes as an int. Store must split the types in the
        // same way, or a value would be read back as another type than it was written.
        if constexpr (std::is_same_v<T, bool>)
            return LocalFileMgr::GetBool(name);
        else if constexpr (std::is_floating_point_v<T>)
            return LocalFileMgr::GetFloat(name);
        else
            return T(LocalFileMgr::GetInt(name));
    }
    void WriteData(T value) override {
        // An equal value costs neither a write nor an Apply. So after value(x) a WriteData(x) does
        // nothing, and x is not stored.
        if (value == current) return;
        // Set before the two calls, because both read current and take no argument.
        current = value;
        Store();
        Apply();
    }

protected:
    virtual T Standard() const { return standard; }
    virtual void Store() {
        if constexpr (std::is_same_v<T, bool>)
            LocalFileMgr::SetBool(name, current);
        else if constexpr (std::is_floating_point_v<T>)
            LocalFileMgr::SetFloat(name, current);
        else
            LocalFileMgr::SetInt(name, int(current));
    }
    // Empty for settings that are only kept, such as Sensitivity and Vibrate.
    virtual void Apply() {}

private:
    // Only the pointer is kept, so the text must outlive the setting; the settings below pass
    // string literals.
    const char* name;
    T current;
    const T standard;
};

// The empty defaults let a group override just what it needs: AudioSetting has no Update, and
// UILocationSetting has neither method.
class SettingConfig {
public:
    virtual ~SettingConfig() = default;
    virtual void Init() {}
    virtual void Update() {}
};

struct MusicVolume : SettingData<float> {
    MusicVolume() : SettingData("MusicVolumeSetting", 1) {}
    void Apply() override;
};
struct AudioVolume : SettingData<float> {
    AudioVolume() : SettingData("AudioVolumeSetting", 1) {}
    void Apply() override;
};
struct Mute : SettingData<bool> {
    Mute() : SettingData("MuteSetting", false) {}
    void Apply() override;
};

class AudioSetting : public SettingConfig {
public:
    MusicVolume musicVolume;
    AudioVolume audioVolume;
    Mute mute;

    void SetMusicVolume(float value) { musicVolume.WriteData(value); }
    void SetAudioVolume(float value) { audioVolume.WriteData(value); }
    void SetMute(bool value) { mute.WriteData(value); }
    void Init() override;
};

struct Quality : SettingData<QualityType> {
    // Low holds only until Init, since Standard is overridden and never returns it from here.
    Quality() : SettingData("QualitySetting", QualityType::Low) {}
    QualityType Standard() const override;  // by the device
    void Apply() override;
};

// Counts the frames of each second.
class Fps {
public:
    int value() const { return mLastFps; }
    void Update();
    static void ChangeRenderInterval(int interval);  // draws every so many frames

    // Shared by all objects, while the counters below belong to each one. The rate is 0 until the
    // first second has been counted.
    static inline int mLastFps = 0, minRenderInterval = 1;

private:
    int mFrameCount = 0;
    int64_t mLastFrameTime = 0;
};

// The window opens as it was left. F11 fills the display with it.
class Resolution {
public:
    static constexpr const char* key = "ResolutionSetting";  // "1920_1080"
    void Init();
    void Update();
    // With a size of zero the next Update takes the window as it finds it and stores nothing.
    void Forget() { value = {}; }

private:
    Vector2Int value;
    WindowSpan span = WindowSpan::OwnSize;
};

class GraphicSetting : public SettingConfig {
public:
    Quality quality;
    Fps fps;
    Resolution resolution;
    static inline QualityType graphicSetting = QualityType::Low;  // what the device can do

    void Init() override;
    void Update() override { fps.Update(), resolution.Update(); }

private:
    static QualityType CheckAndroid();
};

struct Sensitivity : SettingData<float> {
    Sensitivity() : SettingData("SensitivitySetting", 1) {}
};
struct Vibrate : SettingData<bool> {
    Vibrate() : SettingData("VibrateSetting", true) {}
};
// Keeps two things in one stored text: the sensitivity as its value and the switch in isOpen.
// ReadData and Store are both overridden for this and must agree on the format. WriteData compares
// the sensitivity alone.
struct Gyro : SettingData<float> {
    Gyro() : SettingData("GyroSetting", 1) {}
    float ReadData() override;
    void Store() override;  // "1_0.8"
    bool isOpen = false;
};

class ControllerSetting : public SettingConfig {
public:
    Sensitivity sensitivity;
    Vibrate vibrate;
    Gyro gyro;

    void SetSensitivity(float value) { sensitivity.WriteData(value); }
    void SetGyroSensitivity(float value) { gyro.WriteData(value); }
    void SetGyroOpen(bool open);
    void Init() override;
};

// Where the player put the controls of a screen.
class UILocationSetting : public SettingConfig {
public:
    UILocation GetPositon(const std::string& uiName, const std::string& itemName) const;
    void SetLocation(const std::string& uiName, const std::string& itemName, float x, float y, float scale,
                     float alpha) const;
    void DeleteLocation(const std::string& uiName, const std::string& itemName) const;
};

// What the player has set, read at start and applied at once when it changes.
class Setting {
public:
    static inline AudioSetting audioSetting;
    static inline GraphicSetting graphicSetting;
    static inline ControllerSetting controllerSetting;
    static inline UILocationSetting uiLocationSetting;

    static Pin<AsyncLoadProcess> Init(Pin<AsyncLoadProcess> process);
    static void Update();  // by SystemUpdate
    static void Clear();

private:
    // Init and Update go through the groups in this order. A new group has to be entered here, and
    // the array's size raised, or neither call reaches it.
    static std::array<SettingConfig*, 4> groups() {
        return {&audioSetting, &graphicSetting, &controllerSetting, &uiLocationSetting};
    }
};

}  // namespace Module
