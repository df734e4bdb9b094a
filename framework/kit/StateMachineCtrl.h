#pragma once

#include "engine/animation/AnimatorController.h"
#include "engine/time/Tween.h"
#include "framework/kit/AgentObject.h"

namespace Module {

class StateMachineCtrl;

// A part of an animator that runs by itself once it was set going. It begins with its first state, and is
// over when that one is left.
class StateCell : public Object {
public:
    StateCell(int layer, std::string firstStateName);

    const int layer;
    const std::string firstStateName;
    const int shortName;  // the hash of that state
    Ref<StateMachineCtrl> ctrl;

    std::string name() const { return ClassName(); }
    Animator& animator() const;
    virtual std::string ToString() const { return name(); }
    virtual void Play() = 0;               // sets the animator going
    virtual void Stop(bool complete) = 0;  // it is over
};

// One playing of a cell.
class StateMachinePlay : public Object {
public:
    StateMachinePlay(Pin<StateCell> cell, Ref<IStateMechineObject> owner);

    const Pin<StateCell> cell;
    const Ref<IStateMechineObject> owner;
    Event<> onStart;                            // the animator has entered the first state
    Event<bool> onEnd;                          // true: it ran to its end
    Event<const AnimationEvent&, int> onEvent;  // of the first state's clip

    bool isPlaying() const { return playing; }
    float playTime() const { return time; }

    void Play();
    void StartPlay(const AnimatorStateInfo& info);
    void EndPlay(bool complete);
    void OnUpdate();
    bool IsSame(const Animator& animator, int shotNameHash) const;
    bool IsSame(const Animator& animator, int shotNameHash, int layerIndex) const;
    std::string ToString() const { return cell->ToString(); }

private:
    void OnEvent(const AnimationEvent& event, int index);

    const Pin<AnimatorController> controller;  // that the animator had
    bool playing = false;
    float time = 0;
};

// Plays cells and follows the animator through them.
class StateMachineCtrl : public AgentCtrl<IStateMechineObject> {
public:
    StateMachineCtrl(Ref<IStateMechineObject> owner, std::vector<Pin<StateCell>> cells = {});
    void AddCell(std::vector<Pin<StateCell>> cells);

    Pin<StateMachinePlay> Play(const std::string& name);  // of the cell's class
    template <class T>
    Pin<StateMachinePlay> Play() {
        for (auto& cell : _cells)
            if (typeid(*cell) == typeid(T)) return Play(cell);
        return Play(Pin<StateCell>());
    }
    void EndPlay(const Pin<StateMachinePlay>& play, bool complete);
    void BeforeChangeContrller();  // ends every play

    // By StationMachineCallback, and by whoever switches the animator off.
    void OnStateEnter(const AnimatorStateInfo& stateInfo, int layerIndex);
    void OnStateExit(const AnimatorStateInfo& stateInfo, int layerIndex);
    void OnAnimatorDisable(int shortNameHash);

    Ref<Tween> SetFloat(const std::string& name, float target, float time);  // in real time
    Animator& animator() const { return owner->animator(); }
    const std::vector<Pin<StateCell>>& cells() const { return _cells; }
    const std::vector<Pin<StateMachinePlay>>& currPlay() const { return plays; }

    bool isPause() const override { return false; }
    bool OnUpdate() override;
    void Pause() override {}
    void Continue() override {}

private:
    Pin<StateMachinePlay> Play(const Pin<StateCell>& cell);
    template <class... Where>
    Pin<StateMachinePlay> Find(Where... where) const;

    std::vector<Pin<StateCell>> _cells;
    std::vector<Pin<StateMachinePlay>> plays;
};

// On the states of an animator's controller that its StateMachineCtrl wants to hear of.
class StationMachineCallback : public StateBehaviour {
    LAMPLIT_OBJECT(StationMachineCallback, ())

public:
    Ref<StateMachineCtrl> ctrl;
    AnimatorStateInfo lastEntered;

    void OnStateEnter(Animator& animator, const AnimatorStateInfo& state, int layer) override;
    void OnStateExit(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};

}  // namespace Module
