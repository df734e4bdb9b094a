#include "game/props/map/Crossings.h"

#include "engine/navigation/Navigation.h"
#include "game/flow/BattleController.h"
#include "game/player/scenes/StoryTimelines.h"
#include "game/player/scenes/TimelineCtrl.h"
#include "game/props/PropsBase.h"
#include "game/props/PropsCreator.h"

constexpr float reach = 3;  // signs hang over what one can't stand in

std::optional<float> Crossings::Walk(const Vector3& from, const Vector3& to) {
    Vector3 start = from, end;
    NavPath way;
    Navigation::FindNearest(from, reach, start);
    if (!Navigation::FindNearest(to, reach, end) || !Navigation::FindPath(start, end, way) ||
        way.status != PathStatus::Complete)
        return {};
    float length = 0;
    for (size_t i = 1; i < way.corners.size(); i++)
        length += Vector3::Distance(way.corners[i - 1], way.corners[i]);
    return length;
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

std::optional<Vector3> Crossings::Toward(const Vector3& from, const Vector3& goal) {
    Vector3 place;
    if (Walk(from, goal)) return {};
    bool isGoalThere = Navigation::FindNearest(goal, reach, place);  // else it comes with the other side
    for (auto& creator : PropsCreator::editorList) {
        auto far = FarSide(*creator);
        if (!far || Walk(from, *far) || (isGoalThere && !Walk(*far, goal))) continue;
        if (Walk(from, creator->transform().position())) return creator->transform().position();
    }
    return {};
}
