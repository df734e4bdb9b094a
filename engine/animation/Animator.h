#pragma once

#include <memory>

#include "engine/animation/AnimatorController.h"
#include "engine/object/SceneObject.h"

namespace Engine {

// Moves the things below its object as its controller says. Switched off it holds its pose and goes on from
// there; when its object comes to life again, it begins anew with the default states.
class Animator : public Component {
    LAMPLIT_OBJECT(Animator, (Component), controller, speed, unscaled, alwaysAnimate, head, SetTrigger,
                   ResetTrigger, SetBool, Play)

public:
    Animator();
    ~Animator() override;

    Pin<AnimatorController> controller;  // may be replaced at any time
    float speed = 1;                     // 0 holds the pose
    bool unscaled = false;               // goes on while the game stands
    bool alwaysAnimate = false;          // else only the states go on while nobody sees it
    Ref<Transform> head;                 // turned by LookAt

    // Not every controller knows every parameter: a missing one reads as 0, and writing it does nothing.
    bool HasParameter(const std::string& name) const;
    float GetFloat(const std::string& name) const;
    void SetFloat(const std::string& name, float value);
    bool GetBool(const std::string& name) const;
    void SetBool(const std::string& name, bool value);
    void SetTrigger(const std::string& name);  // stays set until a transition takes it
    void ResetTrigger(const std::string& name);

    int layerCount() const;
    int LayerIndex(const std::string& name) const;  // -1 when there is none
    float layerWeight(int layer) const;
    void layerWeight(int layer, float weight);

    // They count at once for what is asked below. False when there is no such state. Layer -1 is the first
    // that has it.
    bool Play(const std::string& state, int layer = -1, float normalizedTime = 0);
    // Lasts and begins at parts of the new state's length.
    bool CrossFade(const std::string& state, float duration, int layer = -1, float offset = 0);
    bool CrossFadeInSeconds(const std::string& state, float seconds, int layer = -1, float offsetSeconds = 0);

    bool HasState(const std::string& state, int layer = -1) const;
    AnimatorStateInfo currentState(int layer = 0) const;  // while it fades, the one that it leaves
    AnimatorStateInfo nextState(int layer = 0) const;     // while it fades, the one that it enters
    bool isInTransition(int layer = 0) const;
    const std::vector<AnimatorController::ClipInfo>& clips() const;

    // Makes the pose now, without any time passing.
    void Apply();
    // Turns the head to a point in the world in the next pose only: ask each frame.
    void LookAt(const Vector3& point, float weight = 1);

    static int Hash(const std::string& name);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Animation;
    friend class Director;
    struct Work;

    Work& Ready() const;
    int FindState(const std::string& state, int& layer) const;
    void Step(float seconds, float unscaledSeconds);
    void Pose();
    void Tell();
    // A part of a timeline, over the controller's own pose of the next step.
    void Show(const Pin<AnimationClip>& clip, float time, float weight);

    std::unique_ptr<Work> work;
};

}  // namespace Engine
