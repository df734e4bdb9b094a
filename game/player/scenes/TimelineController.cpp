#include "game/player/scenes/TimelineController.h"

#include <algorithm>

#include "engine/audio/AudioSource.h"
#include "engine/render/Camera.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/loading/ObjectPool.h"
#include "framework/core/waits/Async.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/BlackMaskChange.h"
#include "framework/ui/Language.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIController.h"
#include "game/data/AnalyticsEvent.h"
#include "game/flow/BattleController.h"
#include "game/flow/SceneCtrl.h"
#include "game/player/Player.h"
#include "game/player/scenes/TimelineCtrl.h"

void TimelineController::OnCreated() {
    if (!playable) playable = sceneObject().GetComponent<Director>();
    // Its sounds obey the player's volumes.
    if (!playable->sceneObject().GetComponent<AudioSource>())
        playable->sceneObject().AddComponent<AudioSource>().mixerGroup = AudioManager::GetMixer("Sound");
    if (auto timelines = BattleController::GetCtrl<TimelineCtrl>(); timelines && isOfLevel())
        timelines->AddStoryTimeline(key, Ref<TimelineController>(this));
}

void TimelineController::OnStart() {
    if (startHide && !isPlaying()) playable->sceneObject().SetActive(false);
}

void TimelineController::Play(const Ref<Player>& who, const Ref<IMonster>& monster,
                              std::function<void()> callBack, const Ref<SceneObject>& thing) {
    OnDisabled();  // whoever plays it already hears that it is over
    player = who;
    enemy = monster;
    prop = thing;
    onFinishEvent = std::move(callBack);
    act = Act::Begins;
    current = Ref<TimelineController>(this);
    hasLeft = waitsForScenes = skips = false;
    UIController::canPhysiceback(false);
    if (!key.empty()) AnalyticsEvent::SendEvent(AnalyticsType::PlayAnimation, key, true);
    Begin();
}

static void PlayMusic(const std::string& name) {
    auto now = AudioManager::BGMProxy();
    if (!now || now->GetCurPlayName() != name) AudioManager::PlayMusic(name);
}

void TimelineController::PlayLevelMusic() {
    auto node = BattleController::currNode();
    if (node && !node->nodeSetting.bgm.empty()) PlayMusic(node->nodeSetting.bgm);
}

Method TimelineController::Begin() {
    auto how = curtain();
    if (how.before > 0) co_await Async::WaitforSecondsRealTime(how.before, this);
    // What was opened meanwhile holds the world, and below the scene nobody could close it.
    while (!isFight() && !BattleController::pauseList().empty()) {
        UIController::canPhysiceback(true);
        co_await Async::WaitForEndOfFrame(this);
    }
    UIController::canPhysiceback(false);
    hud = UIController::Get(BattleController::screen());
    if (isFight() || !hud->isVisiable()) hud = nullptr;
    if (hud) hud->isVisiable(false);
    isDark = how.dark > 0;  // it may have been dark before
    if (how.falls >= 0) Darken(how.falls);
    if (how.falls > 0) co_await Async::WaitforSecondsRealTime(how.falls, this);
    Prepare();
    playable->sceneObject().SetActive(true);
    hasEyes = player && playable->sceneObject().GetComponentInChildren<Camera>(true);
    if (hasEyes) player->ClosePlayerCamera();
    float left = how.dark - std::max(how.falls, 0.0f);
    if (how.line) {
        co_await Async::WaitforSecondsRealTime(1, this);
        BlackMaskChange::Instance->ShowText(Language::GetContent(how.line));
        left -= 1;
    }
    if (left > 0) co_await Async::WaitforSecondsRealTime(left, this);
    if (how.isDialogue) PlayMusic("BGM_dialogue");
    act = Act::Plays;
    playable->Stop();
    playable->speed = 1;
    playable->Play();
    Lighten(how.lifts);
    OfferSkip();
    UIController::canPhysiceback(false);
}

// Under which the device remembers that it was seen, wherever it plays.
std::string TimelineController::seenKey() const {
    return "seen " + (playable->timeline ? playable->timeline->address : sceneObject().name);
}

void TimelineController::OfferSkip() {
    constexpr float shortest = 3;
    if (skipBtn || isFight() || playable->duration() < shortest || !LocalFileMgr::GetInt(seenKey())) return;
    AssetLoad::Instantiate("Timeline/Parts/Skip.prefab", playable->transform(),
                           [self = Ref<TimelineController>(this)](const Ref<SceneObject>& part) {
                               auto button =
                                   part ? part->GetComponentInChildren<UIBtnBase>(true) : Ref<UIBtnBase>();
                               if (!self || !button) return;
                               button->AddListener({self.Get(), &TimelineController::Skip});
                               self->skipBtn = button->sceneObject();
                           });
}

void TimelineController::OnComplete() {
    if (act != Act::Begins && act != Act::Plays) return;
    // Nobody is put into an area that isn't there yet.
    waitsForScenes = leadsElsewhere() && areScenesLoading();
    if (waitsForScenes) return CheckLoop();
    Async::StopAsync(this);
    if (!isFight()) LocalFileMgr::SetInt(seenKey(), 1);
    act = Act::Ends;
    End();
}

