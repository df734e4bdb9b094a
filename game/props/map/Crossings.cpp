#include "game/props/map/Crossings.h"

#include "engine/navigation/Navigation.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"
#include "game/player/scenes/StoryTimelines.h"
#include "game/player/scenes/TimelineCtrl.h"
#include "game/props/PropsBase.h"
#include "game/props/PropsCreator.h"

constexpr float reach = 3;  // signs hang over what one can't stand in

bool Crossings::IsOnFoot(const Vector3& from, const Vector3& to) {
    Vector3 place;
    NavPath way;
    return Navigation::FindNearest(to, reach, place) && Navigation::FindPath(from, place, way) &&
           way.status == PathStatus::Complete;
}

// Where the scene ends that this thing plays.
static std::optional<Vector3> FarSide(const PropsCreator& creator) {
    auto scenes = BattleController::GetCtrl<TimelineCtrl>();
    if (!scenes || !creator.props || !creator.props->canInteractive() || creator.props->lookPoints.empty())
        return {};
    for (auto& receiver : creator.eventRecivers)
        for (auto& answer : receiver.responseModels) {
            if (answer.responseID != RunLogicalName::TimeLine || answer.args.empty()) continue;
            auto scene = scenes->GetStoryTimeline(answer.args[0]).As<StoryTimeline>();
            if (scene && scene->endPoint) return scene->endPoint->position();
        }
    return {};
}

std::optional<Vector3> Crossings::Toward(const Vector3& goal) {
    Vector3 from = Player::player->transform().position(), place;
    if (IsOnFoot(from, goal)) return {};
    bool isGoalThere = Navigation::FindNearest(goal, reach, place);  // else it comes with the other side
    for (auto& creator : PropsCreator::editorList) {
        auto far = FarSide(*creator);
        if (!far || IsOnFoot(from, *far) || (isGoalThere && !IsOnFoot(*far, goal))) continue;
        if (IsOnFoot(from, creator->transform().position())) return creator->transform().position();
    }
    return {};
}
