#include "game/props/things/PaperPeople.h"

#include "engine/time/Tween.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/Language.h"
#include "game/flow/IMonster.h"
#include "game/player/Player.h"

Damage& PaperBody::OnHurt(const Ref<ITarget>&, Damage& damage) {
    Transform& swaying = body ? *body : transform();
    if (!Tweens::Any(*this)) upright = swaying.localRotation();
    Tweens::Kill(*this);
    auto back = [self = Ref(this), swaying = Ref(&swaying)] {
        if (self && swaying) Tweens::RotateLocal(*swaying, self->upright, 0.7f).Id(*self).With(*self);
    };
    Tweens::RotateLocal(swaying, upright * Quaternion::Euler(-9, 0, 0), 0.1f)
        .Id(*this)
        .With(*this)
        .OnComplete(back);
    return damage;
}

bool Bystander::canInteractive() const {
    return !Player::player || Player::player->fightState != PlayerFightState::Fight;
}

std::string Bystander::tips() const {
    return Language::GetContent(tipsKey);
}

std::string Bystander::interactiveTips() const {
    if (!said) return "";
    size_t line = lastStays ? std::min(said, lines.size()) : (said - 1) % lines.size() + 1;
    return Language::GetContent(lines[line - 1]);
}

// Who presses twice for one line doesn't lose it.
bool Bystander::Interactive(bool) {
    constexpr double twice = 0.5;  // seconds
    if (lines.empty()) return false;
    if (Time::sinceStart() < saidAt + twice) return true;
    saidAt = Time::sinceStart();
    said++;
    if (!sound.empty()) AudioManager::Play(sound, lookPoint->transform());
    return true;
}

void Onlooker::OnFrame() {
    if (!head || !Player::player) return;
    Vector3 way = transform().InverseTransformPoint(Player::player->transform().position());
    way.y = 0;
    float wanted = std::atan2(way.x, way.z) * toDegrees;
    if (way.Length() > reach || std::abs(wanted) > furthest) wanted = 0;
    float step = DeltaAngle(turned, wanted) * std::min(1.0f, 2 * TimeHelper::deltaTime());
    if (std::abs(step) < 0.01f) return;
    turned += step;
    head->localEulerAngles({0, turned, 0});
}

void HoldingHand::OnStart() {
    home = transform().position();
}

void HoldingHand::OnFrame() {
    constexpr float ahead = 9, near = 7, lifts = 0.5f, dips = 0.12f, pace = 0.8f, follows = 0.7f,
                    letsDown = 1.5f;
    constexpr Vector3 aboveHim{0, 2.15f, 0};  // out of his eyes
    if (!Player::player) return;
    Vector3 at = Player::player->transform().position(), wanted = home;
    bool holds = hall.Contains(at);
    // Back in its place it stands still, so that it is drawn with the scenery.
    if (!holds && let <= 0 && (transform().position() - home).Length() < 0.01f) return;
    if (holds) {
        walked += (at - std::exchange(lastSeen, at)).Length();
        wanted.x = at.x;
        wanted.z = std::min(at.z + ahead, hall.Max().z);
        wanted.y +=
            lifts * std::max(0.0f, near - (wanted.z - at.z)) - dips * std::abs(std::sin(walked / pace * pi));
    }
    float seconds = TimeHelper::deltaTime();
    transform().position(SmoothDamp(transform().position(), wanted, speed, follows, seconds));

    let = MoveTowards(let, holds ? 1.0f : 0.0f, seconds / letsDown);
    threads->sceneObject().SetActive(let > 0);
    Vector3 from = transform().position() + grip, way = (at + aboveHim - from) * let;
    if (way.Length() < 0.01f) return;
    threads->position(from);
    threads->rotation(Quaternion::LookRotation(way));
    threads->localScale({1, 1, way.Length()});
}

void Eyeless::OnStart() {
    agent = sceneObject().GetComponent<NavAgent>();
    home = transform().position();
    homeTurn = transform().rotation();
}

void Eyeless::OnFrame() {
    auto& player = Player::player;
    if (isDown || !player || !player->evCamera) return;
    Vector3 at = player->transform().position(), place = transform().position();
    bool isSeen = player->evCamera->Sees(place + Vector3{0, 0.8f, 0}, 0.7f);
    bool isLit = light && light->activeInHierarchy();
    if (isLit) calmUntil = Time::sinceStart() + 4;  // one sees who leaves
    // Who fights a great enemy in their door can't keep an eye on them, too.
    bool isWanted = house.Contains(at) && !isLit && player->IsAlive() && !IMonsterCtrl::isGreatFight();
    bool waits = player->inTimeline || TimeHelper::isPause() || Time::sinceStart() < calmUntil;
    agent->isStopped = isSeen || !isWanted || waits;
    if (isSeen && (at - place).Length() < 0.6f)
        Fall();
    else if (!agent->isStopped)
        Approach(at - place);
    else if (!isSeen && !isWanted && std::exchange(isAway, false))
        GoHome();
}

void Eyeless::Approach(const Vector3& way) {
    transform().rotation(Quaternion::LookRotation(Flat(way)));
    isAway = true;
    if (way.Length() > 0.8f) {
        Vector3 face = transform().position() + way;
        if ((agent->destination() - face).Length() > 0.3f) agent->SetDestination(face);
        return;
    }
    calmUntil = Time::sinceStart() + 2;
    AudioManager::Play("Veil_breath", transform().position());
    EventCenter::Dispatch(Events::piao, std::string("4070"));
    GoHome();
    Player::player->OnHurt(harm, 0, "3189");
}

void Eyeless::GoHome() {
    agent->Warp(home);
    transform().rotation(homeTurn);
}

Damage& Eyeless::OnHurt(const Ref<ITarget>&, Damage& damage) {
    if (damage.damage > 0 && !isDown) Fall();
    return damage;
}

void Eyeless::Fall() {
    isDown = true;
    agent->enabled(false);
    sceneObject().layer = MaskLayer::unActiveThing;
    AudioManager::Play("Thread_snap", transform().position());
    Tweens::RotateLocal(transform(), transform().localRotation() * Quaternion::Euler(-86, 0, 0), 0.6f)
        .With(*this);
}
