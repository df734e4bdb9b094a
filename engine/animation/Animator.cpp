/*
 * Runs a controller on an object: Step moves the states on, Pose mixes layers, timeline clips and
 * the look into the object's pose, and Tell later hands out what the layers noted on the way.
 * Access to the running state goes through Ready, which rebuilds it when the controller has been
 * replaced; only LookAt skips it. Show and LookAt leave requests that count until the end of the
 * next Step. Tell must come after the poses, because the listeners it calls may change or destroy
 * the animator.
 */
#include "engine/animation/Animator.h"

#include <cmath>

#include "engine/animation/Animation.h"
#include "engine/animation/AnimatorLayer.h"
#include "engine/animation/Puppet.h"
#include "engine/math/Scalar.h"
#include "engine/object/Fields.h"

namespace Engine {

// The controller at work on this animator's object.
struct Animator::Work {
    struct Guest {
        Pin<AnimationClip> clip;
        Puppet::Strings strings;
        float time = 0, weight = 0;  // none: not shown now
    };

    Pin<AnimatorController> controller;
    std::vector<float> parameters;
    std::vector<AnimatorLayer> layers;
    // Layers write to notices, while Tell goes through telling, so a listener that starts a state
    // doesn't change the list being read.
    std::vector<AnimatorLayer::Notice> notices, telling;
    Puppet puppet;
    std::vector<Guest> guests;  // clips of timelines
    bool hasGuests = false;
    Vector3 lookAt;
    float lookWeight = 0;
};

bool AnimatorStateInfo::IsName(const std::string& name) const {
    return nameHash == Animator::Hash(name);
}
bool AnimatorStateInfo::IsTag(const std::string& tag) const {
    return tagHash == Animator::Hash(tag);
}

int Animator::Hash(const std::string& name) {
    unsigned hash = 2166136261u;  // FNV-1a
    // Each char is taken as unsigned, so that letters beyond ASCII hash alike whether or not the
    // platform's char has a sign. Unsigned arithmetic wraps round on overflow; the result may be
    // negative as an int.
    for (char c : name) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619u;
    return int(hash);
}

Animator::Animator() : work(std::make_unique<Work>()) {}
Animator::~Animator() = default;

// Compares the controller that the work was made for with the one set now, and rebuilds layers and
// parameters if they differ. It is const because the getters need it too. References into the
// layers or parameters don't survive a change of controller. Guests stay, as they don't come from
// it.
Animator::Work& Animator::Ready() const {
    Work& now = *work;
    if (now.controller == controller) return now;
    now.layers.clear();
    now.notices.clear();
    now.parameters.clear();
    now.controller = controller;
    if (!controller) return now;
    // The values must be there before the layers, whose Restart reads them. They keep the
    // controller's order, so an index from FindParameter fits both lists.
    for (auto& parameter : controller->parameters) now.parameters.push_back(parameter.value);
    for (size_t i = 0; i < controller->layers.size(); i++) {
        now.layers.emplace_back(int(i), controller->layers[i], sceneObject(), now.puppet);
        now.layers.back().Restart(now.parameters, now.notices);
    }
    return now;
}

bool Animator::HasParameter(const std::string& name) const {
    return controller && controller->FindParameter(name) >= 0;
}

float Animator::GetFloat(const std::string& name) const {
    int found = controller ? controller->FindParameter(name) : -1;
    // The index belongs to the controller set now, so the value has to be read through Ready,
    // which brings the list in line with it first.
    return found < 0 ? 0 : Ready().parameters[size_t(found)];
}

void Animator::SetFloat(const std::string& name, float value) {
    int found = controller ? controller->FindParameter(name) : -1;
    if (found >= 0) Ready().parameters[size_t(found)] = value;
}

bool Animator::GetBool(const std::string& name) const {
    // Parameters of each kind are kept as floats; true and a set trigger are 1, false and a reset
    // one 0.
    return GetFloat(name) > 0.5f;
}
void Animator::SetBool(const std::string& name, bool value) {
    SetFloat(name, value);
}
void Animator::SetTrigger(const std::string& name) {
    SetFloat(name, 1);
}
void Animator::ResetTrigger(const std::string& name) {
    SetFloat(name, 0);
}

int Animator::layerCount() const {
    return int(Ready().layers.size());
}

int Animator::LayerIndex(const std::string& name) const {
    auto& layers = Ready().layers;
    for (size_t i = 0; i < layers.size(); i++)
        if (layers[i].authored.name == name) return int(i);
    return -1;
}

float Animator::layerWeight(int layer) const {
    return layer >= 0 && layer < layerCount() ? Ready().layers[size_t(layer)].weight : 0;
}

void Animator::layerWeight(int layer, float weight) {
    if (layer >= 0 && layer < layerCount()) Ready().layers[size_t(layer)].weight = Clamp01(weight);
}

// On success layer is changed to the one where the state was found; otherwise it stays. With three
// layers, -1 tries 0, 1 and 2, layer 1 tries just itself, and layer 7 finds nothing.
int Animator::FindState(const std::string& state, int& layer) const {
    auto& layers = Ready().layers;
    int hash = Hash(state), last = layer < 0 ? int(layers.size()) - 1 : layer;
    for (int i = std::max(layer, 0); i <= last && i < int(layers.size()); i++)
        if (int found = layers[size_t(i)].Find(hash); found >= 0) return layer = i, found;
    return -1;
}

bool Animator::HasState(const std::string& state, int layer) const {
    return FindState(state, layer) >= 0;
}

bool Animator::Play(const std::string& state, int layer, float normalizedTime) {
    int found = FindState(state, layer);
    if (found < 0) return false;
    Work& now = Ready();
    // Entered with a fade of 0 seconds. FindState has already turned layer -1 into a real index,
    // so it can be used here.
    now.layers[size_t(layer)].Enter(found, 0, normalizedTime, now.parameters, now.notices);
    return true;
}

bool Animator::CrossFade(const std::string& state, float duration, int layer, float offset) {
    int found = FindState(state, layer);
    if (found < 0) return false;
    Work& now = Ready();
    AnimatorLayer& one = now.layers[size_t(layer)];
    // Enter wants seconds: a duration of 0.25 into a state 2 seconds long fades for 0.5 seconds.
    one.Enter(found, duration * one.Length(found, now.parameters), offset, now.parameters, now.notices);
    return true;
}

bool Animator::CrossFadeInSeconds(const std::string& state, float seconds, int layer, float offsetSeconds) {
    int found = FindState(state, layer);
    if (found < 0) return false;
    Work& now = Ready();
    AnimatorLayer& one = now.layers[size_t(layer)];
    float length = one.Length(found, now.parameters);
    // Here the offset is what needs turning, from seconds into a part of the length: 0.5 seconds
    // of 2 give 0.25. A state without length begins at 0, which avoids dividing by it.
    one.Enter(found, seconds, length > 0 ? offsetSeconds / length : 0, now.parameters, now.notices);
    return true;
}

AnimatorStateInfo Animator::currentState(int layer) const {
    Work& now = Ready();
    return layer >= 0 && layer < int(now.layers.size()) ? now.layers[size_t(layer)].current(now.parameters)
                                                        : AnimatorStateInfo{};
}

AnimatorStateInfo Animator::nextState(int layer) const {
    Work& now = Ready();
    return layer >= 0 && layer < int(now.layers.size()) ? now.layers[size_t(layer)].next(now.parameters)
                                                        : AnimatorStateInfo{};
}

bool Animator::isInTransition(int layer) const {
    Work& now = Ready();
    return layer >= 0 && layer < int(now.layers.size()) && now.layers[size_t(layer)].fading();
}

const std::vector<AnimatorController::ClipInfo>& Animator::clips() const {
    // Static, as a reference to it is given out and must outlive the call.
    static const std::vector<AnimatorController::ClipInfo> none;
    return controller ? controller->clips : none;
}

void Animator::LookAt(const Vector3& point, float weight) {
    work->lookAt = point;
    work->lookWeight = Clamp01(weight);
}

void Animator::Show(const Pin<AnimationClip>& clip, float time, float weight) {
    // A disabled animator is not in the roster, so no Step would use the request or clear it.
    if (!isActiveAndEnabled()) return;
    Work& now = Ready();
    // Uses an earlier binding of the same clip again if it is free. A clip shown twice in one
    // frame gets two guests, as the first already has its weight.
    auto guest = std::find_if(now.guests.begin(), now.guests.end(),
                              [&](auto& one) { return one.clip == clip && one.weight <= 0; });
    if (guest == now.guests.end()) {
        now.guests.push_back({clip, now.puppet.Bind(sceneObject(), *clip), 0, 0});
        // Adding may have moved the list, so the place is taken anew.
        guest = now.guests.end() - 1;
    }
    guest->time = time;
    guest->weight = weight;
    now.hasGuests = true;
}

void Animator::Step(float seconds, float unscaledSeconds) {
    Work& now = Ready();
    seconds = (unscaled ? unscaledSeconds : seconds) * speed;
    // When no time passes the states stand, but the pose is still made below. Only a controller
    // brings layers, so it is set whenever the loop runs.
    if (seconds != 0)
        for (auto& layer : now.layers) layer.Step(seconds, now.parameters, *controller, now.notices);
    if (alwaysAnimate || !Animation::isSeen || Animation::isSeen(sceneObject())) Pose();
    // Cleared even if the pose was skipped, so that old requests don't turn up when the object is
    // seen again.
    for (auto& guest : now.guests) guest.weight = 0;
    now.hasGuests = false;
    now.lookWeight = 0;
}

void Animator::Pose() {
    Work& now = Ready();
    if (now.layers.empty() && !now.hasGuests && now.lookWeight <= 0) return;  // the last pose stays
    now.puppet.Begin();
    for (auto& layer : now.layers) layer.Show(now.puppet, now.parameters);
    // Guests are gathered by their own weights and then merged as a whole over what the layers
    // have made.
    if (now.hasGuests) {
        for (auto& guest : now.guests)
            if (guest.weight > 0) now.puppet.Add(*guest.clip, guest.strings, guest.time, guest.weight);
        now.puppet.Merge(1);
    }
    now.puppet.Write(!now.layers.empty());
    // After Write, which would otherwise put the head back to where the clips have it.
    if (now.lookWeight > 0 && head) now.puppet.Look(*head, now.lookAt, now.lookWeight);
}

// Leaves shown clips and the look in place, since clearing them is up to Step.
void Animator::Apply() {
    Pose();
}

void Animator::Tell() {
    Work& now = Ready();
    if (now.notices.empty()) return;
    std::swap(now.notices, now.telling);  // what a listener starts is told in the next frame
    // Notices hold indices into this controller's layers, states and events; they mean nothing
    // once another one is set, so the loop compares before each.
    Pin<AnimatorController> told = controller;
    for (auto& notice : now.telling) {
        // The one before may have taken it all away.
        if (IsDestroyed() || !isActiveAndEnabled() || controller != told) break;
        AnimatorLayer& layer = now.layers[size_t(notice.layer)];
        if (notice.kind != AnimatorLayer::Notice::Kind::Event) {
            bool enter = notice.kind == AnimatorLayer::Notice::Kind::Enter;
            // A copy, as one of them may replace the controller, and them with it.
            for (auto& behaviour : std::vector(layer.behaviours[size_t(notice.state)])) {
                Guarded(behaviour->ClassName(), [&] {
                    if (enter)
                        behaviour->OnStateEnter(*this, notice.info, notice.layer);
                    else
                        behaviour->OnStateExit(*this, notice.info, notice.layer);
                });
            }
            continue;
        }
        auto& events = notice.clip->events;
        auto& event = events[size_t(notice.event)];
        auto& state = layer.authored.states[size_t(notice.state)];
        // Events are sorted by time, so this finds the earliest of a close group, at the latest
        // the event itself. With events at 0.3, 0.305 and 0.5, the second is told as index 0 and
        // the third as 2.
        auto first = std::find_if(events.begin(), events.end(),
                                  [&](auto& one) { return event.time - one.time <= 0.01f; });
        // A copy, since the event data is added at its end and the clip's own arguments must stay
        // as they are for the next time.
        Json arguments = event.arguments;
        arguments.push_back(
            WriteValue(AnimationEvent{state.blendX < 0 ? state.name : notice.clip->name, event.time,
                                      int(first - events.begin()), notice.weight}));
        sceneObject().SendMessage(event.operation, arguments);
    }
    // After a break this also drops the notices not told yet.
    now.telling.clear();
}

void Animator::OnEnabled() {
    Animation::animators.Enter(*this);
}

void Animator::OnDisabled() {
    Animation::animators.Leave(*this);
    if (sceneObject().activeInHierarchy()) return;  // only switched off: it goes on from here
    Work& now = Ready();
    // The object itself went inactive, so the controller starts anew. Old notices go first, so
    // that just those of Restart can remain; triggers are reset before the layers read them, while
    // other parameters keep their values.
    now.notices.clear();
    if (!controller) return;
    for (size_t i = 0; i < now.parameters.size(); i++)
        if (controller->parameters[i].kind == AnimatorController::Parameter::Kind::Trigger)
            now.parameters[i] = 0;
    for (auto& layer : now.layers) layer.Restart(now.parameters, now.notices);
}

}  // namespace Engine
