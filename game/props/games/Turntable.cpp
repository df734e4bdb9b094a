/*
 * Plays the wheel of fortune: it rolls at a steady speed, slows down after a press, and wins if
 * its sector is under the needle. The status goes from Wait to Rolling, Pause and Stop; OnFrame
 * turns the wheel through Step in all but Wait, and Judge ends a spin. Three misses make one loss,
 * which is saved, locks the game and changes the sector of the next one. Angles are in degrees,
 * and _curAngle grows without being wrapped.
 */
#include "game/props/games/Turntable.h"

#include <cmath>

#include "engine/math/Random.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/UIController.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"

static constexpr float needleAngle = 90;   // the sector ends here on a wheel at rest
static constexpr float pegAngle = 30;      // between two pegs
static constexpr float pushedAside = -14;  // the needle, by a peg
static constexpr int missesInSeries = 3;

// The prop hands itself over as the first argument, from which Refresh takes it.
void DoorZhuanPanProp::OnInteractive() {
    UIController::Open("TurntableUI", UITweenType::None, {Ref<PropsBase>(this)});
}

// Each loss adds first and multiplies then: from 60, with addAngle 10 and addRate 1.5, one loss
// gives 105 and two give 172.5. The result stays within one full turn.
float TurntableSO::SectorAfter(int lostSeries) const {
    float angle = initAngle;
    for (int i = 0; i < lostSeries; i++) angle = (angle + addAngle) * addRate;
    return std::clamp(angle, 0.0f, 360.0f);
}

void TurntableUI::OnChildStart() {
    TinyGameUI::OnChildStart();
    pauseBtn->AddListener({this, &TurntableUI::OnClickPause});
}

void TurntableUI::Refresh(const Args& args) {
    _status = TurntableStatus::Wait;
    _prop = args.at(0).As<Ref<PropsBase>>();
    // Different props open this window; they must be an IZhuanPan, which names the settings, or it
    // closes again.
    auto lock = _prop.As<IZhuanPan>();
    if (!lock) return UIController::Back();
    turntableArgId = lock->SettingId();
    Wait();
    AnalyticsEvent::SendEvent(AnalyticsType::MiniGame, "1", false);
    AssetLoad::LoadAsset<TurntableSO>("TinyGame/Turntable/" + std::to_string(turntableArgId) + ".asset",
                                      [self = Ref<TurntableUI>(this)](auto& loaded) {
                                          if (!self) return;
                                          self->turntableArg = loaded ? loaded : New<TurntableSO>();
                                          self->Begin();
                                          self->FadeIn();
                                      });
}

void TurntableUI::OnCloseStart() {
    TinyGameUI::OnCloseStart();
    // Undoes a spin that was cut short, so no slowing tween goes on behind a closed window.
    if (turntableArg) InitTurntable();
}

void TurntableUI::InitTurntable() {
    Tweens::Kill(*this);
    redCount = 0;
    for (auto& mark : redList) mark->SetActive(false);
    auto saved = SaveStore::Read(Key("_TurntableWrongTimes"));
    if (!saved) SaveStore::Write(Key("_TurntableWrongTimes"), "0", "");
    wrongTimes = saved ? ExtendUtil::ToInt(*saved) : 0;
    _judgeAngle = turntableArg->SectorAfter(wrongTimes);
    sectorArea->fillAmount = _judgeAngle / 360;
    _curAngle = float(Random::Range(0, 360));
    _curSpeed = turntableArg->speed;
    _status = TurntableStatus::Wait;
    Step();
    ShowControls();
}

void TurntableUI::Begin() {
    InitTurntable();
    // A key that was never written doesn't equal "True", so a new wheel is open.
    needAd = SaveStore::Read(Key("_TurntableNeedAd")) == "True";
    AskWhatIsDue(wrongTimes);
}

void TurntableUI::Keep() {
    SaveStore::Write(Key("_TurntableWrongTimes"), std::to_string(wrongTimes), "");
    SaveStore::Write(Key("_TurntableNeedAd"), needAd ? "True" : "False", "");
}

void TurntableUI::OnFrame() {
    TinyGameUI::OnFrame();
    ShowControls();
    if (_status != TurntableStatus::Wait) Step();
    float lean = needle->localEulerAngles().z;
    // A needle at -14 may be read as 346, which is turned back into -14 so that it goes the short
    // way to 0. At 120 degrees a second that takes about 0.12 seconds.
    needle->localRotation(Quaternion::Euler(
        0, 0,
        MoveTowards(lean > 180 ? lean - 360 : lean, 0, 120 * TimeHelper::unscaledDeltaTimeIgnorePause())));
}

