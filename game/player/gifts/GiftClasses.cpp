#include "game/player/gifts/GiftClasses.h"

#include "engine/loop/State.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/Bindings.h"
#include "game/flow/BattleController.h"
#include "game/flow/BattleSystems.h"
#include "game/player/gifts/GiftUI.h"

void AddGiftClasses() {
    BattleSystems::Add<GiftCtrl>();
    Bindings::Add<GiteUIItem, GiftVideoComponent, GiftUI>();

    State::Add("talents", [] {
        Json learned = Json::array();
        if (auto talents = BattleController::GetCtrl<GiftCtrl>())
            for (auto& one : talents->gift)
                if (one->station == GameGift::GiftStation::Owned) learned.push_back(one->dbData.ID);
        return learned;
    });
    // For scripted runs: learns one for nothing.
    State::AddAction("StudyGift", [](auto& id) {
        auto talents = BattleController::GetCtrl<GiftCtrl>();
        for (auto& one : talents ? talents->gift : std::vector<Pin<GameGift::Gift>>())
            if (one->dbData.ID == ExtendUtil::ToInt(id)) return talents->StudyGift(one);
        throw std::runtime_error(talents ? "there is no such talent" : "no level has begun");
    });
}
