/*
 * Takes the player from the fatal blow back to its feet. OnPlayerDeath notes who did it and
 * whether a blessing was there, takes souls and saves, then shows a kill scene or a plain fall;
 * both lead to WaitAlive. From there the blessed rises where it fell, while Resurgence carries the
 * others to a lantern or the node's start, lets them read a popup, and hands over to GoOn. Both
 * ways meet in PlayWeakUp, whose callback takes the Death station away. These later steps use what
 * the death left in the fields, so it has to be noted before the first wait.
 */
#include "game/player/body/PlayerDeath.h"

#include "engine/object/World.h"
#include "engine/physics/Physics.h"
#include "framework/core/events/Announce.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Answered.h"
#include "framework/core/waits/Async.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/kit/AudioManager.h"
#include "framework/kit/RenderFeatures.h"
#include "framework/ui/BlackMaskChange.h"
#include "framework/ui/Language.h"
#include "framework/ui/UIController.h"
#include "game/data/AnalyticsEvent.h"
#include "game/flow/BattleController.h"
#include "game/flow/PlayerCreator.h"
#include "game/flow/SceneCtrl.h"
#include "game/player/AbovePlayer.h"
#include "game/player/DeadPopUI.h"
#include "game/player/Player.h"
#include "game/player/SpecialBuffCtrl.h"
#include "game/player/body/PlayerHands.h"
#include "game/player/scenes/PlayerScene.h"
#include "game/player/scenes/PlayerScenes.h"
#include "game/progression/MoneyInfo.h"

using ShowModel = PlayerTimelineModel::ShowModel;

constexpr float rising = 2;  // seconds until he who wakes can act

// Who did it, and what gave him the chance: so one knows what to do otherwise.
static std::string Describe(const PlayerDamage& blow, const ::Player& player) {
    constexpr float afar = 5;
    if (!blow.monster) return blow.cause.empty() ? "" : Language::GetContent(blow.cause);
    Vector3 from = blow.monster->transform().position(), way = from - player.transform().position();
    // The first that fits is told: a heavy blow from behind, during a pill, is put down to the
    // pill.
    const char* how = player.ContainStation(PlayerStation::UsePill) ? "3182"
                      : player.HasBehind(from)                      ? "3183"
                      : player.ContainStation(PlayerStation::Weak)  ? "3184"
                      : blow.isHeavy                                ? "3185"
                      : Flat(way).Length() > afar                   ? "3186"
                                                                    : "3187";
    return ExtendUtil::Format(Language::GetContent(how), {Language::GetContent(blow.monster->nameKey())});
}

void PlayerDeath::OnPlayerDeath(const PlayerDamage& damage) {
    constexpr int blackOne = 18068;  // the spawner of the one whose victims are told a story
    // Before BreakUsePill, since Describe asks whether a pill was in use.
    lastBlow = Describe(damage, *player);
    player->hands->BreakUsePill();
    resurgenceBuff = SpecialBuffCtrl::GetResurgenceBuffStatus();  // hearing of the death ends it
    player->ChangeStrength(player->playerAtt.strength);
    auto& killer = damage.monster;
    AnalyticsEvent::SendEvent(AnalyticsType::PlayerDead, "", true);
    AnalyticsEvent::SendEvent(AnalyticsType::BossKillPlayer, std::to_string(killer ? killer->dataId() : 0),
                              true);
    Announce(Events::OnPlayerDeath);
    LoseSouls();
    BattleController::Save();
    blackDeath = killer && killer->creatorId() == blackOne;
    if (damage.excuteAnim && killer)
        PlayerDeathTimeline(killer, damage.skill);
    else
        PlayerDeathAnim();
}

void PlayerDeath::PlayerDeathTimeline(const Ref<IMonster>& killer, const std::string& skill) {
    // Without a scene it falls plainly, and so it does when the scene runs its instead callback.
    // Both callbacks are in place before Ask, so they are there whenever the answer comes.
    auto scene = PlayerScene::Take(*player, PlayerScene::Death, killer);
    if (!scene) return void(PlayerDeathAnim());
    scene->instead = [self = Ref<PlayerDeath>(this)] { self->PlayerDeathAnim(); };
    scene->whenOver = [self = Ref<PlayerDeath>(this)] {
        if (!BlackMaskChange::Instance) return;  // the game ends with the scene
        BlackMaskChange::Instance->Black();
        self->WaitAlive();
    };
    scene->Ask([&](auto& timelines, auto& answer) { timelines.GetDeathTimeline(*killer, skill, answer); });
}