void TurntableUI::ShowControls() {
    using enum TurntableStatus;
    bool rests = _status == Wait || _status == Stop, rolls = _status == Rolling;
    startText->SetActive(rests);
    startBtn->OnActive(rests && !needAd);
    backBtn->OnActive(rests);
    pauseText->SetActive(rolls);
    pauseBtn->OnActive(rolls);
    waitPoints->SetActive(_status == Pause);
}

void TurntableUI::Step() {
    float before = _curAngle;
    _curAngle += TimeHelper::unscaledDeltaTimeIgnorePause() * _curSpeed;
    turnTable->localRotation(Quaternion::Euler(0, 0, -_curAngle));
    needleLight->SetActive(IsOverSector(_curAngle));
    // A peg was passed if the angle is in another step of 30 than before: from 28 to 33 goes from
    // step 0 to 1 and ticks. Several pegs in one frame make a single tick, and laying out the
    // wheel makes none.
    if (_status == TurntableStatus::Wait || std::floor(before / pegAngle) == std::floor(_curAngle / pegAngle))
        return;
    AudioManager::PlayUI("Wheel_tick");
    needle->localRotation(Quaternion::Euler(0, 0, pushedAside));
}

void TurntableUI::OnClickStart() {
    if (needAd) return;
    _status = TurntableStatus::Rolling;
    ShowControls();
}

void TurntableUI::OnClickPause() {
    if (_status != TurntableStatus::Rolling) return;
    _status = TurntableStatus::Pause;
    // The wheel keeps turning in OnFrame while its speed sinks to 0; Judge comes only when the
    // tween is complete.
    Tweens::To<float>([this] { return _curSpeed; }, [this](const float& speed) { _curSpeed = speed; }, 0,
                      turntableArg->stopTime)
        .Unscaled()
        .Id(*this)
        .With(*this)
        .OnComplete([this] { Judge(); });
    ShowControls();
}

// The sector reaches back from needleAngle by _judgeAngle. With 60, an angle of 80 gives turned =
// 350 and 410 > 360, a hit; 90 gives 0 and 30 gives exactly 360, both misses. So it wins between
// 30 and 90, ends excluded.
bool TurntableUI::IsOverSector(float angle) const {
    float turned = std::fmod(angle, 360.0f) - needleAngle;
    if (turned < 0) turned += 360;
    return _judgeAngle + turned > 360;
}

// Slowing down, it goes a third of the way that it would have gone.
float TurntableUI::StopsAt() const {
    // The third fits a speed that falls as the square of the time left: 300 degrees a second over
    // 3 seconds go 300 further. Another ease or stopTime in OnClickPause has to be matched here.
    // It holds for the full speed, before the slowing begins.
    return _curAngle + _curSpeed * turntableArg->stopTime / 3;
}

void TurntableUI::Judge() {
    // Set before the verdict, as OnMiss may put it back to Wait for another try; the controls are
    // shown last, after either.
    _status = TurntableStatus::Stop;
    Step();
    IsOverSector(_curAngle) ? OnHit() : OnMiss();
    ShowControls();
}

void TurntableUI::OnHit() {
    AudioManager::PlayUI("UI_zhuanpancheng");
    Win();
    successPanel->OnActive(true);
}

void TurntableUI::OnMiss() {
    AudioManager::PlayUI("UI_zhuanpanbai");
    redCount++;
    for (int i = 0; i < int(redList.size()); i++) redList[size_t(i)]->SetActive(i < redCount);
    // The first two misses cost nothing: the wheel waits where it stopped, and needs its speed
    // back, since the tween left it at 0. redCount isn't saved, so a reopened wheel starts its
    // series anew.
    if (redCount < missesInSeries) {
        _status = TurntableStatus::Wait;
        _curSpeed = turntableArg->speed;
        return;
    }
    wrongTimes++;
    needAd = true;
    // Saved before the offer is shown, so closing the game there doesn't undo the loss.
    Keep();
    BattleController::Save();
    AskWhatIsDue(wrongTimes);
}

void TurntableUI::TakePrize() {
    if (_prop) _prop->MatchSuccess();
}

void TurntableUI::LeaveWithPrize() {
    UIController::Back();
}
