/*
 * This walks the player's real body from place to place and so finds pockets, places that he can
 * get into but not out of. Search begins on firm ground and beside the unlocked doors, and
 * LookAround adds what he reaches from each place, until nothing new comes. The ways are one-way,
 * as he may fall where he can't climb. FindHome then goes backwards along them to mark whence one
 * gets out, and TellPockets groups and prints the rest. TryLocks uses the same walk to ask whether
 * a locked door can be passed by.
 */
#include "game/autoplay/PocketFinder.h"

#include <cstdio>

#include "engine/time/Time.h"
#include "framework/core/space/MaskLayer.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"
#include "game/props/PropsCreator.h"
#include "game/props/things/Breakables.h"
#include "game/props/things/WayProp.h"

namespace Autoplay {

// One step is 4.4 / 60, about 0.073 metres.
constexpr float frame = 1.0f / 60, pace = 4.4f;  // seconds; metres a second: he runs
constexpr float deepest = -20;                   // where one dies
constexpr float everywhere = 1e9f;

static CharacterController& Body() {
    return *Player::player->characterController;
}
static Vector3 Here() {
    return Body().transform().position();
}

void PocketFinder::AddStep() {
    State::AddStep("pockets", [](const std::string& metres) {
        // Without a number, the whole stretch is searched.
        auto self = std::make_shared<PocketFinder>(metres.empty() ? everywhere : std::stof(metres));
        return [self, play = self->Play()] { return play(); };
    });
    State::AddStep("locks", [](const std::string&) { return TryLocks(); });
}

State::Going PocketFinder::Play() {
    return [this, openedAt = 0.0, found = 0]() mutable {
        // Zero stands for not begun. The first call searches with the doors as they are and then
        // opens those that Search has listed, so it must come before the opening.
        if (openedAt == 0) {
            if (!Body().isActiveAndEnabled()) throw std::runtime_error("a scene has his body");
            firm = Beginning();
            found = Search();
            for (auto& door : doors) door->Open(false);
            openedAt = Time::unscaledSinceStart();
        }
        if (Time::unscaledSinceStart() < openedAt + 1) return false;  // the leaves are solid again by then
        // Searches again with the doors open, since an open leaf can shut him in as well. The
        // counts are added, so a pocket that is there both times counts twice.
        found += Search();
        if (found) throw std::runtime_error(std::to_string(found) + " pockets");
        return true;
    };
}

// Where the stretch begins, or where he stands, when he is to look only around himself.
Vector3 PocketFinder::Beginning() const {
    auto stretch = reach == everywhere ? BattleController::currNode() : Ref<TaskNode>();
    auto start = stretch ? stretch->playerCreator() : Ref<PlayerCreator>();
    return start ? start->transform().position() : Here();
}

int PocketFinder::Search() {
    // Search runs more than once on the same object, so it begins empty.
    places.clear(), known.clear(), doors.clear();
    std::vector<Ref<Collider>> breakable;  // what he can strike down never shuts him in
    auto add = [&](const Ref<Collider>& form) {
        // Forms that are off already aren't listed, so switching the list on again wakes nothing
        // that was asleep.
        if (form->enabled()) breakable.push_back(form);
    };
    for (auto& creator : PropsCreator::editorList) {
        if (auto door = creator->props.As<Door>()) doors.push_back(door);
        if (auto jar = creator->props.As<TaoGangProp>()) add(jar->sceneObject().GetComponent<Collider>());
    }
    if (auto monsters = BattleController::GetCtrl<IMonsterCtrl>())
        for (auto& monster : monsters->monsters())
            if (monster)
                for (auto& form : monster->sceneObject().GetComponentsInChildren<Collider>()) add(form);
    auto setBreakable = [&](bool isThere) {
        for (auto& form : breakable) form->enabled(isThere);
    };
    setBreakable(false);
    // Must be the first to begin, because FindHome takes place 0 for the beginning.
    Begin(firm);
    if (places.empty()) throw std::runtime_error("there is no ground to begin on");
    // An unlocked door can be passed, so the ground 0.8 metres before and behind it is searched
    // even if the closed leaf is in the way.
    for (auto& door : doors)
        for (float side : {-0.8f, 0.8f})
            if (!door->ContainStation(PropsStation::Locked))
                Begin(door->transform().position() + door->transform().forward() * side);
    // The list grows while it is gone through, so it goes by index, and the search spreads out
    // from the beginning in widening rings.
    for (size_t i = 0; i < places.size(); i++) LookAround(int(i));
    FindHome();
    // Comes after FindHome, which walks too and must not be stopped by what can be broken.
    setBreakable(true);
    PutAt(firm);
    return TellPockets();
}

void PocketFinder::Begin(const Vector3& at) {
    PutAt(at);
    // Has no place before it, so -1. If he falls for good there, nothing is kept.
    if (Lands()) Keep(Here(), false, -1);
}

State::Going PocketFinder::TryLocks() {
    auto stretch = BattleController::currNode();
    if (!stretch || !stretch->nodeParent) throw std::runtime_error("no stretch is played");
    std::vector<Ref<Door>> locked;
    for (auto& creator : stretch->nodeParent->sceneObject().GetComponentsInChildren<PropsCreator>())
        if (auto door = creator->props.As<Door>();
            door &&
            door->ContainStation(door->singleDirectionOpen ? PropsStation::Off : PropsStation::Locked))
            locked.push_back(door);
    // Takes one door after the other from the end of the list, over many calls. What has to last
    // between them is kept in the lambda; the finder is made anew each time.
    return [locked, stood = Here(), cameAt = 0.0, found = 0]() mutable {
        if (locked.empty()) {
            PocketFinder{0}.PutAt(stood);
            if (found) throw std::runtime_error(std::to_string(found) + " locked doors with a way round");
            return true;
        }
        // Sets the clock back, so that the full second is waited once the scene is over.
        if (Player::player->inTimeline) {  // it began as he came
            cameAt = 0;
            return false;
        }
        const Transform& door = locked.back()->transform();
        // He is put on the side that doesn't open the door, and the goal lies as far behind it, 1
        // metre from its middle.
        Vector3 before = door.forward() * (locked.back()->singleDirectionOpen ? -1.0f : 1.0f);  // its bar
        PocketFinder finder{9};
        // Squeezing is off, as it puts him down beyond narrow gaps without walking, which would
        // show a way round where there is none.
        finder.spacing = 0.3f, finder.squeezes = false;
        finder.firm = door.position() + before;
        finder.PutAt(finder.firm);
        if (cameAt == 0) cameAt = Time::unscaledSinceStart();
        if (Time::unscaledSinceStart() < cameAt + 1) return false;  // what is far away comes first
        finder.Begin(finder.firm);
        std::string name = door.sceneObject().Path();
        if (finder.places.empty()) throw std::runtime_error("nobody can stand before " + name);
        bool isRound = finder.LeadsTo(door.position() - before);
        std::printf("%s: %zu places%s\n", name.c_str(), finder.places.size(),
                    isRound ? ", also behind it" : "");
        found += isRound;
        cameAt = 0;
        locked.pop_back();
        return false;
    };
}

bool PocketFinder::LeadsTo(const Vector3& there) {
    for (size_t i = 0; i < places.size(); i++) {
        Vector3 left = places[i].at - there;
        // Asked before looking around from the place, so the walk ends as soon as one lies within
        // 0.4 metres of the goal and less than 1 metre above or below it.
        if (Flat(left).Length() < 0.4f && std::abs(left.y) < 1) return true;
        LookAround(int(i));
    }
    return false;
}

// The ground below him is known at once, however he fell before.
void PocketFinder::PutAt(const Vector3& at) const {
    // Goes over firm ground first, so firm must be set before anything is put anywhere. The empty
    // move after each place lets the body take note of it.
    for (auto& place : {firm, at}) {
        Body().transform().position(place);
        Body().Move({});
    }
}

// True when he got as far as spacing and stands on ground, but also when he falls too deep or is
// still moving after 300 frames; Lands decides about those. With a spacing of 0.3 four steps make
// 0.293, so it takes a fifth.
bool PocketFinder::Go(const Vector3& way) const {
    Vector3 from = Here(), last = from;
    for (int i = 0; i < 300 && last.y > deepest; i++) {
        Body().SimpleMove(way * pace, frame);
        Vector3 gone = Here() - from;
        if (Body().isGrounded() && Flat(gone).Length() >= spacing) return true;
        // Less than 4 millimetres in a frame, where 73 would be free, means that something holds
        // him.
        if ((Here() - last).Length() < 0.004f) return false;
        last = Here();
    }
    return true;
}

bool PocketFinder::Lands() const {
    for (int i = 0; i < 300 && Here().y > deepest; i++) {
        Vector3 last = Here();
        Body().SimpleMove({}, frame);
        // He may also hang between two edges without being grounded. Standing still counts only
        // after six frames, so that a fall that has hardly begun isn't taken for rest.
        if (Body().isGrounded() || (i > 5 && (Here() - last).Length() < 0.001f)) return true;
    }
    return false;
}

uint64_t PocketFinder::KeyOf(const Vector3& at, bool isPressed) const {
    // Places where he is pressed against something have a grid of their own, so they never share a
    // key with free ones.
    float size = isPressed ? pressedSpacing : spacing;
    // Rounds down, so -0.1 lies in cell -1 and not in 0 beside 0.1. The mask keeps 20 bits of it,
    // which holds apart what is less than 1048576 cells away.
    auto part = [](float value, float size) { return uint64_t(int64_t(std::floor(value / size)) & 0xFFFFF); };
    // x takes bits 0 to 19, z 20 to 39 and y 40 to 59, in layers of a quarter metre, so floors
    // above each other stay apart. Bit 62 tells pressed from free.
    return part(at.x, size) | part(at.z, size) << 20 | part(at.y, 0.25f) << 40 | uint64_t(isPressed) << 62;
}

int PocketFinder::Keep(const Vector3& at, bool isPressed, int from) {
    // The first place in a cell stays and stands for all later ones; its index is the size before
    // it is added.
    auto [entry, isNew] = known.try_emplace(KeyOf(at, isPressed), int(places.size()));
    if (isNew) places.push_back({at, from, {}});
    return entry->second;
}

void PocketFinder::LookAround(int place) {
    // Far places are kept but not walked on from, which bounds the search.
    if (IsFar(places[size_t(place)].at)) return;
    for (int i = 0; i < 8; i++) {
        float turn = float(i) * 45 * toRadians;
        Vector3 way{std::sin(turn), 0, std::cos(turn)};
        // Back to the middle for each of the eight directions. The place is looked up by index
        // each time, since Keep may move the whole list.
        PutAt(places[size_t(place)].at);
        bool isFree = Go(way);
        // Where he falls without landing there is no place and no way.
        if (!Lands()) continue;
        // Also a blocked step leads somewhere, as he may have slid along the wall.
        int next = Keep(Here(), !isFree, place);
        if (next != place) places[size_t(place)].ways.push_back(next);
        if (!isFree && squeezes) Squeeze(place, way);
    }
}

// Finds places, but no ways: what lets him in doesn't let him out.
void PocketFinder::Squeeze(int place, const Vector3& way) {
    constexpr float thin = 0.1f;
    const unsigned walls = MaskLayer::obstacal | 1u << MaskLayer::playerBlock;
    Vector3 from = places[size_t(place)].at;
    // Shrinks to the nearest hit at the three heights, since each cast only reaches as far as the
    // one before. With 0.9 left, he is tried at 0.4, 0.6 and 0.8.
    float free = 1;
    RaycastHit hit;
    for (float height : {0.5f, 1.0f, 1.6f})
        if (Physics::SphereCast({from + Vector3{0, height, 0}, way}, thin, free, hit, walls))
            free = hit.distance;
    for (float far = 0.4f; far <= free; far += 0.2f) {
        PutAt(from + way * far);
        // If he comes to rest more than 0.3 metres off, he was pushed out or fell, and the gap
        // doesn't hold him.
        if (Lands() && (Here() - from - way * far).Length() <= 0.3f) Keep(Here(), true, place);
    }
}

// Home is whence one gets back to the beginning, or on.
void PocketFinder::FindHome() {
    // The ways turned round: for each place, those from which one comes to it.
    std::vector<std::vector<int>> back(places.size());
    for (size_t i = 0; i < places.size(); i++)
        for (int next : places[i].ways) back[size_t(next)].push_back(int(i));
    // Marks a place and all that lead to it. With ways 3 to 1 and 1 to 0, adding 0 makes 1 and 3
    // home too, but not 4 if one only gets there from 0.
    auto add = [&](int first) {
        std::vector<int> home{first};
        places[size_t(first)].isHome = true;
        for (size_t i = 0; i < home.size(); i++)
            for (int before : back[size_t(home[i])])
                if (!std::exchange(places[size_t(before)].isHome, true)) home.push_back(before);
    };
    add(0);
    // Nobody looked around from there, so what follows is unknown and they count as a way out.
    for (size_t i = 0; i < places.size(); i++)
        if (!places[i].isHome && IsFar(places[i].at)) add(int(i));
    // The cheap questions come first, as each place they settle spares the long walk of GetsHome
    // below.
    for (size_t i = 0; i < places.size(); i++)
        if (!places[i].isHome && LeadsOn(int(i))) add(int(i));
    std::vector<bool> isShut(places.size());  // as is all that one comes to from there
    for (size_t i = 0; i < places.size(); i++) {
        if (places[i].isHome || isShut[i]) continue;
        if (GetsHome(int(i))) {
            add(int(i));
            continue;
        }
        // If one can't get home from here, one can't from anywhere this leads to, or the way would
        // go through there. With ways 5 to 6 to 7, a failure at 5 spares the walks from 6 and 7.
        std::vector<int> shut{int(i)};
        for (size_t at = 0; at < shut.size(); at++)
            for (int next : places[size_t(shut[at])].ways)
                if (!isShut[size_t(next)]) isShut[size_t(next)] = true, shut.push_back(next);
    }
}

bool PocketFinder::LeadsOn(int place) const {
    Vector3 eye = places[size_t(place)].at + Vector3{0, 1.72f, 0};
    auto reaches = [&](const Vector3& goal, float reach) {
        Vector3 way = goal - eye;
        RaycastHit wall;
        // The ray ends 0.3 metres before the goal, so that the thing itself doesn't stand in its
        // own way.
        return way.Length() < reach &&
               !Physics::Raycast({eye, way.Normalized()}, std::max(way.Length() - 0.3f, 0.0f), wall,
                                 MaskLayer::obstacal);
    };
    auto uses = [&](const LookPoint& point) { return reaches(point.position(), point.reach()); };
    for (auto& door : doors)
        if (door->canInteractive() && std::any_of(door->lookPoints.begin(), door->lookPoints.end(),
                                                  [&](auto& point) { return uses(*point); }))
            return true;
    auto stretch = BattleController::currNode();
    if (!stretch || !stretch->nodeParent) return false;
    auto ways = stretch->nodeParent->sceneObject().GetComponentsInChildren<WayProp>();
    return std::any_of(ways.begin(), ways.end(), [&](auto& way) {
        // Without a look point, the way's own position and reach count.
        return way->lookPoint ? uses(*way->lookPoint) : reaches(way->transform().position(), way->reach);
    });
}

bool PocketFinder::GetsHome(int place) const {
    // Walks once more on a much finer grid, since the coarse one may miss a narrow way out.
    PocketFinder fine{everywhere};
    fine.firm = firm;
    fine.spacing = 0.04f, fine.pressedSpacing = 0.02f;
    fine.squeezes = false;
    fine.Begin(places[size_t(place)].at);
    // Past this many places it gives up, and the place counts as not getting home.
    constexpr size_t most = 12000;
    for (size_t i = 0; i < fine.places.size() && i < most; i++) {
        Vector3 at = fine.places[i].at;
        for (bool isPressed : {false, true}) {
            // The key is made by the coarse finder, whose grid known was filled with. Its cells
            // are wide, so the distance is checked as well.
            auto near = known.find(KeyOf(at, isPressed));
            if (near == known.end()) continue;
            const Place& one = places[size_t(near->second)];
            if (one.isHome && (one.at - at).Length() < 0.05f) return true;
        }
        fine.LookAround(int(i));
    }
    return false;
}

int PocketFinder::TellPockets() const {
    // Joins places both ways here: with ways 4 to 5 and 6 to 5, all three make one pocket, not
    // two.
    std::vector<std::vector<int>> beside(places.size());
    for (size_t i = 0; i < places.size(); i++)
        for (int next : places[i].ways)
            if (!places[i].isHome && !places[size_t(next)].isHome)
                beside[i].push_back(next), beside[size_t(next)].push_back(int(i));
    std::vector<bool> isTold(places.size());
    int found = 0;
    for (size_t first = 0; first < places.size(); first++) {
        if (places[first].isHome || isTold[first]) continue;
        std::vector<int> all{int(first)};
        isTold[first] = true;
        for (size_t i = 0; i < all.size(); i++)
            for (int next : beside[size_t(all[i])])
                if (!isTold[size_t(next)]) isTold[size_t(next)] = true, all.push_back(next);
        // The first place found stands for the whole pocket, and the colliders within half a metre
        // of the middle of his body there show what shuts him in.
        Vector3 at = places[first].at;
        std::printf("pocket at %.2f %.2f %.2f, %zu places, between", at.x, at.y, at.z, all.size());
        for (auto& near :
             Physics::OverlapSphere(at + Vector3{0, 0.9f, 0}, 0.5f, MaskLayer::obstacal, Triggers::Pass))
            std::printf(" %s", near->sceneObject().Path().c_str());
        std::printf("\n");
        found++;
    }
    std::printf("%zu places, %d pockets\n", places.size(), found);
    std::fflush(stdout);
    return found;
}

}  // namespace Autoplay
