#pragma once

#include <vector>

#include "engine/object/Describe.h"
#include "framework/core/events/EventTools.h"
#include "framework/core/values/Flags.h"

namespace Module {

// What a level object can be told to do. Each object gives the names it knows their meaning.
LAMPLIT_DEFINE_ENUM(RunLogicalName, None, Reset, Show, Hide, UnActive, Destroy, ForceDestroy, On, Off, Lock,
                    RemoveLock, RotateMatch, RemoveUnActive, ForceLock, RemoveForceLock, Flash, HoldGun,
                    PlayerAudio, SwitchBt, StopAttack, Dead, MonsterDrop, UI, Bgm, StopMusic, LoadScene,
                    UnloadScene, SwitchSkyBox, TimeLine, flyFont, flyFont1, UnlockWithDifficult, TeachEvent,
                    SwitchFog, NetCheck, Active, SetActiveScene, RefreshLightProbe)

enum class RunLogicalFlag { None = 0, WithPerformance = 1, Save = 2 };
LAMPLIT_FLAGS(RunLogicalFlag)

struct EventReceiverArgs {
    LAMPLIT_DESCRIBE(EventReceiverArgs, (), save, logical, args)
    bool save = false;
    RunLogicalName logical = RunLogicalName::None;
    std::vector<std::string> args;
};

// What a level object is told to do.
struct LevelAction {
    RunLogicalName logical = RunLogicalName::None;
    std::vector<std::string> args{};
    Ref<IEventCallback> sender{};  // absent: nobody
    RunLogicalFlag flag{};         // shown with movement and sound; kept, so that it is brought back by it
    std::string senderArg{};       // what came with the event
};

class IEventReceiver;

// One wire to a level object: this event, these actions. It listens from InitReceiver to Dispose.
class EventReceiver : public Object {
public:
    int eventKey = 0;
    int receiveCount = -1;  // -1: always; otherwise it answers once more often than this
    std::vector<EventReceiverArgs> logical;
    int currReceiveCount = 0;
    Ref<IEventReceiver> receiver;

    void InitReceiver(Ref<IEventReceiver> eventReceiver);
    void ResetValue();
    void Dispose();
    void OnGetEvent(const std::string& eventArgs, const Ref<IEventCallback>& sender);
};

class IEventReceiver : public IEventCallback {
public:
    virtual int key() const = 0;
    virtual const std::vector<Pin<EventReceiver>>& receiver() const = 0;
    virtual void RunLogical(const LevelAction& action) = 0;
};

}  // namespace Module
