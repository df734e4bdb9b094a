#include "game/screens/battle/StrikeSigns.h"

#include "engine/math/Scalar.h"
#include "framework/core/TimeHelper.h"
#include "game/flow/BattleController.h"
#include "game/monsters/AttackMonster.h"
#include "game/monsters/MonsterCtrl.h"
#include "game/player/Player.h"

static bool StrikesUnseen(const Ref<Monster>& monster) {
    auto fighter = monster.As<AttackMonster>();
    auto strike = fighter ? fighter->activeSkill<IMonsterActiveSkill>() : nullptr;
    return strike && strike->drawsBack() && !fighter->isBeforeHisEyes();
}

void StrikeSigns::OnFrame() {
    constexpr float fadeTime = 0.15f;
    auto ctrl = BattleController::GetCtrl<MonsterCtrl>();
    auto& player = Player::player;
    bool left = false, right = false;
    if (ctrl && player && player->IsAlive() && !player->inTimeline)
        for (auto& creator : ctrl->exitMonster)
            if (creator && StrikesUnseen(creator->monster)) {
                Vector3 at = creator->monster->transform().position();
                (player->transform().InverseTransformPoint(at).x < 0 ? left : right) = true;
            }
    float step = TimeHelper::deltaTime() / fadeTime;
    for (auto [sign, isOn] : {std::pair{strikeLeft, left}, {strikeRight, right}})
        sign->alpha = MoveTowards(sign->alpha, isOn ? 1 : 0, step);
}
