#include "game/player/SpecialBuffCtrl.h"

#include "framework/core/events/Announce.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/Culture.h"
#include "framework/core/values/ExtendUtil.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"

bool SpecialBuffCtrl::IsActive(int index) {
    return size_t(index) <= buffDatas.size() && buffDatas[size_t(index - 1)].isGet;
}

bool SpecialBuffCtrl::GetSpaceBuffState() {
    const int unused = 3;  // no lantern gives it
    return std::any_of(buffDatas.begin(), buffDatas.end(),
                       [=](auto& buff) { return !buff.isGet && buff.index != unused; });
}

void SpecialBuffCtrl::Give(int index, float seconds) {
    if (index < 1 || size_t(index) > buffDatas.size()) return;
    buffDatas[size_t(index - 1)] = {index, seconds, true};
    if (auto level = BattleController::GetCtrl<SpecialBuffCtrl>()) level->Save();
    EventCenter::Dispatch(Events::MeditationWatchAbsChangeTime, index);
}

void SpecialBuffCtrl::ClearBuffData() {
    for (auto& buff : buffDatas) buff.isGet = false, buff.deadLine = 0;
    EventCenter::Dispatch(Events::MeditationWatchAbsChangeTime, 1);
}

void SpecialBuffCtrl::OnRestart(EnterNodeType enterType) {
    while (int(buffDatas.size()) < maxBuffCount) buffDatas.push_back({int(buffDatas.size()) + 1});
    enterType == EnterNodeType::Restart ? ClearBuffData() : ReadData();
    EventCenter::Register(Events::OnPlayerDeath, &SpecialBuffCtrl::ClearBuffData);
}

void SpecialBuffCtrl::ExitBattle(OutGameStation) {
    EventCenter::UnRegister(Events::OnPlayerDeath, &SpecialBuffCtrl::ClearBuffData);
    Save();
    buffDatas.clear();
}

void SpecialBuffCtrl::OnUpdate() {
    for (auto& buff : buffDatas) {
        if (!buff.isGet || (buff.deadLine -= TimeHelper::deltaTime()) > 0) continue;
        buff.isGet = false;
        Announce(Events::MeditationWatchAbsChangeTime, buff.index);
    }
}

void SpecialBuffCtrl::Save() {
    SaveStore::Write(*this);
}

std::string SpecialBuffCtrl::localFileName() const {
    return SaveStore::savePath;
}

std::string SpecialBuffCtrl::GetWriteDate() {
    std::string text;
    for (auto& buff : buffDatas)
        text += std::string("_") + (buff.isGet ? "True" : "False") + "=" + Culture::Text(buff.deadLine) +
                "=" + std::to_string(buff.index);
    return text;
}

void SpecialBuffCtrl::ReadData() {
    auto text = SaveStore::Read(*this);
    if (!text) return;
    for (auto& entry : ExtendUtil::Split(*text, '_')) {
        auto fields = ExtendUtil::Split(entry, '=');
        if (fields.size() < 3) continue;
        int index = ExtendUtil::ToInt(fields[2]);
        if (index < 1 || size_t(index) > buffDatas.size()) continue;
        buffDatas[size_t(index - 1)] = {index, ExtendUtil::ToFloat(fields[1]), ExtendUtil::ToBool(fields[0])};
    }
}
