#include "game/player/artifacts/Entry.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Random.h"
#include "framework/core/values/Culture.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/Language.h"
#include "game/data/DataMgr.h"
#include "game/player/weapons/Weapon.h"

using Project::Data::EntryData;

static float Number(const std::string& text) {
    return ExtendUtil::ToFloat(text.substr(text.starts_with('%')));
}

Entry::Entry(int id, bool isFunc)
    : dbData(DataMgr::Instance().GetSqlService<EntryData>().WhereID(id).value_or(EntryData())) {
    if (isFunc) return;
    GenRandomValue();
    SplitAttribute();
}

Pin<Entry> Entry::Load(const std::string& saveData) {
    auto saved = ExtendUtil::Split(saveData, '|');
    if (saved.size() < 3) return nullptr;
    Pin<Entry> entry = New<Entry>(ExtendUtil::ToInt(saved[0]), true);
    if (entry->dbData.ID == 0) return nullptr;
    entry->SetText(entry->dbData.attrType, saved[1]);
    entry->rarity = ExtendUtil::ToInt(saved[2]);
    entry->SplitAttribute();
    return entry;
}

std::string Entry::GetSaveData() const {
    return std::to_string(dbData.ID) + "|" + GetEntryValue() + "|" + std::to_string(rarity);
}

void Entry::SetText(const std::string& attribute, const std::string& value) {
    Engine::ForEachField<EntryAttribute>([&](auto name, auto field) {
        if (attribute == name) attr.*field = value;
    });
}

void Entry::SplitAttribute() {
    auto split = AttributeHelper::GetAttributeByType(attr);
    baseAttribute = split.base;
    growUpAttribute = split.growth;
}

void Entry::GenRandomValue() {
    bool percent = dbData.min.starts_with('%');
    float low = Number(dbData.min), high = Number(dbData.max), value = Random::Range(low, high);
    // Percentages are cut to whole ones, or the best would come too easily.
    value = percent ? std::trunc(value * 100) / 100 : std::round(value * 100) / 100;
    SetText(dbData.attrType, (percent ? "%" : "") + Culture::Text(value));
    // By the quarter in which it lies. The best is also what lies in none, as where there is
    // nothing to choose.
    float quarter = (high - low) / 4, above = value - low;
    rarity = quarter > 0 && above >= 0 ? std::clamp(int(std::ceil(above / quarter)), 1, 4) : 4;
}

std::string Entry::GetEntryValue() const {
    std::string value;
    Engine::ForEachField<EntryAttribute>([&](auto name, auto field) {
        if (dbData.attrType == name) value = attr.*field;
    });
    return value;
}

std::string Entry::GetValueString() const {
    std::string value;
    Engine::ForEachField<EntryAttribute>([&](auto, auto field) {
        if (value.empty()) value = attr.*field;
    });
    if (value.empty() || dbData.needPercent != 1) return value;
    return Culture::Text(std::round(Number(value) * 1000) / 10);
}

float Entry::GetValueFloat() const {
    return ExtendUtil::ToFloat(GetValueString());
}

std::string Entry::GetDescribe() const {
    return ExtendUtil::Format(Language::GetContent(dbData.des), {Culture::Tenths(GetValueFloat())});
}

GameAttribute Entry::GetGrowAtt(const Weapon& weapon, const Ref<IMonsterPart>&) const {
    GameAttribute growth;
    int use = int(dbData.EntryArg1);
    bool everyBlow = use == EntryUse::EveryBlow || (use > EntryUse::MaxHp && use == weapon.weaponID);
    if (!everyBlow && use != EntryUse::MeleeBlow) return growth;
    Engine::ForEachField<GameAttribute>([&](auto name, auto field) {
        if (dbData.attrType != name) return;
        growth.meleeAtt += growUpAttribute.*field;
        if (everyBlow) growth.gunAtt += growUpAttribute.*field;
    });
    return growth;
}
