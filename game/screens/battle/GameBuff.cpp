#include "game/screens/battle/GameBuff.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/objects/Tools.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/Language.h"
#include "game/flow/BattleController.h"
#include "game/growth/alchemy/AlchemyCtrl.h"
#include "game/player/Player.h"
#include "game/player/SpecialBuffCtrl.h"
#include "game/player/artifacts/FaqiCtrl.h"
#include "game/player/artifacts/FuncEntry.h"

std::string BuffConfig::TimeText(float seconds) {
    int hours, minutes, rest;
    Tools::Float2Time(seconds, hours, minutes, rest);
    const char* key = hours > 0 ? "1507" : minutes > 0 ? "2364" : "2365";
    return ExtendUtil::Format(Language::GetContent(key), {hours, minutes, rest});
}

void BuffConfig::Show(float seconds) {
    sceneObject().SetActive(seconds > 0);
    if (std::exchange(shown, int(seconds)) != int(seconds)) buffTime->text = TimeText(seconds);
}

void GameBuff::OnCreated() {
    EventCenter::Register(Events::OnChangeAlchemyDrug, {this, &GameBuff::Show});
    EventCenter::Register(Events::MeditationWatchAbsChangeTime, {this, &GameBuff::OnBlessing});
    EventCenter::Register(Events::OnPlayerDeath, {this, &GameBuff::PlayerDeathResterBuff});
    EventCenter::Register(Events::PerfectDodge, {this, &GameBuff::PerfectDodge});
    OnBlessing(0);
}

void GameBuff::OnBlessing(int) {
    size_t end = std::max(std::min(buffConfigs.size(), dodge), firstBlessing);
    if (firstBlessing + SpecialBuffCtrl::buffDatas.size() > end)
        GameDebug::LogError("冥想buff索引越界", end - firstBlessing);
    Show();
}

void GameBuff::Show() {
    std::array<float, dodge + 1> left{};
    if (auto furnace = BattleController::GetCtrl<AlchemyCtrl>())
        for (auto& slot : furnace->DanYaoBuffConfigs) {
            int kind = slot.isActive && slot.alchemyEntity ? slot.alchemyEntity->alchemyData.type : 0;
            if (kind >= 1 && size_t(kind) <= firstBlessing + 1) left[size_t(kind) - 1] = slot.time;
        }
    for (size_t i = 0; i < SpecialBuffCtrl::buffDatas.size() && firstBlessing + i < dodge; i++)
        if (auto& blessing = SpecialBuffCtrl::buffDatas[i]; blessing.isGet)
            left[firstBlessing + i] = blessing.deadLine;
    left[dodge] = dodgeTime;
    for (size_t i = 0; i < std::min(buffConfigs.size(), left.size()); i++) buffConfigs[i]->Show(left[i]);
    auto lasts = [](float time) { return time > 0; };
    isGiven = std::any_of(left.begin(), left.begin() + dodge, lasts);
    isAny = isGiven || lasts(dodgeTime);
}

void GameBuff::OnFrame() {
    TellLoss();
    wasGiven = isGiven;
    if (!isAny) return;
    dodgeTime = std::max(dodgeTime - TimeHelper::deltaTime(), 0.0f);
    Show();
}

// Whoever is on his feet again has eyes for it.
void GameBuff::TellLoss() {
    auto& player = Player::player;
    if (!hasLost || !player || !player->IsAlive() || player->ContainStation(PlayerStation::Death)) return;
    hasLost = false;
    EventCenter::Dispatch(Events::piao, "2373");
}

void GameBuff::PerfectDodge() {
    dodgeTime = FaqiCtrl::setting ? FaqiCtrl::setting->faqiPerfectDodgeTime : 0;
    Show();
}

void GameBuff::PlayerDeathResterBuff() {
    hasLost = hasLost || wasGiven;
    SpecialBuffCtrl::ClearBuffData();
    if (auto blessings = BattleController::GetCtrl<SpecialBuffCtrl>()) blessings->Save();
    if (auto furnace = BattleController::GetCtrl<AlchemyCtrl>()) furnace->ResterAlchemyBuff();
    dodgeTime = 0;
    Show();
}
