#include "game/autoplay/ScriptedPlayer.h"

#include <cmath>
#include <cstdio>
#include <sstream>

#include "engine/loop/State.h"
#include "engine/math/Random.h"
#include "engine/object/World.h"
#include "engine/time/Time.h"
#include "game/monsters/Monster.h"
#include "game/monsters/MonsterCreator.h"
#include "game/player/Player.h"

namespace Autoplay {

constexpr float reach = 2.1f, throwing = 11;  // of a sword, of a talisman

Ref<IMonster> ScriptedPlayer::Hunter() const {
    Ref<IMonster> nearest;
    for (auto& monster : IMonsterCtrl::Living())
        if (monster->isFighting() && (monster != beyond || now > beyondUntil) &&
            (!nearest || monster->toPlayerDistance() < nearest->toPlayerDistance()))
            nearest = monster;
    return nearest;
}

ScriptedPlayer::Step ScriptedPlayer::Kill(const std::string& words) {
    std::istringstream in(words);
    std::vector<int> ids{std::istream_iterator<int>(in), {}};
    std::vector<Ref<MonsterCreator>> victims;
    for (int id : ids)
        for (auto& creator : MonsterCreator::creatList)
            if (creator->id == id) victims.push_back(creator);
    return [this, victims, arrived = never]() mutable {
        if (OpensDoor(1.5)) return false;
        for (auto& creator : victims) {
            if (!creator || creator->initStation >= InitStation::PreDead) continue;
            auto monster = creator->monster.As<IMonster>();
            if (!monster || !creator->monster->sceneObject().activeInHierarchy()) {
                // It comes to who comes near, or not.
                if (arrived == never && Travel(creator->transform().position(), 1)) arrived = now;
                if (now > arrived + 15) continue;
            } else if (manner == Manner::Sneak && monster->idleStatus() != MonsterIdleStatus::Sleep) {
                Creep(*monster);
            } else {
                Fight(*monster);
            }
            return false;
        }
        return true;
    };
}

ScriptedPlayer::Step ScriptedPlayer::Duel(const std::string& words) {
    std::istringstream in(words);
    std::string kind, row;
    if (!(in >> kind >> row)) throw std::runtime_error("KIND ROW");
    auto& body = Player::player->transform();
    Vector3 place = body.position() + Flat(body.forward()).Normalized() * 6;
    std::ostringstream call;
    call << kind << ':' << row << ' ' << place.x << ' ' << place.z << " Chase";
    State::Do("Monster", call.str());
    return [this, kind, enemy = MonsterCreator::creatList.back(), began = Time::unscaledSinceStart(),
            pills = tally.pills, wound = wounds.size(), fights = Begin([] { return false; }), raised = 0,
            wasRaised = false]() mutable {
        bool isRaised = enemy->monster && enemy->monster->ContainStation(MonsterStation::Attack);
        raised += !std::exchange(wasRaised, isRaised) && isRaised;
        bool loses = !Player::player->IsAlive();
        if (!loses && enemy->initStation < InitStation::PreDead) return fights(), false;
        float harm = 0;
        for (size_t i = wound; i < wounds.size(); i++) harm += wounds[i].damage;
        std::printf("duel %s: %s after %.1f s, %.2f lives, %d drinks, %d strikes\n", kind.c_str(),
                    loses ? "loses" : "wins", now - began, harm / Player::player->maxHp, tally.pills - pills,
                    raised);
        LetGo();
        return true;
    };
}

// A silent blow from behind; whoever notices is fought.
void ScriptedPlayer::Creep(IMonster& monster) {
    Vector3 at = monster.transform().position();
    if (monster.canAss() && monster.toPlayerDistance() < Player::player->argConfig->assDistance) {
        Push({});
        Face(monster.targetPoint());
        if (IsTime("blow", 0.4f)) Tap("F");
        return;
    }
    if (!Travel(at - Flat(monster.transform().forward()) * 1.4f, 0.3f)) return;
    Face(monster.targetPoint());
    lastMoved = never;
}

// Seconds until the next blow of its present movement falls.
static float UntilBlow(const IMonster& monster) {
    auto& animator = monster.animator();
    auto now = animator.isInTransition() ? animator.nextState() : animator.currentState();
    for (auto& state : animator.controller->layers[0].states) {
        if (!now.IsName(state.name) || state.motions.empty()) continue;
        auto& clip = *state.motions.front().clip;
        for (auto& event : clip.events)
            if (float left = (event.time / clip.length - now.normalizedTime) * now.length;
                left > 0 && event.operation == "OnAnimationCallback")
                return left;
    }
    return INFINITY;
}

void ScriptedPlayer::Dodge(const Vector3& way) {
    Push(way);
    Tap("Space");
    tally.dodges++;
    again["dodging"] = now + 0.25;
}

// Out of the way of a blow just before it falls, and no farther.
bool ScriptedPlayer::StepsOut(IMonster& monster) {
    if (now < again["dodging"] || UntilBlow(monster) > 0.2f) return false;
    Vector3 away = Flat(Player::player->transform().position() - monster.transform().position()).Normalized();
    Dodge(Vector3{away.z, 0, -away.x} * side);
    return true;
}

// A dodge and a blow, whatever comes.
bool ScriptedPlayer::KeepsTime(const Vector3& toward) {
    if (manner != Manner::Clockwork || toward.Length() > 4) return false;
    if (IsTime("clock", 0.9f)) {
        Dodge(Vector3{toward.z, 0, -toward.x} * side);
        again["attack"] = 0;
    }
    return now < again["dodging"];
}

// Sees a strike coming and, by his skill, jumps out of its way.
bool ScriptedPlayer::Dodges() {
    std::erase_if(strikes, [](auto& strike) {
        return !strike.by || !strike.by->isAlive() || !strike.by->ContainStation(MonsterStation::Attack);
    });
    for (auto& monster : IMonsterCtrl::Living()) {
        if (!monster->ContainStation(MonsterStation::Attack)) continue;
        auto known =
            std::find_if(strikes.begin(), strikes.end(), [&](auto& one) { return one.by == monster; });
        if (known == strikes.end()) {
            bool sees = Random::Range(0.0f, 1.0f) < skill;
            strikes.push_back({monster, sees ? now + Random::Range(0.3f, 0.6f) : never, sees});
        } else if (manner == Manner::Fencer && monster->toPlayerDistance() < 4) {
            if (known->isSeen && StepsOut(*monster)) return true;
        } else if (now >= known->dodgeAt && monster->toPlayerDistance() >= 4) {
            known->dodgeAt = never;
            again["aside"] = now + 2;
        } else if (Vector3 away =
                       Flat(Player::player->transform().position() - monster->transform().position())
                           .Normalized();
                   now >= known->dodgeAt) {
            Vector3 way = away + Vector3{away.z, 0, -away.x} * (monster->creatorId() % 2 ? 1.0f : -1.0f);
            if (now < known->dodgeAt + 0.08) return Push(way), true;
            known->dodgeAt = never;
            Dodge(way);
            return true;
        } else if (known->isSeen && known->dodgeAt == never && monster->toPlayerDistance() < 3) {
            Push(away);  // more blows may follow
            return true;
        }
    }
    return now < again["dodging"];
}

// Sees, by his skill, what flies at him, and jumps aside when it is near.
void ScriptedPlayer::Watch() {
    std::erase_if(shots, [](auto& one) { return !one.shot || !one.shot->isFire; });
    Vector3 at = Player::player->CenterPostion();
    for (auto& [shot, isSeen] : shots) {
        Vector3 way = Flat(shot->transform().position() - at);
        if (!isSeen || way.Length() > 3 || now < again["dodging"]) continue;
        isSeen = false;
        Dodge(Vector3{way.z, 0, -way.x} * side);
    }
    for (auto& scene : World::scenes())
        for (auto& root : scene->roots()) {
            auto shot = root->GetComponent<Projectile>();
            if (!shot || !shot->isFire ||
                std::any_of(shots.begin(), shots.end(), [&](auto& one) { return one.shot == shot; }))
                continue;
            shots.push_back({shot, Random::Range(0.0f, 1.0f) < skill});
            if (shots.back().isSeen) again["aside"] = now + 0.9;
        }
}

// Whoever aims from afar aims at where he stands.
void ScriptedPlayer::StepAside(const Vector3& toward) {
    Vector3 at = Player::player->transform().position(), edge,
            aside = Vector3{toward.z, 0, -toward.x}.Normalized();
    if (IsTime("side", 2) && !Navigation::IsFree(at, at + aside * side * 4, edge)) side = -side;
    Push(aside * side);
}

// Without energy he has to draw the sword.
bool ScriptedPlayer::Throws() {
    if (manner != Manner::Talisman) return false;
    bool throws = Player::player->energy > (again["spent"] > now ? 50 : 12);
    if (!throws && again["spent"] <= now) again["spent"] = now + 60;
    return throws;
}

bool ScriptedPlayer::Drinks(const Vector3& toward) {
    auto& player = *Player::player;
    bool isHurt = player.hp < player.maxHp * (isHasty() ? 0.25f : 0.45f);
    if (isHurt && player.pillCount > 0 && (isHasty() || toward.Length() > 2.5f) && IsTime("pill", 3))
        Tap("R");
    if (!player.ContainStation(PlayerStation::UsePill)) return false;
    Push(toward * -1);
    return true;
}

void ScriptedPlayer::StepBack(const Vector3& toward) {
    Vector3 at = Player::player->transform().position(), edge;
    bool isFree = Navigation::IsFree(at, at - toward.Normalized() * 1.5f, edge);
    Push(isFree ? toward * -1 : Vector3{toward.z, 0, -toward.x});
}

// Keeps the distance of a throw; whether he can throw from here.
bool ScriptedPlayer::Aims(IMonster& monster, const Vector3& toward, bool isFree) {
    float distance = toward.Length();
    if (!isFree || distance > throwing)
        GoTo(monster.transform().position(), isFree ? 6 : 1);
    else if (distance < 5)
        StepBack(toward);
    else
        Push({});
    return isFree && distance <= 14;
}

// Comes near enough for the sword; whether he is. Out of breath he can neither dodge nor strike well: he
// steps back before that.
bool ScriptedPlayer::Closes(IMonster& monster, const Vector3& toward) {
    auto& player = *Player::player;
    float distance = toward.Length(), breath = player.strength / player.maxStrength;
    bool isFencer = manner == Manner::Fencer, rests = again["rest"] > now;
    float least = isFencer ? rests ? 0.5f : 0.36f : rests ? 0.65f : 0.2f;  // a fencer's next dodge is in it
    if ((player.ContainStation(PlayerStation::Weak) || breath < least) && !isHasty()) {
        again["rest"] = now + 1;
        distance > (isFencer ? 3.2f : 5) ? Push({}) : StepBack(toward);
        return false;
    }
    // Who hunts him from behind a closed door is left there for a while.
    if (rounds > 5) rounds = 0, beyond = Ref<IMonster>(&monster), beyondUntil = now + 30;
    return GoTo(monster.transform().position(), reach * 0.75f) || distance <= reach;
}

// Seconds between two blows of the sword.
float ScriptedPlayer::Pause() const {
    switch (manner) {
        case Manner::Masher:
            return 0.25f;
        case Manner::Circler:
            return 0.45f;
        case Manner::Clockwork:
            return 1;  // his next dodge ends it
        default:
            return 0.32f;
    }
}

void ScriptedPlayer::Fight(IMonster& monster) {
    opponent = Ref<IMonster>(&monster);
    auto& player = *Player::player;
    Vector3 at = player.transform().position(), target = monster.targetPoint(), edge;
    Vector3 toward = Flat(target - at);
    float distance = toward.Length();
    bool throws = Throws();
    Face(target);
    if (monster.canExc() && distance < player.argConfig->excDistance) {
        Push({});
        if (IsTime("blow", 0.4f)) Tap("F");
        return;
    }
    if (looks()) {
        Watch();
        if (Dodges()) return;
    }
    bool isFree = Navigation::IsFree(at, monster.transform().position(), edge);
    if (now < again["aside"] && distance > 1.5f && isFree) return StepAside(toward);
    Crouch(false);
    if (Drinks(toward) || (isFree && KeepsTime(toward))) return;

    auto type = player.currentWeapon ? player.currentWeapon->weaponType : WeaponType::Empty;
    if ((type == WeaponType::Thrown) != throws && IsTime("weapon", 1.5f)) Tap("Q");

    // Who doesn't hunt him waits behind whatever is in his way.
    bool isThere = throws ? isFree && distance <= throwing : distance < reach;
    if (lastMoved == never || isThere || (at - lastPlace).Length() > 0.4f) lastPlace = at, lastMoved = now;
    if (!(throws ? Aims(monster, toward, isFree) : Closes(monster, toward))) return;
    if (manner == Manner::Circler) StepAside(toward);
    float aside = Vector3::Angle(target - player.evCamera->transform().position(),
                                 player.evCamera->transform().forward());
    if (aside > (throws ? 4 : 25) || !IsTime("attack", throws ? 0.5f : Pause())) return;
    Tap("Mouse Left");
    tally.blows++;
}

}  // namespace Autoplay
