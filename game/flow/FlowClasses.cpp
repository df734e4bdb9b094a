#include "game/flow/FlowClasses.h"

#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/flow/GamePlay.h"
#include "game/flow/IMissionEditor.h"
#include "game/flow/NodeParent.h"
#include "game/flow/SceneCtrl.h"

void AddFlowClasses() {
    Classes::Add<GamePlay>();
    Classes::Add<MissionGraph>();
    Classes::Add<NodeParent>();
    Classes::Add<PlayerCreator>();
    BattleSystems::Add<SceneCtrl>();
}
