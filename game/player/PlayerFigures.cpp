#include "game/player/PlayerFigures.h"

#include <cmath>

#include "framework/core/Culture.h"
#include "framework/ui/Language.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponManager.h"

namespace PlayerFigures {

Change operator-(Change a, const Change& b) {
    a.attributes.base += b.attributes.base * -1;
    a.attributes.growth += b.attributes.growth * -1;
    a.blows += b.blows * -1;
    a.onlyHealth -= b.onlyHealth;
    a.lessEnergy -= b.lessEnergy;
    return a;
}

static GameAttribute Growth(const Weapon& weapon) {
    GameAttribute growth;
    for (auto& source : BattleController::GetCtrls<IAttributeSource>())
        growth += source->GetGrowAtt(weapon, {});
    return growth;
}

// As the player's body reckons them, with the sword that it carries.
static GameAttribute With(const Change& change) {
    auto& player = *Player::player;
    auto& artifacts = *player.faqiCtrl;
    AttributeHelper::Split sum = change.attributes;
    sum.base += player.playerBaseAtt;
    for (auto& source : BattleController::GetCtrls<IAttributeSource>()) {
        auto part = source->GetAttribute();
        sum.base += part.base;
        sum.growth += part.growth;
    }
    auto all = sum.base * (1 + sum.growth);
    float health = (all.hp + player.maxHpUp) * (1 + artifacts.faqiAddMaxHp);
    int only = artifacts.faqiMaxHp + change.onlyHealth, less = artifacts.faqiMaxMp + change.lessEnergy;
    all.hp = FloatField(only >= 1 ? float(only) : health);
    all.strength = FloatField(float(all.strength) + float(int(player.maxStrengthUp)));
    if (less >= 1) all.energy = FloatField(std::max(float(all.energy) - float(less), 10.0f));
    auto sword = player.weaponManager->cSwordWeapon;
    return sword ? (all + sword->weaponAttribute) * (1 + Growth(*sword) + change.blows) : all;
}

GameAttribute InFight(const Weapon& weapon, const GameAttribute& attribute) {
    return (Player::player->playerAtt + attribute) * (1 + Growth(weapon));
}

std::string Shown(Field field, float value) {
    bool isChange = field == &GameAttribute::SoulDropRate || field == &GameAttribute::PlayerHurtK;
    bool isPart = field == &GameAttribute::violentAttP || field == &GameAttribute::MpRecoverRate;
    if (isChange || isPart) return Culture::Text(std::round((value + float(isChange)) * 100)) + "%";
    return Culture::Tenths(value);
}

std::string Step(Field field, float now, float then) {
    std::string from = Shown(field, now), to = Shown(field, then);
    if (from == to) return from;
    bool isGain = (then > now) == (field != &GameAttribute::PlayerHurtK);
    return from + " → <color=" + (isGain ? "#35603F" : "#8A2716") + ">" + to + "</color>";
}

std::string Lines(const Change& before, const Change& after) {
    auto& names = WeaponManager::attributeLanguage;
    if (!Player::player || !names) return "";
    auto now = With(before), then = With(after);
    std::string lines;
    ForEachField<GameAttribute>([&](const char* name, auto field) {
        std::string key = names->GetAttKey(name, int(WeaponType::Empty));
        if (key.empty() || Shown(field, now.*field) == Shown(field, then.*field)) return;
        lines += (lines.empty() ? "" : "\n") + Language::GetContent(key) + "  " +
                 Step(field, now.*field, then.*field);
    });
    return lines;
}

}  // namespace PlayerFigures