// Where there is no room for his head before him, it comes to lie at his feet, and looks to the opener side.
const char* PlayerDeath::Fall() const {
    constexpr float lying = 0.3f;  // metres above the ground
    auto isFree = [this](float aside, float metres) {
        RaycastHit wall;
        Vector3 way = transform().rotation() * Quaternion::Euler(0, aside, 0) * Vector3{0, 0, 1};
        Ray ray{transform().position() + Vector3{0, lying, 0}, way};
        return !Physics::Raycast(ray, metres, wall, MaskLayer::obstacal, Triggers::Pass);
    };
    // Ahead and to the right must be free, with less room needed the further it is to the side.
    if (isFree(0, 0.8f) && isFree(45, 0.6f) && isFree(90, 0.45f)) return "Death";
    // Tries 4, 2 and 1 metres, left before right at each. With walls 1.5 metres to the left and 3
    // to the right, 4 fails on both sides, 2 only on the left, and it falls right. With less than
    // one metre on both sides it is left.
    for (float room = 4; room > 0.5f; room /= 2)
        for (auto [side, name] : {std::pair{-90.0f, "DeathLeft"}, {90.0f, "DeathRight"}})
            if (isFree(side, room)) return name;
    return "DeathLeft";
}

Method PlayerDeath::PlayerDeathAnim() {
    // OnGamePause acts only with both inTimeline and the Death station, so they are set before the
    // call that makes up for a pause already begun.
    player->inTimeline = true;
    player->AddStation(PlayerStation::Death);
    OnGamePause(!BattleController::pauseList().empty());
    player->LevelView();
    player->Squat(false);
    player->hands->TakeHands(Keeper::Fall, ShowModel::None, Fall());
    AudioManager::Play("Cloth_fall", transform());
    co_await Async::WaitforSeconds(2.4f, this);
    BlackMaskChange::Instance->Open(1.5f);
    co_await Async::WaitforSeconds(1.5f, this);
    player->inTimeline = false;
    WaitAlive();
}

// What the last press opened comes up over his fall, which waits: one can leave it.
void PlayerDeath::OnGamePause(bool begins) {
    if (player->inTimeline && player->ContainStation(PlayerStation::Death))
        UIController::canPhysiceback(begins);
}

Method PlayerDeath::WaitAlive() {
    UIController::canPhysiceback(false);  // a kill scene has let it go
    BattleController::TrySendEvent(SendEventCondition::Dead);
    if (!resurgenceBuff) {
        AudioManager::StopMusic();
        Resurgence();
        co_return;
    }
    auto music = AudioManager::BGMProxy();
    // Paused, not stopped, as it goes on from there when the blessed has risen; the other way
    // stops it, and GoOn starts the node's own.
    if (music) music->PauseForce();
    BlackMaskChange::Instance->ShowText(Language::GetContent("2372"));
    co_await Async::WaitforSecondsRealTime(3.5f, this);
    transform().position(player->lastFooting());  // who fell somewhere stands before it again
    // Rounded up, so that a maximum of 1 still gives 1; 75 gives 38.
    player->ChangeHp(std::ceil(player->maxHp * 0.5f));
    player->ChangeStrength(player->maxStrength);
    UIController::canPhysiceback(true);
    ReviveGodState();
    staysThere = true;
    PlayWeakUp([self = Ref<PlayerDeath>(this), music] {
        if (music) music->Resume();
        // Who was killed again while rising stays dead: the station then belongs to the new death.
        if (self && self->player->IsAlive()) self->player->RemoveStation(PlayerStation::Death);
    });
}

// Half of them, at once: a death costs the same for who closes the game before he has read it. Where there is
// no fight, nobody could win them back, and none are lost.
void PlayerDeath::LoseSouls() {
    auto& level = BattleController::ctrlProcedure();
    bool isFree = resurgenceBuff || (level && level->mode() == GameMode::Black);
    auto souls = MoneyInfo::GetMoneyEntity(MoneyType::Soul);
    // Halves are rounded down: 7 souls cost 3, and 1 costs none. Written also when nothing is
    // lost, since the popup is given it.
    lostSouls = souls && !isFree ? souls->count() / 2 : 0;
    if (lostSouls > 0) souls->SpendMoney(lostSouls);
}

