#pragma once

#include "framework/core/waits/RunTimeSequence.h"
#include "game/flow/IBattleEvent.h"

// One concern of a level: the player, its monsters, its props. It lives as long as the level and overrides
// what it needs to hear.
//
// What has to happen before play begins, or goes on in the next node, it offers as start steps: described
// fields that it fills in StartBattle, OnRestart or OnNodeEnter. The procedure runs the filled ones in its
// own order. Each ends, at once or later, with exactly one BattleController::NextFinishAction, also when
// there was nothing to do, and is emptied then when it is to run once a level:
//     class PlayerCtrl : public BattleSystem {
//         LAMPLIT_OBJECT(PlayerCtrl, (BattleSystem), loadPlayer, openGameUi)
//     public:
//         Pin<RunTimeAction> loadPlayer, openGameUi;
//         void StartBattle(EnterNodeType) override { openGameUi = Step(&PlayerCtrl::OpenGameUi); }
//
// The procedures know their systems by name (BattleSystems), so each lives in its own room above this one.
class BattleSystem : public Object, public IBattleEvent {
    LAMPLIT_OBJECT(BattleSystem, ())

public:
    void BattlePrepare(EnterNodeType) override {}
    void StartBattle(EnterNodeType) override {}
    void OnRestart(EnterNodeType) override {}
    void OnNodeExit(NodeBase&) override {}
    void OnNodeEnter(NodeBase&, EnterNodeType) override {}
    void OnStartFight(NodeBase&) override {}
    void OnPlayerDead() override {}
    void OnTaskResult(bool) override {}
    void OnContinue() override {}
    void OnPause() override {}
    void ExitBattle(OutGameStation) override {}
    void Save() override {}
    void OnUpdate() override {}

protected:
    // A start step that runs this operation of the system, which owns it.
    template <class T, class Result>
    Pin<RunTimeAction> Step(Result (T::*operation)()) {
        return New<RunTimeAction>([system = Ref<T>(static_cast<T*>(this)), operation] {
            if (system) ((*system).*operation)();
        });
    }
};
