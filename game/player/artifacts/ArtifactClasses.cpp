#include "game/player/artifacts/ArtifactClasses.h"

#include "engine/loop/State.h"
#include "framework/core/values/ExtendUtil.h"
#include "game/flow/BattleSystems.h"
#include "game/player/artifacts/FaqiCtrl.h"

void AddArtifactClasses() {
    Classes::Add<FaqiFuncValueSO>();
    BattleSystems::Add<FaqiCtrl>();
    PropEntity::Add<FaqiEntity>();

    // For scripted runs, "20301 2": finds the artifact of this item and wears it, in the third place.
    State::AddAction("WearFaqi", [](const std::string& text) {
        auto artifacts = FaqiCtrl::Get();
        auto words = ExtendUtil::Split(text + " 0", ' ');
        auto entity = PropEntity::GetEntity(ExtendUtil::ToInt(words[0])).As<FaqiEntity>();
        if (!artifacts || !entity)
            throw std::runtime_error(artifacts ? "there is no such artifact" : "no level has begun");
        int place = ExtendUtil::ToInt(words[1]);
        artifacts->GetNewFaqi(entity);
        if (auto worn = artifacts->IsFaqiEquiped(place)) worn->UnEquipFaqi();
        for (auto& one : artifacts->faqiList)
            if (one->entity == entity) one->EquipFaqi(place);
    });
}
