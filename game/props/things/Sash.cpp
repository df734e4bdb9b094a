#include "game/props/things/Sash.h"

#include <algorithm>
#include <limits>

#include "engine/render/Lamp.h"
#include "engine/time/Tween.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/BlackMaskChange.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponSword.h"
#include "game/props/LookPoint.h"

namespace {

constexpr float lengths[] = {2.9f, 1.9f, 1.1f};  // of the sash, the more often he was looked at
constexpr float slack = 0.9f;                    // by which it is longer than he likes
constexpr float ahead = 2.8f;                    // from the player to what he won't pass
constexpr float arm = 0.9f;                      // from him to the bride, at the mirror

void Say(const std::string& line) {
    EventCenter::Dispatch(Events::piao1, line, std::string());
}

}  // namespace

void CandlesProp::Light(Transform& candles, bool on) {
    for (auto& lamp : candles.sceneObject().GetComponentsInChildren<Lamp>(true))
        lamp->sceneObject().SetActive(on);
}

bool CandlesProp::IsLit(const Transform& candles) {
    auto flame = candles.Find("Flame");
    return flame && flame->sceneObject().activeSelf();
}

// Nobody is led there any more when the groom has let go.
bool CandlesProp::canInteractive() const {
    auto sash = sceneObject().GetComponentInParent<SashProp>();
    bool isOver = sash && sash->ContainStation(PropsStation::Locked);
    return OnlyInteractive::canInteractive() && !isOver && !IsLit(transform());
}

// They can be lit from the side that one looks at.
void CandlesProp::OnFrame() {
    auto& player = Player::player;
    if (lookPoints.empty() || !player || !player->evCamera) return;
    auto& eyes = player->evCamera->transform();
    Vector3 from = transform().InverseTransformPoint(eyes.position());
    Vector3 look = transform().InverseTransformDirection(eyes.forward());
    float side = from.x + std::abs(from.z) * look.x;
    auto& wick = lookPoints.front()->transform();
    Vector3 at = wick.localPosition();
    if (std::abs(side) > 0.2f) wick.localPosition({std::copysign(at.x, side), at.y, at.z});
}

void CandlesProp::OnInteractive() {
    AudioManager::Play("Lantern_light", transform().position());
    Light(transform(), true);
}

void SashProp::OnInitLogical(const LevelAction& action) {
    OnlyReceiveEventProp::OnInitLogical(action);
    if (!isInit) veilPlace = veil->localPosition();
    Drop();
}

void SashProp::OnRunPerformance(const LevelAction& action) {
    OnlyReceiveEventProp::OnRunPerformance(action);
    Drop();
}

void SashProp::OnDestroyed() {
    OnlyReceiveEventProp::OnDestroyed();
    if (isHeld && Player::player) Player::player->moveMul = 1;
}

// The dead lead nobody.
static bool IsUp() {
    auto& player = Player::player;
    return player && player->evCamera && player->IsAlive() && !player->inTimeline;
}

static bool SeesHunter() {
    auto all = IMonsterCtrl::Living();
    return std::any_of(all.begin(), all.end(), [](auto& one) {
        return one->fightState() != FightState::Normal &&
               Player::player->evCamera->Sees(one->targetPoint(), 1);
    });
}

bool SashProp::IsSeen() const {
    return Player::player->evCamera->Sees(groom->position() + Vector3{0, 1.5f, 0}, 0.25f);
}

void SashProp::OnFrame() {
    float seconds = TimeHelper::deltaTime();
    if (!Player::player || !isInit || ContainStation(PropsStation::Locked) || seconds <= 0) return;
    Vector3 player = Along(Player::player->transform().position());
    bool isOnWay = std::abs(player.x) < width / 2 && player.z > 0 && player.z < mirror;
    Mirror(player);
    MindFire();
    if (isHeld) HangCloth();
    if (isBusy) return;
    if (!isHeld) {
        if (isOnWay && player.z > begin && IsUp()) Take(player);
        return;
    }
    if (!isOnWay || !IsUp() || Player::player->fightState == PlayerFightState::Fight) return Drop();
    Look(IsSeen());
    if (isBusy) return;
    if (!isSeen) Walk(player, seconds);
    Hold(player);
}

// He comes to whoever looks ahead, and nobody comes along: who hunts the player behind his back is gone then,
// and whom he sees he has to do with first.
void SashProp::Take(const Vector3& player) {
    place = {player.x, 0, player.z - lengths[0] - slack};
    groom->localPosition(place);
    if (IsSeen() || SeesHunter()) return;
    if (auto monsters = BattleController::GetCtrl<IMonsterCtrl>()) monsters->ClearStage();
    isHeld = true;
    furthest = player.z;
    toldTaut = Time::sinceStart();
    groom->sceneObject().SetActive(true);
    groomSeen->sceneObject().SetActive(true);
    cloth->sceneObject().SetActive(true);
    creator->TrySendEvent(SendEventCondition::Interactive, {});
}