Method PlayerDeath::Resurgence() {
    auto popup = UIController::Popup(ScreenName::DeadPopUI, UITweenType::None, {lostSouls, lastBlow});
    if (auto& level = BattleController::ctrlProcedure()) level->OnPlayerDead();
    Answered isThere;
    // The journey begins behind the popup and runs during the 5 seconds. One of 3 seconds adds no
    // wait; one of 8 holds it back for 3 more at isThere.Wait.
    GoToStart(isThere, true);
    co_await Async::WaitforSeconds(5, this);
    BattleController::Pause(PauseKey::PlayerDeath);
    player->ChangeHp(player->maxHp);
    player->ChangeStrength(player->maxStrength);
    co_await isThere.Wait(this);
    auto goOn = [self = Ref<PlayerDeath>(this)] {
        if (self) self->GoOn();
    };
    auto view = popup->viewBase().As<DeadPopUI>();
    // The pause lasts until GoOn, so without that view it has to be called at once, or the game
    // would stand still.
    view ? view->ShowText(goOn) : goOn();
}

Method PlayerDeath::GoOn() {
    co_await Async::WaitForEndOfFrame(this);
    BattleController::Continue(PauseKey::PlayerDeath);
    BattleController::Save();
    UIController::canPhysiceback(true);
    player->pillCount = player->MaxPillCount();
    PlayWeakUp([self = Ref<PlayerDeath>(this)] {
        if (!self || !self->player->IsAlive()) return;
        self->player->RemoveStation(PlayerStation::Death);
        Announce(Events::OnPlayerResurgence);
        auto node = BattleController::currNode();
        if (node && !node->nodeSetting.bgm.empty()) AudioManager::PlayMusic(node->nodeSetting.bgm);
    });
    BattleController::TrySendEvent(SendEventCondition::PlayerBorn);
}

// Who wakes somewhere sees what leads him on without turning round: the place's own heading is kept as far as
// that goes.
void PlayerDeath::LookAhead() {
    constexpr float aside = 25;  // degrees from the middle of the picture
    auto goal = AbovePlayer::wayOn();
    if (!goal) return;
    Vector3 way = *goal - transform().position();
    float there = std::atan2(way.x, way.z) * toDegrees;
    // Into -180 to 180, so that the shorter way round counts. Heading 350 with the goal at 10
    // gives -20, within 25, and stays; heading 100 gives 90, is held to 25, and becomes 35.
    float off = std::remainder(transform().eulerAngles().y - there, 360.0f);
    transform().localEulerAngles({0, there + std::clamp(off, -aside, aside), 0});
}

Method PlayerDeath::PlayWeakUp(std::function<void()> callback) {
    bool wasBlackDeath = std::exchange(blackDeath, false);
    // Both flags are cleared whatever comes of it, which is why blackDeath is taken out
    // beforehand: behind the && it would stay when isAtPoPo is false.
    if (std::exchange(isAtPoPo, false) && wasBlackDeath) {
        auto over = [self = Ref<PlayerDeath>(this), callback] {
            if (self) self->player->RemoveStation(PlayerStation::Story);
            if (self) self->player->hands->GiveHands(Keeper::Fall);
            if (callback) callback();
        };
        player->AddStation(PlayerStation::Story);
        LocalFileMgr::SetInt(StoryKey::PoPoStory, 1);
        BlackMaskChange::Instance->Close(0.25f);
        // Another one may play: the player goes on after it.
        if (!player->PlayStoryTimeline(StoryKey::PoPoStory, over)) over();
        co_return;
    }
    bool isElsewhere = !std::exchange(staysThere, false);
    if (isElsewhere) LookAhead();
    AudioManager::Play("Player_wake", transform());
    player->AddStation(PlayerStation::Story);
    // Rise takes the hands before Fall lets go, so that there is a keeper throughout.
    player->hands->TakeHands(Keeper::Rise, ShowModel::None, "StandUp");
    player->hands->GiveHands(Keeper::Fall);
    constexpr float dark = 0.2f;  // until it shows which doors are locked on the way
    co_await Async::WaitforSeconds(dark, this);
    // Once more, as the way on may be another by now, and while the dark still hides the turn.
    if (isElsewhere) LookAhead();
    BlackMaskChange::Instance->Close(0.25f);
    co_await Async::WaitforSeconds(rising - dark, this);
    player->hands->GiveHands(Keeper::Rise);
    player->RemoveStation(PlayerStation::Story);
    if (callback) callback();
}

