#include "game/flow/FlowClasses.h"

#include "game/flow/BattleSystems.h"
#include "game/flow/GamePlay.h"
#include "game/flow/MapPiece.h"
#include "game/flow/MissionGraph.h"
#include "game/flow/NodeParent.h"
#include "game/flow/ProgressSO.h"
#include "game/flow/SceneCtrl.h"
#include "game/flow/SceneParts.h"

void AddFlowClasses() {
    Classes::Add<GamePlay>();
    Classes::Add<MissionGraph>();
    Classes::Add<NodeParent>();
    Classes::Add<PlayerCreator>();
    Classes::Add<SceneLayer>();
    Classes::Add<MapPiece>();
    Classes::Add<TerrainQuality>();
    Classes::Add<GameSetting::VolumeSetting>();
    Classes::Add<OcclusionPortalLabel>();
    Classes::Add<ProgressSO>();
    BattleSystems::Add<SceneCtrl>();
}