void SashProp::Drop() {
    if (std::exchange(isHeld, false)) Player::player->moveMul = 1;
    isSeen = false;
    looks = 0, rested = 0, stands = 0;
    toldMirror = false;
    for (auto& thing : {groom, groomSeen, cloth, hand}) thing->sceneObject().SetActive(false);
    groom->localRotation({});
    brideSeen->sceneObject().SetActive(!ContainStation(PropsStation::Locked));
    veil->localScale({1, 1, 1});
    veil->localPosition(veilPlace);
    LightCandles(0);
    ShowFace(0);
}

void SashProp::Look(bool seen) {
    if (seen == std::exchange(isSeen, seen)) return;
    if (seen) {
        ShowFace(looks++);
        AudioManager::Play("Heartbeat", groom->position());
        if (looks == int(std::size(lengths))) Recognise("4098");
    } else {
        Say(looks == 1 ? "4096" : "4097");
    }
}

void SashProp::ShowFace(int number) {
    for (auto& figure : {groom, groomSeen}) {
        auto faces = figure->Find("Body/Faces");
        for (int i = 0; faces && i < faces->childCount(); i++)
            faces->Child(i).sceneObject().SetActive(i == std::min(number, faces->childCount() - 1));
    }
}

void SashProp::Walk(const Vector3& player, float seconds) {
    Rest(seconds);
    bool isAtMirror = player.z > mirror - 1.6f;
    float wanted = player.z - (isAtMirror ? arm : lengths[looks]);
    float way = std::clamp(wanted - place.z, -4 * seconds, stands > 0 ? 0 : pace * seconds);
    TellOfFire(player);
    // The sash is taut while the player still sees what he won't pass, so that nobody leaves it behind.
    // Where a fight led the player past the fire, so does the sash.
    float end = (isBurning && place.z < FireAt() ? FireAt() : NearestDark()) - Reach() - ahead;
    halts = place.z + way >= end;
    way = std::min(way, std::max(end - place.z, 0.0f));
    place.z += way;
    // Before the mirror he looks over the bride's shoulder.
    place.x += (player.x + (isAtMirror ? 0.5f : 0) - place.x) * std::min(1.0f, seconds);
    furthest = std::max(furthest, place.z);
    groom->localPosition(place);
    PutOut(0, place.z - 0.2f);
    if ((step += std::abs(way)) > 0.55f) {
        step = 0;
        AudioManager::Play("Step_wood", groom->position());
    }
    if (!isAtMirror) return;
    if (!std::exchange(toldMirror, true)) Say("4104");
    bool sheSees = Player::player->evCamera->Sees(brideSeen->position() + Vector3{0, 1.5f, 0}, -0.1f);
    if (sheSees && wanted - place.z < 0.05f) LiftVeil();
}

void SashProp::Rest(float seconds) {
    stands = std::max(0.0f, stands - seconds);
    if (rested >= rests.size() || place.z < rests[rested]) return;
    stands = 4;
    if (rested < words.size()) Say(words[rested]);
    AudioManager::Play("Veil_breath", groom->position());
    rested++;
}

float SashProp::Reach() const {
    return lengths[std::min(looks, 2)] + slack;
}

// The nearer it is to being taut, the slower one gets on, and no further than it reaches.
void SashProp::Hold(const Vector3& player) {
    float reach = Reach(), away = player.z - place.z;
    float loose = Clamp01((reach - away) / slack);
    Player::player->moveMul = 0.3f + 0.7f * loose;
    if (away <= reach) return;
    Player::player->characterController->Move(transform().forward() * (reach - away));
    if (stands > 0 || isSeen || Time::sinceStart() < toldTaut + 12) return;
    toldTaut = Time::sinceStart();
    AudioManager::Play("Cloth_fall", Player::player->transform().position());
    Say(!halts ? "4099" : isBurning ? "4102" : "4112");
}

void SashProp::PutOut(float from, float until) {
    for (int i = 0; i < candles->childCount(); i++) {
        auto& pair = candles->Child(i);
        float at = pair.localPosition().z;
        if (at > from && at < until && CandlesProp::IsLit(pair)) CandlesProp::Light(pair, false);
    }
}

// Where he would have to walk in the dark. He knows the way that he has come.
float SashProp::NearestDark() const {
    for (int i = 0; i < candles->childCount(); i++) {
        auto& pair = candles->Child(i);
        if (pair.localPosition().z > furthest + 0.5f && !CandlesProp::IsLit(pair))
            return pair.localPosition().z;
    }
    return std::numeric_limits<float>::max();
}

float SashProp::FireAt() const {
    return Along(fire->transform().position()).z;
}

// Beyond the fire they burn with it: whoever puts it out stands in the dark.
void SashProp::LightCandles(float from) {
    bool isOver = ContainStation(PropsStation::Locked);
    for (int i = 0; i < candles->childCount(); i++) {
        auto& pair = candles->Child(i);
        float at = pair.localPosition().z;
        if (at > from) CandlesProp::Light(pair, !isOver && (isBurning || at < FireAt()));
    }
}

