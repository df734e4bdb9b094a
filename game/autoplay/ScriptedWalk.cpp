#include "game/autoplay/ScriptedPlayer.h"

#include <sstream>

#include "engine/input/Input.h"
#include "engine/time/Time.h"
#include "game/player/Player.h"
#include "game/props/PropsCreator.h"

namespace Autoplay {

constexpr float turnSpeed = 300;      // degrees a second
constexpr double longestRound = 2.2;  // seconds, around what stands in the way

void ScriptedPlayer::Face(const Vector3& point) {
    auto& player = *Player::player;
    Vector3 way = point - player.evCamera->transform().position();
    float right = std::atan2(way.x, way.z) * toDegrees - player.transform().eulerAngles().y;
    float down = -std::atan2(way.y, Flat(way).Length()) * toDegrees - player.cameraRoot->localEulerAngles().x;
    float most = turnSpeed * Time::unscaledDeltaTime();
    State::Look(std::clamp(std::remainder(right, 360.0f), -most, most),
                std::clamp(std::remainder(down, 360.0f), -most, most));
}

void ScriptedPlayer::Push(Vector3 way) {
    if (Player::player) way = Player::player->transform().rotation().Inverse() * Flat(way).Normalized();
    Input::SetAxis("LSH", way.x);
    Input::SetAxis("LSV", way.z);
}

bool ScriptedPlayer::GoTo(const Vector3& goal, float near) {
    Vector3 at = Player::player->transform().position();
    if (Flat(goal - at).Length() <= near && std::abs(goal.y - at.y) < 2) {
        Push({});
        return true;
    }
    if ((goal - pathGoal).Length() > 0.5f || IsTime("path", 0.3f)) {
        pathGoal = goal;
        Navigation::FindPath(at, goal, path);
    }
    double still = lastMoved == never ? 0 : now - lastMoved;
    float passed = still > 1 ? 0.05f : 0.25f;  // whom a post holds back goes wholly to the corner
    Vector3 next = goal;
    for (size_t i = 1; i < path.corners.size(); i++)
        if (Flat(path.corners[i] - at).Length() > passed) {
            next = path.corners[i];
            break;
        }
    if (still > 2 || (path.status != PathStatus::Complete && Flat(next - at).Length() < 0.3f))
        next = goal;  // and jumps down
    Vector3 way = next - at;
    // Behind a jar, a stair's cheek or an open leaf: back, then around it, each time by the other side.
    if (still > 2.5 && now > around + longestRound) around = now, rounds++, goesLeft = !goesLeft;
    if ((at - roundsBegan).Length() > 8) roundsBegan = at, rounds = 0;
    if (now < around + 0.8)
        way = way * -1;
    else if (now < around + longestRound)
        way = Vector3{way.z, 0, -way.x} * (goesLeft ? -1.0f : 1.0f);
    Push(way);
    return false;
}

// As GoTo, with his eyes ahead. Raises when he gets no further.
bool ScriptedPlayer::Travel(const Vector3& goal, float near) {
    auto& player = *Player::player;
    Vector3 at = player.transform().position();
    bool leads = player.moveMul < 1;  // he waits for whom he leads
    if (lastMoved == never || leads || (at - lastPlace).Length() > 0.4f) lastPlace = at, lastMoved = now;
    if (now - lastMoved > 6 || rounds > 5) {
        rounds = 0;
        std::ostringstream place;
        place << "no way on from " << at.x << " " << at.z << " to " << goal.x << " " << goal.z;
        throw std::runtime_error(place.str());
    }
    bool isNear = false, isClose = false;  // of somebody who doesn't know of him
    for (auto& monster : IMonsterCtrl::Living()) {
        isNear |= monster->toPlayerDistance() < 14;
        isClose |= monster->toPlayerDistance() < 8;
    }
    Crouch(manner == Manner::Sneak && isClose);
    if (!isNear || manner == Manner::Careless) Run();
    if (GoTo(goal, near)) return true;
    Vector3 ahead = Vector3{Input::Axis("LSH"), 0, Input::Axis("LSV")};
    Face(player.evCamera->transform().position() + player.transform().rotation() * ahead * 3 -
         Vector3{0, 0.15f, 0});
    return false;
}

// Who gets no further opens what he stands before.
bool ScriptedPlayer::OpensDoor(double patience) {
    if (door && (now > doorSince + 8 || !(door->IsAnimating || door->ContainStation(PropsStation::Off)))) {
        door = {};
        lastMoved = never;
    }
    if (!door && lastMoved != never && now > lastMoved + patience) {
        Vector3 at = Player::player->transform().position();
        float nearest = 2.6f;
        for (auto& creator : PropsCreator::editorList) {
            auto one = creator->props.As<Door>();
            if (!one || !one->canInteractive() || one->lookPoints.empty() ||
                one->interactiveStyle() != InterActiveStyle::Handle ||
                !one->ContainStation(PropsStation::Off) || one->ContainStation(PropsStation::Locked))
                continue;
            float distance = (one->transform().position() - at).Length();
            if (distance < nearest) nearest = distance, door = one, doorSince = now;
        }
    }
    if (!door) return false;
    if (!door->IsAnimating) UseAt(*door->lookPoints.back());
    return true;
}

void ScriptedPlayer::Run() {
    Input::SetKey("Left Shift", true);
    held["Left Shift"] = now + 0.3;
}

void ScriptedPlayer::Crouch(bool down) {
    if (Player::player->isSquat != down && IsTime("crouch", 0.6f)) Tap("C");
}

ScriptedPlayer::Step ScriptedPlayer::Walk(const std::string& words) {
    std::istringstream in(words);
    Vector3 goal = Player::player ? Player::player->transform().position() : Vector3();
    if (!(in >> goal.x >> goal.z)) throw std::runtime_error("X Z [Y]");
    in >> goal.y;
    return [this, goal] {
        Vector3 place = goal;
        Navigation::FindNearest(goal, 3, place);
        return !OpensDoor(1.5) && Travel(place, 0.5f);
    };
}

}  // namespace Autoplay
