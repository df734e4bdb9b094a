#pragma once

#include "framework/core/events/EventReceiver.h"
#include "framework/core/events/EventSender.h"
#include "game/flow/BattleTypes.h"

LAMPLIT_DEFINE_ENUM(PropEventType, Normal, LoadUnload)

// How level designers write the wires between objects: numbered events sent on a condition …
struct EventConditionEditor {
    LAMPLIT_DESCRIBE(EventConditionEditor, (), type, sendEventCondition, args)
    PropEventType type = PropEventType::Normal;
    SendEventCondition sendEventCondition = SendEventCondition::None;
    std::vector<std::string> args;
};
struct EventSenderArg {
    LAMPLIT_DESCRIBE(EventSenderArg, (), sendEventID, eventArgs)
    int sendEventID = 0;
    std::string eventArgs;
};
struct EventSenderEditor {
    LAMPLIT_DESCRIBE(EventSenderEditor, (), eventConditionEditor, sendEventID)
    EventConditionEditor eventConditionEditor;
    std::vector<EventSenderArg> sendEventID;
};

// … and what an object does when one arrives.
struct ReceiveLogical {
    LAMPLIT_DESCRIBE(ReceiveLogical, (), save, responseID, args)
    bool save = true;
    RunLogicalName responseID = RunLogicalName::None;
    std::vector<std::string> args;
};
struct EventReciverEditor {
    LAMPLIT_DESCRIBE(EventReciverEditor, (), type, eventID, count, responseModels)
    PropEventType type = PropEventType::Normal;
    int eventID = 0;
    int count = -1;  // always; otherwise it answers once more often than this
    std::vector<ReceiveLogical> responseModels;
};

class CommonTools {
public:
    static std::vector<EventSender> CreatSender(const std::vector<EventSenderEditor>& editors,
                                                Ref<IEventSender> sender);
    // They listen from now on, until each is disposed.
    static std::vector<Pin<EventReceiver>> CreatReceiver(const std::vector<EventReciverEditor>& editors,
                                                         Ref<IEventReceiver> receiver);

    static void TrySendEvent(std::vector<EventSender> senders,  // a copy: an answer may end the level
                             SendEventCondition condition, const std::vector<std::string>& args);
    // Whether a state that was told is the one that a sender waits for.
    static bool IsSameStation(const std::vector<std::string>& told, const std::vector<std::string>& wanted);

    // What any object can be told to do to the whole level: music, scenes, fog, texts. False for everything
    // else.
    static bool CommonLogical(const LevelAction& action);
};
