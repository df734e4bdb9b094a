#include "game/screens/battle/StrikeSigns.h"

#include "engine/math/Scalar.h"
#include "engine/time/Time.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/time/TimeHelper.h"
#include "game/flow/BattleController.h"
#include "game/monsters/AttackMonster.h"
#include "game/monsters/MonsterCtrl.h"
#include "game/player/Player.h"

void StrikeSigns::OnStart() {
    EventCenter::Register(Events::OnPlayerHurt, {this, &StrikeSigns::OnPlayerHurt});
}

void StrikeSigns::OnPlayerHurt(int, const PlayerDamage& blow) {
    striker = blow.monster;
    struckAt = Time::sinceStart();
}

void StrikeSigns::OnFrame() {
    constexpr float fadeTime = 0.15f, toTurn = 1.5f;
    auto ctrl = BattleController::GetCtrl<MonsterCtrl>();
    auto& player = Player::player;
    bool left = false, right = false, wasStruck = Time::sinceStart() < struckAt + toTurn;
    auto strikes = [&](const AttackMonster& monster) {
        auto skill = monster.activeSkill<IMonsterActiveSkill>();
        return (skill && skill->drawsBack()) || (wasStruck && striker.Get() == &monster);
    };
    if (ctrl && player && player->IsAlive() && !player->inTimeline)
        for (auto& monster : ctrl->fighters())
            if (strikes(*monster) && !monster->isBeforeHisEyes()) {
                Vector3 at = monster->transform().position();
                (player->transform().InverseTransformPoint(at).x < 0 ? left : right) = true;
            }
    float step = TimeHelper::deltaTime() / fadeTime;
    for (auto [sign, isOn] : {std::pair{strikeLeft, left}, {strikeRight, right}})
        sign->alpha = MoveTowards(sign->alpha, isOn ? 1 : 0, step);
}
