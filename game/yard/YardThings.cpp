/*
 * The yard's small things: what can be used, heard and read there, and the panel that controls it.
 * They run side by side and meet in a few shared places: the visitor from YardWalker, the one
 * language kept by YardText, and the pause in TimeHelper. Several add a reading to State when they
 * start, holding a Ref to themselves because the reading may be asked for after they are gone.
 * AddYardClasses makes them known by class.
 */
#include "game/yard/YardThings.h"

#include "engine/asset/Assets.h"
#include "engine/asset/Template.h"
#include "engine/loop/State.h"
#include "engine/math/Random.h"
#include "engine/math/Scalar.h"
#include "engine/object/World.h"
#include "engine/physics/Physics.h"
#include "engine/render/Lamp.h"
#include "engine/time/Time.h"
#include "engine/time/Tween.h"
#include "engine/ui/Canvas.h"
#include "framework/core/TimeHelper.h"
#include "game/yard/Wisp.h"
#include "game/yard/YardTravel.h"
#include "game/yard/YardWalker.h"

namespace Yard {

using Module::TimeHelper;

void YardDoor::OnStart() {
    clock = New<Module::Clock>(latch);
    // The door has to work while the game is paused or slowed, which is also why its turn is
    // unscaled.
    clock->ignorePause = clock->ignoreTimescale = true;
    clock->onComplete.Add({this, &YardDoor::Swing});
    State::Add("door", [self = Ref<YardDoor>(this)] { return Json(self && self->open ? "open" : "closed"); });
}

void YardDoor::OnDestroyed() {
    if (clock) clock->Stop();
}

// Starts the clock for the latch; the door itself turns in Swing, when the clock completes.
void YardDoor::Toggle() {
    clock->Restart();
}

void YardDoor::Swing() {
    // Changes before the turn begins, so State reports the new position while the door is still
    // moving.
    open = !open;
    // Ends a turn still under way, which would otherwise pull the door the other way. The Id set
    // below is what this finds.
    Tweens::Kill(*this);
    Tweens::RotateLocal(transform(), Quaternion::Euler(0, open ? angle : 0, 0), seconds)
        .SetEase(Ease::InOutCubic)
        .Unscaled()
        .Id(*this)
        .With(*this);
    if (auto source = sceneObject().GetComponent<AudioSource>()) source->Play();
}

void YardPuppet::OnStart() {
    agent = sceneObject().GetComponent<NavAgent>();
    animator = sceneObject().GetComponent<Animator>();
    State::Add("puppet", [self = Ref<YardPuppet>(this)] {
        if (!self || !self->agent) return Json();
        Vector3 at = self->transform().position();
        return Json{{"does", self->agent->isStopped   ? "looks"
                             : self->agent->hasPath() ? "walks"
                                                      : "waits"},
                    {"x", at.x},
                    {"z", at.z}};
    });
}

void YardPuppet::OnFrame() {
    auto visitor = YardWalker::visitor();
    // An empty round has to stop here, since the index below is taken modulo its size.
    if (!agent || !animator || round.empty()) return;
    bool near =
        visitor && Vector3::Distance(visitor->transform().position(), transform().position()) < shyness;
    agent->isStopped = near;
    if (near) animator->LookAt(visitor->transform().position() + Vector3{0, 1.5f, 0});
    // A path just asked for may not be there yet. Without the check for pending, the frames in
    // between would each move on to another point.
    if (!agent->hasPath() && !agent->pathPending()) {
        agent->SetDestination(round[next]);
        // After the last point comes the first again: 0, 1, 2, 0 for three points.
        next = (next + 1) % round.size();
    }
    Vector3 way = agent->velocity();
    // While the visitor is near, the puppet turns to them and not along its way. Height is dropped
    // next, so that it stays upright.
    if (near) way = visitor->transform().position() - transform().position();
    way.y = 0;
    // Too short a way gives no direction to turn to. At 200 degrees a second, a half turn takes
    // 0.9 seconds.
    if (way.SquaredLength() > 0.01f)
        transform().rotation(Quaternion::RotateTowards(transform().rotation(), Quaternion::LookRotation(way),
                                                       200 * Time::deltaTime()));
    // The limit is on the squared speed, so walking shows above 0.1 units a second.
    animator->SetBool("Walk", agent->velocity().SquaredLength() > 0.01f);
}

void YardSound::OnFrame() {
    auto visitor = YardWalker::visitor();
    auto source = sceneObject().GetComponent<AudioSource>();
    if (!visitor || !source) return;
    // Listens from 1.5 above the visitor's feet and casts a ray towards the sound. It ends 0.8
    // short, so a source 2 away is checked over 1.2, and a closer one than 0.8 over nothing. A hit
    // on the visitor's own body does not muffle.
    Vector3 ear = visitor->transform().position() + Vector3{0, 1.5f, 0}, way = transform().position() - ear;
    RaycastHit hit;
    // The brazier's own bowl does not count.
    bool behind = Physics::Raycast({ear, way.Normalized()}, std::max(0.0f, way.Length() - 0.8f), hit,
                                   Physics::everything, Triggers::Pass) &&
                  hit.collider->sceneObject().GetComponentInParent<YardWalker>() == nullptr;
    // Closes a share of the gap that depends on the time passed, so the change sounds alike at any
    // frame rate: about 45% after 0.1 seconds and 95% after half a second. Unscaled time keeps it
    // going when the game is slowed.
    source->lowPassCutoff =
        Lerp(source->lowPassCutoff, behind ? 700.0f : 22000.0f, 1 - std::exp(-6 * Time::unscaledDeltaTime()));
}

void YardJars::Drop() {
    auto made = Assets::Get<Template>(jar);
    if (!made) return;
    auto& object = made->Instantiate(&sceneObject());
    // A random place and tilt keep the jars from landing exactly on top of each other.
    object.transform().localPosition({Random::Range(-0.5f, 0.5f), 0, Random::Range(-0.5f, 0.5f)});
    object.transform().localEulerAngles({Random::Range(-40.0f, 40.0f), Random::Range(0.0f, 360.0f), 0});
    object.AddComponent<RigidBody>().mass = 6;
    if (auto source = sceneObject().GetComponent<AudioSource>()) source->Play();
}

// Kept in a function, so that all texts share one language, which also outlasts any of them.
std::string& YardText::language() {
    static std::string now = "Chinese";
    return now;
}

void YardText::OnEnabled() {
    // Anything other than English shows the Chinese text.
    if (auto text = sceneObject().GetComponent<Text>())
        text->text = language() == "English" ? english : chinese;
}

void YardText::Speak(const std::string& wanted) {
    language() = wanted;
    // A new language enables nothing by itself, so OnEnabled is called by hand on the texts of
    // every scene in World. Texts enabled later read the language on their own.
    for (auto& scene : World::scenes())
        for (auto& root : scene->roots())
            for (auto& text : root->GetComponentsInChildren<YardText>()) text->OnEnabled();
}

void YardPanel::OnStart() {
    State::Add("language", [] { return Json(YardText::language()); });
    if (slider)
        slider->changed.Add([flame = flame.As<Lamp>()](float value) {
            // The lamp may be gone while the slider remains.
            if (flame) flame->intensity = value;
        });
    if (english)
        english->changed.Add([](bool on) {
            // Any text will do, since Speak reaches the others from there. If there is none, the
            // language stays as it is.
            if (auto any = World::FindComponent<YardText>()) any->Speak(on ? "English" : "Chinese");
        });
    // The language outlasts the panel, so a new panel's switch has to be brought in line with it.
    if (english) english->isOn(YardText::language() == "English");
    State::Add("paused", [] { return Json(TimeHelper::isPause()); });
    State::Add("story", [self = Ref<YardPanel>(this)] {
        return Json(self && self->director && self->director->isPlaying() ? "plays" : "rests");
    });
}

void YardPanel::Pause() {
    // The state is asked for again below, so the two buttons show what TimeHelper says after the
    // switch.
    TimeHelper::isPause() ? TimeHelper::Continue() : TimeHelper::Pause();
    if (pause) pause->SetActive(!TimeHelper::isPause());
    if (goOn) goOn->SetActive(TimeHelper::isPause());
}

void YardPanel::Travel() {
    if (auto travel = World::FindComponent<YardTravel>()) travel->Depart();
}

void YardPanel::Story() {
    // A press while the story plays must not start it over.
    if (!director || director->isPlaying()) return;
    director->Play();
}

void YardPanel::StoryBegins() {
    // Fades the panel out over 0.4 seconds for the story, and StoryEnds brings it back the same
    // way.
    if (auto group = sceneObject().GetComponent<CanvasGroup>()) group->FadeTo(0, 0.4f);
}

void YardPanel::StoryEnds() {
    if (auto group = sceneObject().GetComponent<CanvasGroup>()) group->FadeTo(1, 0.4f);
}

void AddYardClasses() {
    Classes::Add<YardWalker, YardDoor, YardPuppet, YardSound, YardJars, YardText, YardPanel, Wisp,
                 WispLamp>();
}

}  // namespace Yard
