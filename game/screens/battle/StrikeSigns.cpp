#include "game/screens/battle/StrikeSigns.h"

#include "engine/math/Scalar.h"
#include "framework/core/time/TimeHelper.h"
#include "game/flow/BattleController.h"
#include "game/monsters/AttackMonster.h"
#include "game/monsters/MonsterCtrl.h"
#include "game/player/Player.h"

static bool StrikesUnseen(const AttackMonster& monster) {
    auto strike = monster.activeSkill<IMonsterActiveSkill>();
    return strike && strike->drawsBack() && !monster.isBeforeHisEyes();
}

void StrikeSigns::OnFrame() {
    constexpr float fadeTime = 0.15f;
    auto ctrl = BattleController::GetCtrl<MonsterCtrl>();
    auto& player = Player::player;
    bool left = false, right = false;
    if (ctrl && player && player->IsAlive() && !player->inTimeline)
        for (auto& monster : ctrl->fighters())
            if (StrikesUnseen(*monster)) {
                Vector3 at = monster->transform().position();
                (player->transform().InverseTransformPoint(at).x < 0 ? left : right) = true;
            }
    float step = TimeHelper::deltaTime() / fadeTime;
    for (auto [sign, isOn] : {std::pair{strikeLeft, left}, {strikeRight, right}})
        sign->alpha = MoveTowards(sign->alpha, isOn ? 1 : 0, step);
}