void SashProp::MindFire() {
    bool burns = fire->activeInHierarchy();
    if (burns == std::exchange(isBurning, burns)) return;
    LightCandles(FireAt());
    if (!burns) Say("4110");
}

void SashProp::TellOfFire(const Vector3& player) {
    bool isBefore = place.z < FireAt() && player.z > FireAt() - ahead - 1;
    if (!isBurning || !isBefore || Time::sinceStart() < toldFire + 20) return;
    toldFire = Time::sinceStart();
    Say("4102");
}

// From afar she stands at its far end.
void SashProp::Mirror(const Vector3& player) {
    constexpr float deepest = 7.5f;
    float away = std::min(mirror - player.z, deepest);
    brideSeen->localPosition(
        {std::clamp(player.x, -0.4f * width, 0.4f * width), 0, mirror + std::max(away, 0.2f)});
    float turn = Along(transform().position() + Player::player->transform().forward()).x;
    brideSeen->localEulerAngles({0, 180 - std::asin(std::clamp(turn, -1.0f, 1.0f)) * toDegrees, 0});
    groomSeen->localPosition({place.x, 0, mirror + std::min(mirror - place.z, deepest + 1)});
}

void SashProp::HangCloth() {
    Vector3 from = groom->TransformPoint({0, 1.24f, 0.36f});
    auto& eyes = Player::player->evCamera->transform();
    Vector3 to = eyes.TransformPoint({-0.3f, -0.5f, 0.5f});
    hand->position(eyes.position());
    hand->rotation(eyes.rotation());
    hand->sceneObject().SetActive(isHeld && Player::player->currentWeapon.As<WeaponSword>());
    float sag = 0.5f * Clamp01(1.6f - (to - from).Length() / Reach());
    int count = cloth->childCount();
    auto at = [&](int i) {
        float k = float(i) / float(count);
        return Vector3::Lerp(from, to, k) - Vector3{0, 4 * sag * k * (1 - k), 0};
    };
    for (int i = 0; i < count; i++) {
        Vector3 way = at(i + 1) - at(i);
        auto& piece = cloth->Child(i);
        piece.position(at(i));
        piece.rotation(Quaternion::LookRotation(way));
        piece.localScale({1, 1, way.Length()});
    }
}

void SashProp::Recognise(const std::string& line) {
    if (isBusy || !isHeld) return;
    isBusy = true;
    Say(line);
    SendBack();
}

// He stands before the player's eyes, wherever these look.
Method SashProp::SendBack() {
    auto& player = Player::player;
    player->inTimeline = true;
    player->cameraRoot->localEulerAngles({});
    ShowFace(2);
    AudioManager::Play("Bride_notice", groom->position());
    Vector3 look = transform().InverseTransformDirection(player->transform().forward());
    Vector3 face = Along(player->transform().position()) + look * 0.95f;
    Tweens::MoveLocal(*groom, Flat(face), 0.3f).With(*groom);
    groom->localRotation(Quaternion::LookRotation(-look));
    co_await Async::WaitforSeconds(1.2f, this);
    player->inTimeline = false;
    player->OnHurt(std::min(harm, (player->hp - 1) / player->maxHp), 0);  // it is no blow that kills
    if (player->IsAlive()) {
        BlackMaskChange::Instance->Open(0.3f);
        co_await Async::WaitforSeconds(0.8f, this);
        player->Place(*back);
        BlackMaskChange::Instance->Close(0.6f);
    }
    Drop();
    isBusy = false;
}

Method SashProp::LiftVeil() {
    isBusy = true;
    Player::player->inTimeline = true;  // he sees it all, and nobody strikes him meanwhile
    ShowFace(2);
    co_await Async::WaitforSeconds(1.5f, this);
    AudioManager::Play("Cloth_fall", groom->position());
    // Up, and back over her hair.
    Sequence()
        .Append(Tweens::Scale(*veil, {1.04f, 0.3f, 1.04f}, 1.4f).With(*veil))
        .Append(Tweens::Scale(*veil, {1, 0.9f, 0.45f}, 0.8f).With(*veil))
        .Insert(1.4f, Tweens::MoveLocal(*veil, veilPlace - Vector3{0, 0, 0.13f}, 0.8f).With(*veil))
        .Play();
    co_await Async::WaitforSeconds(1.5f, this);
    Say("4105");
    co_await Async::WaitforSeconds(4, this);
    Say("4106");
    Player::player->inTimeline = false;
    RunLogicalOnSelf(RunLogicalName::Lock);
    isBusy = false;
}

Damage& GroomBody::OnHurt(const Ref<ITarget>& source, Damage& damage) {
    bool isBlade = bool(Player::player->currentWeapon.As<WeaponSword>());
    if (auto sash = sceneObject().GetComponentInParent<SashProp>())
        sash->Recognise(isBlade ? "4108" : "4098");
    return PaperBody::OnHurt(source, damage);
}

Damage& MirrorGlass::OnHurt(const Ref<ITarget>&, Damage& damage) {
    Say("4113");
    return damage;
}
