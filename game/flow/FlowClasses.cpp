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
    Classes::Add<GamePlay, MissionGraph, NodeParent, PlayerCreator, SceneLayer, MapPiece, TerrainQuality,
                 GameSetting::VolumeSetting, OcclusionPortalLabel, ProgressSO>();
    BattleSystems::Add<SceneCtrl>();
}
