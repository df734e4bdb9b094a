#include "game/flow/FlowClasses.h"

#include "framework/kit/AudioManager.h"
#include "framework/ui/AboveUI.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/HttpCache.h"
#include "game/flow/BattleController.h"
#include "game/flow/BattleSystems.h"
#include "game/flow/GamePlay.h"
#include "game/flow/MapPiece.h"
#include "game/flow/MissionGraph.h"
#include "game/flow/NodeParent.h"
#include "game/flow/ProgressSO.h"
#include "game/flow/SceneCtrl.h"
#include "game/flow/SceneParts.h"

// What the rooms and floors below ask of the level.
static void FillHooks() {
    AboveUI::playSound = [](auto& name) { AudioManager::PlayUI(name); };
    AnalyticsEvent::currentMission = BattleController::missionId;
    HttpCache::screens.pauseBattle = [](auto& key, bool paused) {
        paused ? BattleController::Pause(key) : BattleController::Continue(key);
    };
}

void AddFlowClasses() {
    Classes::Add<GamePlay, MissionGraph, NodeParent, PlayerCreator, SceneLayer, MapPiece, TerrainQuality,
                 GameSetting::VolumeSetting, OcclusionPortalLabel, ProgressSO>();
    BattleSystems::Add<SceneCtrl>();
    FillHooks();
}
