#include "game/player/artifacts/ArtifactClasses.h"

#include "engine/loop/State.h"
#include "framework/core/ExtendUtil.h"
#include "game/flow/BattleSystems.h"
#include "game/player/artifacts/FaqiCtrl.h"

void AddArtifactClasses() {
    Classes::Add<FaqiFuncValueSO>();
    BattleSystems::Add<FaqiCtrl>();
    PropEntity::Add<FaqiEntity>();

    // For scripted runs: finds the artifact of this item and wears it.
    State::AddAction("WearFaqi", [](const std::string& item) {
        auto artifacts = FaqiCtrl::Get();
        auto entity = PropEntity::GetEntity(ExtendUtil::ToInt(item)).As<FaqiEntity>();
        if (!artifacts || !entity) return;
        artifacts->GetNewFaqi(entity);
        for (auto& one : artifacts->faqiList)
            if (one->entity == entity) one->EquipFaqi(0);
    });
}
