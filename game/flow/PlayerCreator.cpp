#include "game/flow/PlayerCreator.h"

#include "game/flow/AboveFlow.h"

void PlayerCreator::OnCreated() {
    _sender = CommonTools::CreatSender(eventSender, this);
    _receiver = CommonTools::CreatReceiver(eventRecivers, this);
}

void PlayerCreator::OnDestroyed() {
    for (auto& receiver : _receiver) receiver->Dispose();
}

void PlayerCreator::TrySendEvent(SendEventCondition predicate, const std::vector<std::string>& args) {
    CommonTools::TrySendEvent(_sender, predicate, args);
}

bool PlayerCreator::TryPredicate(SendEventCondition predicate, const std::vector<std::string>& sendArg,
                                 const std::vector<std::string>& predicateArgs) {
    switch (predicate) {
        case SendEventCondition::AddStation:
        case SendEventCondition::RemoveStation:
            return CommonTools::IsSameStation(sendArg, predicateArgs);
        case SendEventCondition::Dead:
        case SendEventCondition::PlayerBorn:
        case SendEventCondition::StartFight:
            return true;
        default:
            return false;
    }
}

void PlayerCreator::RunLogical(const LevelAction& action) {
    if (!CommonTools::CommonLogical(action)) AboveFlow::runPlayerLogical(action);
}
