/*
 * Fills the screen shown after a won run. Refresh lets ResultUI do its part first, plays the
 * sound, and then writes the pills of the last run, the player's three currencies and the names
 * that LanternUI reports as waiting. All of it is read anew at each Refresh, so the run and the
 * money must be settled before the screen opens.
 */
#pragma once

#include "framework/core/values/ExtendUtil.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/Language.h"
#include "game/player/PlayedRun.h"
#include "game/progression/MoneyInfo.h"
#include "game/progression/RewardLine.h"
#include "game/screens/LanternUI.h"
#include "game/screens/ResultUI.h"

class SuccessUI : public ResultUI {
    LAMPLIT_OBJECT(SuccessUI, (ResultUI), alchemytText, souls, chakras, slips, waits)

public:
    SuccessUI() : ResultUI({"401", "402", "303"}, "2008", "2009") {}

    Ref<Text> alchemytText;
    Ref<RewardLine> souls, chakras, slips;
    Ref<Text> waits;  // what the player can do with it

    void Refresh(const Args& args) override {
        ResultUI::Refresh(args);
        AudioManager::PlayUI("Curtain_won");
        // Taken from the run just played, while the amounts below come from the money entities.
        alchemytText->text = std::to_string(PlayedRun::last.pills);
        // The first entry spells out std::pair so that the type of the list can be deduced; the
        // others follow it.
        for (auto& [type, line] : {std::pair{MoneyType::Soul, souls},
                                   {MoneyType::Chakras, chakras},
                                   {MoneyType::LotteryOperators, slips}}) {
            // The entity is dereferenced at once, so each type in the list must have one.
            auto money = MoneyInfo::GetMoneyEntity(type);
            line->Show(*money, std::to_string(money->count()));
        }
        std::string names;
        // The separator goes before every name but the first: "A" and "B" become "A · B".
        for (auto& name : LanternUI::Waiting()) names += (names.empty() ? "" : " · ") + name;
        // With nobody waiting the line is blank, rather than a sentence with a gap in it.
        waits->text = names.empty() ? "" : ExtendUtil::Format(Language::GetContent("3070"), {names});
    }
};
