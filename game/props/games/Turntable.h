#pragma once

#include "game/props/doors/Doors.h"
#include "game/props/games/TinyGameUI.h"
#include "game/props/things/SimpleProps.h"

// What a turntable locks.
class IZhuanPan {
public:
    virtual ~IZhuanPan() = default;
    virtual int SettingId() const = 0;  // of TinyGame/Turntable/, and of what is saved
    virtual void MatchSuccess() = 0;    // its lock is gone
};

// A turntable by itself: when its lock goes, others hear of it.
class ZhuanPanProp : public OnlyInteractiveOpenUI, public IZhuanPan {
    LAMPLIT_OBJECT(ZhuanPanProp, (OnlyInteractiveOpenUI), settingId)

public:
    int settingId = 0;
    int SettingId() const override { return settingId; }
    bool canInteractive() const override {
        return ContainStation(PropsStation::Locked) && OnlyInteractiveOpenUI::canInteractive();
    }
    void MatchSuccess() override { RunLogicalOnSelf(RunLogicalName::RemoveLock); }
    std::string deed() const override { return TextOf("3170"); }
};

// A door with a turntable on it.
class DoorZhuanPanProp : public DoorRotate, public IZhuanPan {
    LAMPLIT_OBJECT(DoorZhuanPanProp, (DoorRotate), settingId)

public:
    int settingId = 0;
    int SettingId() const override { return settingId; }
    bool canInteractive() const override {
        return ContainStation(PropsStation::Locked) && DoorRotate::canInteractive();
    }
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Handle; }
    bool CanInteractiveDeep(bool fromMonster) override { return !fromMonster; }
    void OnInteractive() override;
    void MatchSuccess() override { RunLogicalOnSelf(RunLogicalName::RemoveLock); }
};

// How the wheel goes: TinyGame/Turntable/ID.asset. Degrees and seconds.
class TurntableSO : public Asset {
    LAMPLIT_OBJECT(TurntableSO, (Asset), initAngle, addAngle, addRate, speed, stopTime)

public:
    float initAngle = 50;              // of the lit sector
    float addAngle = 10, addRate = 1;  // it grows with each lost series
    float speed = 240;                 // a second
    float stopTime = 1.2f;

    float SectorAfter(int lostSeries) const;
};

LAMPLIT_DEFINE_ENUM(TurntableStatus, Wait, Started, Rolling, Pause, Stop)

// The wheel turns evenly, and slows down evenly once it is told to stop. The lock opens when its lit sector
// comes to rest under the needle.
class TurntableUI : public TinyGameUI {
    LAMPLIT_OBJECT(TurntableUI, (TinyGameUI), turnTable, sectorArea, redList, startText, pauseText, pauseBtn,
                   waitPoints, needle, needleLight)

public:
    Ref<RectTransform> turnTable;
    Ref<Image> sectorArea;
    std::vector<Ref<SceneObject>> redList;  // a miss each
    Ref<SceneObject> startText, pauseText, waitPoints;
    Ref<UIBtnBase> pauseBtn;
    Ref<RectTransform> needle;     // gives way to the wheel's pegs
    Ref<SceneObject> needleLight;  // the sector is below it

    void OnChildStart() override;
    void Refresh(const Args& args) override;
    void OnCloseStart() override;
    void OnFrame() override;
    void OnClickPause();
    TurntableStatus status() const { return _status; }
    bool IsOverSector(float angle) const;
    float StopsAt() const;  // where it would come to rest if it was stopped now

protected:
    Retry retry() const override { return {30802, "2607", "2609"}; }
    void Begin() override;
    void Keep() override;
    void OnClickStart() override;
    void OnHit() override;
    void TakePrize() override;
    void LeaveWithPrize() override;

private:
    void InitTurntable();
    void Step();
    void ShowControls();
    void Judge();
    void OnMiss();
    std::string Key(const char* name) const { return std::to_string(turntableArgId) + name; }

    Pin<TurntableSO> turntableArg;
    int turntableArgId = 0;
    Ref<PropsBase> _prop;  // is an IZhuanPan
    TurntableStatus _status = TurntableStatus::Wait;
    int wrongTimes = 0, redCount = 0;
    float _judgeAngle = 0, _curAngle = 0, _curSpeed = 0;
};
