#include "game/flow/LevelEvents.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/GameScene.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/kit/AudioManager.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/flow/SceneCtrl.h"

std::vector<EventSender> CommonTools::CreatSender(const std::vector<EventSenderEditor>& editors,
                                                  Ref<IEventSender> sender) {
    std::vector<EventSender> senders;
    for (auto& editor : editors) {
        auto& made = senders.emplace_back();
        made.predicate = editor.eventConditionEditor.sendEventCondition;
        made.predicateArgs = editor.eventConditionEditor.args;
        for (auto& event : editor.sendEventID) made.eventKey.push_back({event.sendEventID, event.eventArgs});
        made.InitSender(sender);
    }
    return senders;
}

void CommonTools::TrySendEvent(std::vector<EventSender> senders, SendEventCondition condition,
                               const std::vector<std::string>& args) {
    for (auto& sender : senders)
        if (sender.predicate == condition) sender.TrySendEvent(args);
}

bool CommonTools::IsSameStation(const std::vector<std::string>& told,
                                const std::vector<std::string>& wanted) {
    return std::equal(told.begin(), told.end(), wanted.begin(), wanted.end(), EqualIgnoringCase);
}

std::vector<Pin<EventReceiver>> CommonTools::CreatReceiver(const std::vector<EventReciverEditor>& editors,
                                                           Ref<IEventReceiver> receiver) {
    std::vector<Pin<EventReceiver>> receivers;
    for (auto& editor : editors) {
        auto made = New<EventReceiver>();
        made->eventKey = editor.eventID;
        made->receiveCount = editor.count;
        for (auto& response : editor.responseModels)
            made->logical.push_back({response.save, response.responseID, response.args});
        made->InitReceiver(receiver);
        receivers.push_back(made);
    }
    return receivers;
}

static bool ChangeScenes(const std::vector<std::string>& args) {
    auto scenes = BattleController::GetCtrl<SceneCtrl>();
    if (args.empty()) return false;
    if (scenes) scenes->ChangeScene(args);
    return true;
}

static bool SwitchFog(const std::vector<std::string>& args) {
    if (args.empty()) return false;
    if (auto scenes = BattleController::GetCtrl<SceneCtrl>())
        scenes->SwitchFog(BattleController::currNode(), ExtendUtil::ToInt(args[0]),
                          args.size() > 1 ? ExtendUtil::ToFloat(args[1]) : 2);
    return true;
}

bool CommonTools::CommonLogical(const LevelAction& action) {
    auto& args = action.args;
    bool one = args.size() == 1;
    switch (action.logical) {
        case RunLogicalName::Bgm:
            if (args.empty() || args[0].empty()) return false;
            AudioManager::PlayMusic(args[0]);
            return true;
        case RunLogicalName::StopMusic:
            AudioManager::StopMusic();
            return true;
        case RunLogicalName::LoadScene:
        case RunLogicalName::UnloadScene:
            return ChangeScenes(args);
        case RunLogicalName::SwitchSkyBox:
            if (auto scenes = BattleController::GetCtrl<SceneCtrl>())
                scenes->SwitchSkyBox(args.empty() ? "" : args[0]);
            return true;
        case RunLogicalName::TimeLine:
            if (one) AboveFlow::playStory(args.at(0));
            return one;
        case RunLogicalName::flyFont:
            if (one) EventCenter::Dispatch(Events::piao, args.at(0));
            return one;
        case RunLogicalName::flyFont1:
            if (one) EventCenter::Dispatch(Events::piao1, args.at(0), std::string());
            return one;
        case RunLogicalName::TeachEvent:
            if (one) EventCenter::Dispatch(Events::TeachEvent, args.at(0));
            return one;
        case RunLogicalName::SwitchFog:
            return SwitchFog(args);
        case RunLogicalName::SetActiveScene:
            if (!args.empty()) GameScene::SetActiveScene(args[0]);
            return !args.empty();
        case RunLogicalName::RefreshLightProbe:
            return true;  // light is always that of the scenes as they stand
        default:
            return false;
    }
}
