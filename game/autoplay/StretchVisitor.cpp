#include "game/autoplay/StretchVisitor.h"

#include <cstdio>

#include "game/flow/BattleController.h"
#include "game/flow/SceneCtrl.h"
#include "game/player/Player.h"

namespace Autoplay {

ScriptedPlayer::Step StretchVisitor::Play() {
    Step visits = Begin([this] {
        for (auto& monster : IMonsterCtrl::Living()) monster->sceneObject().SetActive(false);
        auto node = BattleController::currNode();
        auto scenes = BattleController::GetCtrl<SceneCtrl>();
        bool isChanging = std::exchange(stretch, node) != node || (scenes && scenes->isLoad);
        if (isChanging) return begins = now + 1, false;
        if (now < begins) return false;
        if (std::exchange(begins, 0) > 0) leaves = false, Arrive();
        if (!leaves && !Visit()) return false;
        bool isLast = std::none_of(node->nextNode.begin(), node->nextNode.end(),
                                   [](auto& next) { return bool(next.template As<TaskNode>()); });
        if (!isLast && !std::exchange(leaves, true)) BattleController::SkipCurrNode();
        if (!isLast) return false;
        for (auto& fault : faults) std::printf("%s\n", fault.c_str());
        if (!faults.empty()) throw std::runtime_error(std::to_string(faults.size()) + " faults");
        return isOver = true;
    });
    return [this, visits] {
        if (!visits()) return false;
        if (!isOver) throw std::runtime_error("the level ended before all was seen");
        return true;
    };
}

void StretchVisitor::Stand(const Vector3& ground, const Vector3& way) const {
    auto& spot = SceneObject::Create("Spot");
    spot.transform().position(ground + Vector3{0, 0.05f, 0});
    spot.transform().rotation(Quaternion::LookRotation(way));
    Player::player->Place(spot.transform());
    World::DestroyNow(spot);
}

}  // namespace Autoplay
