#pragma once

#include "game/flow/BattleSystem.h"
#include "game/props/finds/DropBag.h"

// Keeps what lies about and should still be there when the level is continued.
class DropCtrl : public BattleSystem {
    LAMPLIT_OBJECT(DropCtrl, (BattleSystem))

public:
    static constexpr const char* saveKey = "DropData";
    std::vector<Ref<DropBag>> drops;  // in the order in which they fell

    void Expect(const Ref<Drop>& drop, const Vector3& place);  // who has it still falls, or its bag is made
    void Forget(const Drop& drop);
    void Lay(DropBag& bag);

    void OnRestart(EnterNodeType enterType) override;
    void OnStartFight(NodeBase& node) override;
    void Save() override;

private:
    std::vector<std::pair<Ref<Drop>, Vector3>> coming;
    bool isBack = false;  // the level goes on from its save
};
