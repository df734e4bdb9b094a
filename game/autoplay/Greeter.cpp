/*
 * On each arrival this first judges the scenery without moving anybody: the prompts, the closed
 * rooms and the hanging lanterns, each fault becoming a sentence in faults. Then it queues the
 * bystanders it hasn't met, and Visit works that queue off from its end, call by call. For each of
 * them Greet wakes what is switched off, lets Speak try one side after the other, and switches it
 * off again. The side counter carries this from call to call: while it equals sides, nobody is
 * being spoken to.
 */
#include "game/autoplay/Greeter.h"

#include "engine/physics/Physics.h"
#include "engine/render/Lamp.h"
#include "engine/render/shape/Shape.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/kit/AudioRoom.h"
#include "framework/ui/Language.h"
#include "game/flow/BattleController.h"
#include "game/monsters/MonsterCreator.h"
#include "game/player/Player.h"
#include "game/player/scenes/StoryTimelines.h"
#include "game/props/finds/EyeCatchers.h"
#include "game/props/finds/InteractiveToBag.h"
#include "game/props/map/MapSigns.h"
#include "game/props/things/SimpleProps.h"
#include "game/props/things/WayProp.h"
#include "game/screens/battle/UIInteractionNode.h"

namespace Autoplay {

void Greeter::AddStep() {
    State::AddStep("greet", [](auto&) {
        auto self = std::make_shared<Greeter>();
        // The returned call holds self, so that the greeter and its queue live as long as the step
        // does.
        return [self, play = self->Play()] { return play(); };
    });
}

bool Greeter::Visit() {
    // Greet gets the last entry by reference, so it may only be popped once Greet has returned.
    if (!waiting.empty() && Greet(waiting.back())) waiting.pop_back();
    return waiting.empty();
}

void Greeter::Arrive() {
    ReadPrompts();
    Listen();
    LookUp();
    for (auto& one : Everywhere<Bystander>()) {
        // Who is a monster, too, speaks only while it is none. Some stand where there is no ground yet.
        bool isMonster(one->sceneObject().GetComponentInParent<IMonster>());
        Vector3 ground;
        if (isMonster || !Navigation::FindNearest(one->transform().position(), 2, ground)) continue;
        // His path marks him as known, so a later arrival doesn't queue him twice. Who had no
        // ground within 2 metres was passed over before this and isn't marked, so he still gets
        // his turn when ground is found there later.
        if (known.insert(one->sceneObject().Path()).second) waiting.push_back(one);
    }
}

static bool EndsNight(int id) {
    // Using the thing with this id ends the night when that alone fulfils the condition of a
    // following node that is no task. There has to be a current node.
    auto node = BattleController::currNode();
    return std::any_of(node->nextNode.begin(), node->nextNode.end(), [&](auto& next) {
        return !next.template As<TaskNode>() &&
               next->IsSuccess(PredicateType::Intaractive, {std::to_string(id)});
    });
}

// By a scene that leaves the player where the night is over.
static bool EndsNight(const std::string& scene) {
    auto ways = Everywhere<WayProp>();
    auto all = Everywhere<StoryTimeline>();
    return std::any_of(all.begin(), all.end(), [&](auto& one) {
        // The end point must lie within the reach of a way that itself ends the night: with a
        // reach of 2, one that is 3 metres off doesn't count.
        return one->key == scene && one->endPoint && std::any_of(ways.begin(), ways.end(), [&](auto& way) {
                   Vector3 far = way->transform().position() - one->endPoint->position();
                   return EndsNight(way->creatorId) && far.Length() < way->reach;
               });
    });
}

// For good, at one press: souls, the night, what else there was to choose, or peace.
static bool IsFinal(const PropsCreator& thing) {
    using enum RunLogicalName;
    if (thing.props.As<InteractiveToBag>()) return false;  // it is seen first, and then taken
    if (thing.props.As<OfferingProp>() || EndsNight(thing.id)) return true;
    // Holds only the events that his own hand sends. What the thing sends under other conditions
    // doesn't make the press final. The loops below look for whoever answers these events.
    std::set<int> sent;
    auto isByHand = [](SendEventCondition when) {
        return when == SendEventCondition::Interactive || when == SendEventCondition::RemoveStation;
    };
    for (auto& sender : thing.eventSenders)
        if (isByHand(sender.eventConditionEditor.sendEventCondition))
            for (auto& one : sender.sendEventID) sent.insert(one.sendEventID);
    // Only the first response of each receiver counts here, while below each response is looked
    // at.
    for (auto& spawner : MonsterCreator::creatList)  // somebody who waits to be called
        for (auto& receiver : spawner->eventRecivers)
            if (sent.contains(receiver.eventID) && receiver.responseModels.at(0).responseID == Show)
                return true;
    for (auto& other : PropsCreator::editorList)
        for (auto& receiver : other->eventRecivers)
            for (auto& answer : receiver.responseModels) {
                if (!sent.contains(receiver.eventID)) continue;
                bool goes = answer.responseID == Destroy || answer.responseID == ForceDestroy ||
                            answer.responseID == Hide || answer.responseID == UnActive;
                // Another thing that could be used and now goes was an alternative to this one.
                // That the thing itself goes proves nothing. A scene that ends the night counts on
                // whichever creator it is started.
                bool isOther = other.Get() != &thing && other->props && !other->props->lookPoints.empty();
                if (goes && isOther) return true;
                if (answer.responseID == TimeLine && EndsNight(answer.args.at(0))) return true;
            }
    return false;
}

void Greeter::ReadPrompts() {
    for (auto& point : Everywhere<LookPoint>()) {
        std::string name = point->sceneObject().Path();
        auto thing = point->target.As<PropsBase>();
        if (auto find = thing.As<InteractiveToBag>(); find && find->sceneObject().activeInHierarchy()) {
            auto glint = find->sceneObject().GetComponentInChildren<BilingBiling>(true);
            if (!glint || !glint->hasParts()) faults.insert(name + " doesn't glint");
            bool isKey = find->entity && find->creator && !find->creator->matchInfo.empty();
            if (isKey && find->entity->dropType != DropType::AlwaysShow)
                faults.insert(name + " opens something, and can be taken without being shown");
        }
        // Stands before the early exit below, so that a thing with tips of its own is still held
        // to asking.
        auto way = point->target.As<WayProp>();
        if ((way && way->asks.empty() && EndsNight(way->creatorId)) ||
            (thing && thing->creator && thing->creator->asks.empty() && IsFinal(*thing->creator)))
            faults.insert(name + " can't be undone, and doesn't ask");
        if (thing && thing->creator && !thing->creator->uiShowTips.empty()) continue;
        if (!point->target && point->sceneObject().activeInHierarchy())
            faults.insert(name + ": nothing answers there");
        // Without tips, and with the text 3154 as its deed, a prompt tells nothing that belongs to
        // this thing.
        if (point->target && point->tips().empty() && point->deed() == Language::GetContent("3154"))
            faults.insert(name + " has no word of its own");
    }
}

// Under a roof, with walls all around but for a door.
static bool IsClosed(const Vector3& head) {
    constexpr int ways = 16;
    auto stops = [](const Vector3& from, const Vector3& way, float reach) {
        RaycastHit hit;
        return Physics::Raycast({from, way}, reach, hit, MaskLayer::obstacal, Triggers::Pass);
    };
    // The 16 ways lie 22.5 degrees apart, which is about 0.8 metres between neighbours at a
    // distance of 2 metres, so a narrow door lets one ray through.
    int walls = 0;
    for (int i = 0; i < ways; i++) {
        Vector3 way = Quaternion::AngleAxis(360.0f / ways * float(i), Vector3::up) * Vector3{0, 0, 1};
        // Looks up from a little way out on each side; a single gap in the roof is enough to call
        // the place open.
        if (!stops(head + way * 0.3f, Vector3::up, 10)) return false;
        walls += stops(head, way, 16);
    }
    // One free ray is the door: 15 walls of 16 still count as closed, 14 don't.
    return walls >= ways - 1;
}

void Greeter::Listen() {
    constexpr float step = 2, reach = 140;
    auto rooms = Everywhere<Module::AudioRoom>();
    Vector3 here = Player::player->transform().position(), place;
    // From -140 to 140 in steps of 2 this makes 141 by 141 points, nearly 20000, around the place
    // where the player stands on arrival.
    for (float x = -reach; x <= reach; x += step)
        for (float z = -reach; z <= reach; z += step) {
            if (!Navigation::FindNearest(here + Vector3{x, 0, z}, step, place)) continue;
            Vector3 head = place + Vector3{0, 1.5f, 0};
            // One closed room covers many points, so whatever lies within 12 metres of a place
            // already reported is taken for the same room. The list is kept between arrivals.
            bool isKnown = std::any_of(silent.begin(), silent.end(),
                                       [&](auto& at) { return (at - head).Length() < 12; });
            bool hasRoom =
                std::any_of(rooms.begin(), rooms.end(), [&](auto& room) { return room->IsInRoom(head); });
            // IsClosed comes last because it casts up to 32 rays for a point.
            if (isKnown || hasRoom || !IsClosed(head)) continue;
            silent.push_back(head);
            faults.insert("no echo at " + std::to_string(int(head.x)) + " " + std::to_string(int(head.z)));
        }
}

// By somebody; or it is a sign, which goes when one comes near.
static bool IsCarried(const Component& lantern) {
    auto& object = lantern.sceneObject();
    return object.GetComponentInParent<IMonster>() || object.GetComponentInParent<Player>() ||
           object.GetComponentInParent<MapSceneSignTriggerHide>();
}

// No lantern hangs before the eyes of who walks or fights below it.
void Greeter::LookUp() {
    constexpr float waist = 1, eyes = 1.76f, reach = 0.3f;
    for (auto& lamp : Everywhere<Lamp>()) {
        auto lantern = lamp->sceneObject().GetComponentInParent<Shape>();
        if (!lamp->flame || !lantern || !lantern->mesh || IsCarried(*lantern)) continue;
        // The lowest height of the mesh, on the lantern's own axis, so it follows however the
        // lantern is turned or scaled.
        Vector3 end = lantern->transform().TransformPoint({0, lantern->mesh->bounds().Min().y, 0}), floor;
        // The search begins 1.76 below the lantern's end and reaches 0.76 around. With the end 1.5
        // above the floor it begins 0.26 under the floor, finds it, and the lantern is blamed;
        // with the end at 1.9 the floor is found too, but that is above the eyes.
        if (!Navigation::FindNearest(end - Vector3{0, eyes, 0}, eyes - waist, floor)) continue;
        float above = end.y - floor.y;
        if (Flat(end - floor).Length() < reach && above > waist && above < eyes)
            faults.insert(lantern->sceneObject().Path() + " hangs before one's eyes, " +
                          std::to_string(above));
    }
}

// Whatever keeps him away.
void Greeter::Wake(const Bystander& one) {
    // Goes up through all the parents, since one that is inactive hides what is below it. Only
    // what was really off is remembered, so that Greet switches off nothing else.
    for (auto* object = &one.lookPoint->sceneObject(); object; object = object->parent())
        if (!object->activeSelf()) object->SetActive(true), woken.emplace_back(*object);
    // With since so long ago, the next Speak moves on at once, and its increment makes -1 the
    // first side, 0.
    side = -1, since = -never;
}

bool Greeter::Greet(const Ref<Bystander>& one) {
    if (!one) return true;  // his scenery went
    if (!one->lookPoint) return faults.insert(one->sceneObject().Path() + " has no look point"), true;
    // Happens once for each bystander, because Wake sets side to -1 and it only gets back to sides
    // at the end.
    if (side == sides) Wake(*one);
    bool isHeard = Speak(*one);
    if (!isHeard && side < sides) return false;
    if (!isHeard) faults.insert(one->sceneObject().Path() + " can't be spoken to");
    // Emptied by the exchange, so the next one begins with a clean list. An object may have gone
    // with its scenery meanwhile.
    for (auto& object : std::exchange(woken, {}))
        if (object) object->SetActive(false);
    side = sides;
    return true;
}

// One reaches most people only from some sides.
void Greeter::StepBefore(const LookPoint& ear) {
    Vector3 way = Quaternion::AngleAxis(360.0f / sides * float(side), Vector3::up) *
                  Flat(ear.transform().forward()),
            place;
    // 1.1 metres away from the look point and 1 metre below it, where the ground is expected. If
    // there is none within 1 metre, he stays where he was and this side's time passes all the
    // same.
    Vector3 wanted = ear.position() + way.Normalized() * 1.1f - Vector3{0, 1, 0};
    if (Navigation::FindNearest(wanted, 1, place)) Stand(place, way * -1);
}

// From one side after the other; true once he has said one of his lines.
bool Greeter::Speak(const Bystander& one) {
    auto& ear = *one.lookPoint;
    // Each side gets 1.2 seconds. This runs before the prompt is looked at, so the sides run out
    // even for somebody who never gets a prompt.
    if (now > since + 1.2) {
        since = now;
        if (++side < sides) StepBefore(ear);
    }
    Face(ear.position());
    auto prompt = ear.uiNode.As<UIInteractionNode>();
    if (!prompt) return false;
    // The first 0.3 seconds on a side pass without a press, so that he has settled there before
    // the key counts.
    if (prompt->isNear && now > since + 0.3 && IsTime("speak", 0.5f)) Tap("F");
    // It isn't enough that some tip shows: its text must be one of his own lines in the language
    // that is set.
    return prompt->failTips->sceneObject().activeInHierarchy() &&
           std::any_of(one.lines.begin(), one.lines.end(),
                       [&](auto& line) { return prompt->failTips->text == Language::GetContent(line); });
}

}  // namespace Autoplay
