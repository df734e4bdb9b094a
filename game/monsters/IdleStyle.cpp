#include "game/monsters/IdleStyle.h"

#include "framework/core/time/TimeHelper.h"
#include "game/monsters/Monster.h"

void IdleStyle::OnCreated() {
    monster = sceneObject().GetComponent<Monster>();
}

void IdleStyle::OnFrame() {
    bool stands = autoRandomIdle && monster && monster->fightState() == FightState::Normal &&
                  monster->moveStyle() == MoveStyle::None &&
                  monster->idleStatus() == MonsterIdleStatus::Normal;
    if (!stands) {
        currTime = 0;
        return;
    }
    currTime += TimeHelper::deltaTime();
    if (currTime >= 2 * interval) isStyle = false;
    if (currTime >= interval) Style();
}

void IdleStyle::Style() {
    if (isStyle || !monster) return;
    isStyle = true;
    Animator& body = monster->animator();
    body.ResetTrigger(outFree);
    if (!styleKey.empty()) body.SetFloat(styleKey, float(Random::Range(int(range.x), int(range.y) + 1)));
    body.SetTrigger(triggerKey);
    currTime = 0;
}

void IdleStyle::BreakFree() {
    if (!std::exchange(isStyle, false)) return;
    if (!outFree.empty()) monster->animator().SetTrigger(outFree);
    currTime = 0;
}
