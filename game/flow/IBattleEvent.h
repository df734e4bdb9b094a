#pragma once

#include "game/flow/BattleTypes.h"

class NodeBase;

// The life of a level, as its procedure and every battle system hear it.
class IBattleEvent {
public:
    virtual ~IBattleEvent() = default;
    virtual void BattlePrepare(EnterNodeType enterType) = 0;  // before the battle scene loads
    virtual void StartBattle(EnterNodeType enterType) = 0;    // the scene and the mission's graph are there
    virtual void OnRestart(EnterNodeType enterType) = 0;      // right after it, at the first node
    virtual void OnNodeExit(NodeBase& node) = 0;
    virtual void OnNodeEnter(NodeBase& node, EnterNodeType enterType) = 0;
    virtual void OnStartFight(NodeBase& node) = 0;  // once: the start steps are over, play begins
    virtual void OnPlayerDead() = 0;
    virtual void OnTaskResult(bool result) = 0;  // won, else lost
    virtual void OnContinue() = 0;
    virtual void OnPause() = 0;
    virtual void ExitBattle(OutGameStation station) = 0;
    virtual void Save() = 0;
    virtual void OnUpdate() = 0;  // each frame while a level is loaded
};