// Shields are counted, so that one that ends doesn't take away another's: with two begun, the
// first EndShield leaves 1 and the station stays. Each Shield needs exactly one EndShield.
void PlayerDeath::Shield() {
    shields++;
    player->AddStation(PlayerStation::GodState);
}

void PlayerDeath::EndShield() {
    if (--shields == 0) player->RemoveStation(PlayerStation::GodState);
}

// Between life and death the world is ink on paper. It comes back in flickers, once he has had time to step
// out from among those who killed him.
Method PlayerDeath::ReviveGodState() {
    Shield();
    SwitchLook(WorldLook::Revival);
    // 4.5 seconds, of which 2 go by in rising. The shield lasts through the flickers too, another
    // half second, until the normal look is back.
    co_await Async::WaitforSeconds(rising + 2.5f, this);
    Flicker(WorldLook::Normal, [this] { EndShield(); });
}

Method PlayerDeath::Flicker(WorldLook to, std::function<void()> whenOver) {
    WorldLook first = WorldLook::Half, second = WorldLook::Revival;
    // The last flicker has to differ from where it ends: towards Normal it goes Half, Revival,
    // Half, Revival, and towards Revival the other way round.
    if (to == WorldLook::Revival) std::swap(first, second);
    for (auto [look, seconds] : {std::pair{first, 0.2f}, {second, 0.1f}, {first, 0.1f}, {second, 0.1f}}) {
        SwitchLook(look);
        co_await Async::WaitforSecondsRealTime(seconds, this);
    }
    SwitchLook(to);
    if (whenOver) whenOver();
}

void PlayerDeath::AnimTest() {
    auto volume = World::Find("Volume");
    auto glitch = volume ? volume->GetComponent<GlitchEffect>() : Ref<GlitchEffect>();
    if (!glitch) return;
    auto show = [glitch](float jitter, float drift) {
        if (!glitch) return;
        glitch->enableEffect = drift > 0;
        glitch->scanLineJitter = jitter;
        glitch->colorDrift = drift;
    };
    Sequence()
        .Append(Tweens::Start(0.5f, [show](float t, bool) { show(0.2f * t, 0.6f * t); }))
        .Wait(1.5f)
        .Call([show] { show(0, 0); })
        .Play();
}

void PlayerDeath::SwitchLook(WorldLook look) {
    if (auto& looks = RenderData::current) {
        // Normal has only the first on, Revival the other two, and Half the first two together.
        looks->SetActive(0, look != WorldLook::Revival);
        looks->SetActive(1, look != WorldLook::Normal);
        looks->SetActive(2, look == WorldLook::Revival);
    }
}

void PlayerDeath::GoToStart(std::function<void()> whenThere, bool loadsScenes) {
    AbovePlayer::lastLantern([=, self = Ref<PlayerDeath>(this)](const Ref<Transform>& lantern) {
        if (!self) return;
        self->isAtPoPo = lantern && AbovePlayer::isPoPoLantern(*lantern);
        if (lantern) {
            self->player->Place(*lantern);
            return whenThere();
        }
        auto node = BattleController::currNode();
        // Asks for the creator only when run, which with scenes to change is after them. It
        // answers even if there is no place to put the player, as Resurgence waits for that.
        auto place = [=] {
            auto start = node ? node->playerCreator() : Ref<PlayerCreator>();
            if (self && start) self->player->Place(start->transform());
            whenThere();
        };
        auto scenes = loadsScenes ? BattleController::GetCtrl<SceneCtrl>() : Ref<SceneCtrl>();
        if (scenes && node)
            scenes->ChangeScene(*node, place);
        else
            place();
    });
}