Method TimelineController::End() {
    auto how = curtain();
    if (how.fallsAtEnd >= 0) Darken(how.fallsAtEnd);
    float until = std::max(how.fallsAtEnd, 0.0f) + how.stillAtEnd;
    if (until > 0) co_await Async::WaitforSecondsRealTime(until, this);
    LeaveOnce();
    if (how.darkAtEnd > 0) co_await Async::WaitforSecondsRealTime(how.darkAtEnd, this);
    Finish();
}

void TimelineController::LeaveOnce() {
    if (std::exchange(hasLeft, true)) return;
    Guarded("the end of a scene", [this] { Leave(); });
}

void TimelineController::Finish() {
    if (!isPlaying()) return;
    auto how = curtain();
    LeaveOnce();
    act = Act::None;
    auto finish = std::exchange(onFinishEvent, nullptr);
    UIController::canPhysiceback(true);
    if (std::exchange(hasEyes, false) && player) player->OpenPlayerCamera();
    if (auto screen = std::exchange(hud, nullptr)) screen->isVisiable(true);
    if (playable && !how.staysVisible) playable->sceneObject().SetActive(false);  // before it may play again
    // Whatever of it stays to be seen no longer moves him.
    if (int body = playable ? playable->FindTrack("PlayerAnim") : -1; body >= 0) playable->Bind(body, {});
    if (!how.staysDark) Lighten();
    if (how.isDialogue && !how.staysDialogue) PlayLevelMusic();
    if (finish) finish();
    AfterEnd();
}

// A timeline without a marker at its end is over all the same.
void TimelineController::OnFrame() {
    skips = skips && playable && playable->speed != 0;
    if (skipBtn) skipBtn->SetActive(act == Act::Plays && !skips && playable && playable->speed != 0);
    if (skips && act == Act::Plays && !areScenesLoading()) playable->Advance(playable->duration());
    bool isOver = waitsForScenes ? !areScenesLoading() : !playable || !playable->isPlaying();
    if (act == Act::Plays && isOver) OnComplete();
}

// Hidden or destroyed in the middle. What the program's end breaks off wasn't seen: it comes again.
void TimelineController::OnDisabled() {
    if (!isPlaying() || ObjectPool::IsQuit) return;
    Async::StopAsync(this);
    Finish();
}

void TimelineController::OnDestroyed() {
    OnDisabled();  // it may have been hidden, and about to begin
    if (auto timelines = BattleController::GetCtrl<TimelineCtrl>(); timelines && isOfLevel())
        timelines->RemoveStoryTimeline(key, Ref<TimelineController>(this));
}

void TimelineController::CheckLoop() {
    if (areScenesLoading() && loopStartTime >= 0) playable->time(loopStartTime);
}

void TimelineController::Bind(const char* track, const Ref<Object>& target) {
    int number = playable->FindTrack(track);
    if (number >= 0 && target) playable->Bind(number, target);
}

void TimelineController::BindPlayer() {
    if (player) Bind("PlayerAnim", player->timelineModel->_anim);
}

void TimelineController::Darken(float seconds) {
    isDark = true;
    seconds > 0 ? BlackMaskChange::Instance->Open(seconds) : BlackMaskChange::Instance->Black();
}

void TimelineController::Lighten(float seconds) {
    if (std::exchange(isDark, false)) BlackMaskChange::Instance->Close(seconds);
}

void TimelineController::Change(const std::vector<std::string>& scenes) {
    auto ctrl = BattleController::GetCtrl<SceneCtrl>();
    if (ctrl && !scenes.empty()) ctrl->ChangeScene(scenes);
}

bool TimelineController::areScenesLoading() {
    auto scenes = BattleController::GetCtrl<SceneCtrl>();
    return scenes && scenes->isLoad;
}

bool TimelineController::ToFlashPoint(int index) {
    if (auto monsters = BattleController::GetCtrl<IMonsterCtrl>()) monsters->ResetMonster();
    auto node = BattleController::currNode();
    auto point = node ? node->GetPlayerFlashPoint(index) : Ref<Transform>();
    if (player && point) player->Place(*point);
    return bool(point);
}

void AssExcuteTimeline::Prepare() {
    if (player) {
        auto& body = *player->timelineModel;
        BindPlayer();
        Bind("PlayerHand", body.handAnim);
        if (useFu && modelType != ModelType::Left && body.weaponModel) body.weaponModel->SetActive(true);
        if (useFu && modelType != ModelType::Right && body.leftWeaponModel)
            body.leftWeaponModel->SetActive(true);
    }
    if (enemy) Bind("MonsterAnim", Ref<Animator>(enemy->animator()));
    if (!killPlayerDialog.empty()) EventCenter::Dispatch(Events::PlayDialog, killPlayerDialog);
}

Vector3 AssExcuteTimeline::GroundBelow() const {
    Vector3 place = player->transform().position();
    return {place.x, transform().position().y + monsterPoint.y, place.z};
}

void AssExcuteTimeline::ComeDown() {
    constexpr float seconds = 0.4f;
    if (player) Tweens::Move(player->transform(), GroundBelow(), seconds).SetEase(Ease::InQuad);
}

void AssExcuteTimeline::Leave() {
    if (player) player->transform().position(GroundBelow());
}
