/*
 * Turns sight and noise into changes of a monster's fight state. Perceive feeds two opposed
 * clocks: See fills _seePlayerTime and empties missPlayerTime, Miss does the reverse, and their
 * limits decide when Chase or LosePlayer is called. Expect, Hunt and Lose set the same clocks from
 * outside, so that the next Perceive starts from what was decided elsewhere.
 */
#include "game/monsters/SenseCtrl.h"

#include <algorithm>

#include "framework/core/run/GameDebug.h"
#include "game/flow/BattleController.h"
#include "game/monsters/AttackMonster.h"
#include "game/monsters/MonsterBehaviors.h"
#include "game/monsters/MonsterCtrl.h"
#include "game/player/Player.h"

// A dead monster gets 0, so that Miss loses the player at once. Without level data the limit is 10
// seconds, after an error in the log. It comes from lostplayerTime, while memPlayerTime reads the
// similarly named lostPlayerDelayTime.
float SenseCtrl::missPlayerDelayTime() const {
    if (!monster->isAlive()) return 0;
    if (monster->currentLevel() && monster->currentLevel()->dbData) return monster->data().lostplayerTime;
    auto& placed = monster->editorData;
    GameDebug::LogError(placed.creator ? std::to_string(placed.id) : monster->sceneObject().name,
                        "阶段有问题");
    return 10;
}
float SenseCtrl::memPlayerTime() const {
    return monster->data().lostPlayerDelayTime;
}

// Who strikes somebody else meanwhile has him, too.
bool SenseCtrl::isSpectator() const {
    if (monster->fightState() == FightState::Fight) return false;
    auto all = BattleController::GetCtrl<MonsterCtrl>();
    return all && all->boss();
}

// Sight

void SenseCtrl::Perceive() {
    if (!monster->canSee()) return;
    float seconds = monster->GetDelatime();
    // A tired monster goes to Miss even with the player in plain view.
    monster->isSeePlayer() && !monster->isTired ? See(seconds) : Miss(seconds);
}

void SenseCtrl::See(float seconds) {
    missPlayerTime = 0;
    // Stops 10 above the threshold: with a seePlayerFightTime of 2 it ends at 12.
    _seePlayerTime = std::clamp(_seePlayerTime + seconds, 0.0f, monster->seePlayerFightTime() + 10);
    monster->animator().LookAt(Player::player->cameraRoot->position());
    if (monster->fightState() == FightState::Normal) monster->SwitchFightState(FightState::Alert, true);
    // Below the threshold it only wonders, and memeryPosition keeps its old value.
    if (_seePlayerTime < monster->seePlayerFightTime()) return;
    if (monster->fightState() == FightState::Alert) monster->Chase(true);
    memeryPosition = Player::player->chasePoint();
}

// While it strikes or can't move it doesn't lose him.
void SenseCtrl::Miss(float seconds) {
    auto skill = monster->activeSkill<IMonsterActiveSkill>();
    // The run-up of a skill counts as free, although the monster is busy then.
    bool isFree = !monster->skillCtrl()->isBusy() || (skill && skill->isRunUp());
    if (!monster->isParalysis() && isFree) missPlayerTime += seconds;
    missPlayerTime = std::clamp(missPlayerTime, 0.0f, missPlayerDelayTime() + 1);
    if (missPlayerTime >= missPlayerDelayTime()) {
        monster->LosePlayer();
    } else {
        if (missPlayerTime <= memPlayerTime() && Player::player)
            memeryPosition = Player::player->chasePoint();
        if (monster->fightState() == FightState::Alert) monster->SwitchFightState(FightState::Normal, true);
    }
    // One frame without sight starts the count towards the hunt anew.
    _seePlayerTime = 0;
}

void SenseCtrl::OnPlayerHide(bool isHide) {
    if (!isHide) {
        monster->RemoveStation(MonsterStation::IsSeePlayHide);
    } else if (monster->isSeePlayer()) {
        monster->AddStation(MonsterStation::IsSeePlayHide);
    } else if (Player::player) {
        // Already above the limit, so the next Miss loses him without waiting.
        missPlayerTime = missPlayerDelayTime() + 1;
        memeryPosition = Player::player->chasePoint();
    }
}

// Noises

static constexpr float aCall = 1 / 60.0f;  // counts for so many seconds, however long the frame lasts

void SenseCtrl::CallOthers() {
    if ((senserTime += monster->GetDelatime()) < 0.2f) return;
    // Subtracted and not zeroed, so that the rest counts: 0.23 leaves 0.03 for the next call.
    senserTime -= 0.2f;
    auto all = BattleController::GetCtrl<MonsterCtrl>();
    if (all && monster->fightState() == FightState::Fight && !monster->isTired)
        all->TrySensorMonster(*monster, monster->data().roarRange);
}

void SenseCtrl::OnHearTarget(const Vector3& point, const Args& args) {
    if (!monster->canHear() || args.empty()) return;
    std::string told = args[0].ToString();
    bool isCalm = monster->fightState() == FightState::Normal;
    if (told == "Chase") {
        monster->Chase(true);
    } else if (told == "FriendFight") {
        // It starts at 0, so the first call is answered. After that, 10 at 1/60 a call lets about
        // 600 calls pass before the next answer, unless Forget clears it.
        sensorMinTime -= aCall;
        if (sensorMinTime > 0) return;
        monster->Chase(true);
        sensorMinTime = 10;
    } else if (isCalm && told == "Check") {
        monster->WakeUpFromSleep({});
        monster->SwitchBehaviorTree(New<CheckTarget>(point));
        monster->LookAtPoint(point);
    } else if (isCalm && told == "yuandiCheck") {
        monster->SwitchBehaviorTree(New<CheckTarget>(monster->transform().position()));
    }
}

// What the monster makes of it

void SenseCtrl::Expect(FightState state) {
    if (state == FightState::Fight) {
        _seePlayerTime = monster->seePlayerFightTime();
        missPlayerTime = 0;
    } else if (state == FightState::Normal) {
        _seePlayerTime = 0;
        // Exactly the limit: the next Miss calls LosePlayer, unless he is seen first.
        missPlayerTime = missPlayerDelayTime();
    }
}
void SenseCtrl::Hunt() {
    _seePlayerTime = monster->seePlayerFightTime() + 10;
}
void SenseCtrl::Lose() {
    _seePlayerTime = 0;
    missPlayerTime = missPlayerDelayTime() + 1;
}

void SenseCtrl::OnDrawGizmos() {
    if (monster->fightState() != FightState::Normal)
        GameDebug::DrawCircle(0.5f, memeryPosition, {1, 0.2f, 0.1f, 1});
}
