/*
 * Works out what the player's numbers would be under a change that has not been made, and words
 * the difference as text. Lines asks With for both sides, compares them field by field and has
 * Step write each pair through Shown. Nothing here alters the player, but With and InFight read
 * the live one, so Player::player must be set before either runs; Lines checks that itself.
 */
#include "game/player/PlayerFigures.h"

#include <cmath>

#include "framework/core/values/Culture.h"
#include "framework/ui/Language.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponManager.h"

namespace PlayerFigures {

Change operator-(Change a, const Change& b) {
    a.attributes.base += b.attributes.base * -1;
    a.attributes.growth += b.attributes.growth * -1;
    a.blows += b.blows * -1;
    a.throws += b.throws * -1;
    a.onlyHealth -= b.onlyHealth;
    a.lessEnergy -= b.lessEnergy;
    return a;
}

// With the sword and the talisman that the player carries.
static GameAttribute With(const Change& change) {
    auto& player = *Player::player;
    auto& artifacts = *player.faqiCtrl;
    // The change is added to what is worn now, so taking an artifact off is a negative change:
    // with faqiMaxHp 50 and onlyHealth -50 the sum is 0, and MostOf sets no fixed health.
    auto all =
        player.MostOf(player.GetPlayerAttribute(change.attributes), artifacts.faqiMaxHp + change.onlyHealth,
                      artifacts.faqiMaxMp + change.lessEnergy);
    auto with = [&](const Ref<Weapon>& weapon, const GameAttribute& growth) {
        if (!weapon) return all;
        return (all + weapon->weaponAttribute) * (1 + player.GetGrowAtt(*weapon, {}) + growth);
    };
    auto figures = with(player.weaponManager->cSwordWeapon, change.blows);
    // Only gunAtt comes from the talisman's side; every other number is the sword's.
    figures.gunAtt = with(player.weaponManager->cPaperWeapon, change.throws).gunAtt;
    return figures;
}

GameAttribute InFight(const Weapon& weapon, const GameAttribute& attribute) {
    auto& player = *Player::player;
    return (player.playerAtt + attribute) * (1 + player.GetGrowAtt(weapon, {}));
}

std::string Shown(Field field, float value) {
    // These two are kept as an offset from 1, so 0.2 reads 120%, while the parts below read 20%.
    bool isChange = field == &GameAttribute::SoulDropRate || field == &GameAttribute::PlayerHurtK;
    bool isPart = field == &GameAttribute::violentAttP || field == &GameAttribute::MpRecoverRate;
    if (isChange || isPart) return Culture::Text(std::round((value + float(isChange)) * 100)) + "%";
    return Culture::Tenths(value);
}

std::string Step(Field field, float now, float then) {
    std::string from = Shown(field, now), to = Shown(field, then);
    if (from == to) return from;
    // A rise is good news except in PlayerHurtK, which makes each loss of health larger.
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
        // The texts are compared, not the floats, so a difference that rounding hides gives no
        // line.
        if (key.empty() || Shown(field, now.*field) == Shown(field, then.*field)) return;
        lines += (lines.empty() ? "" : "\n") + Language::GetContent(key) + "  " +
                 Step(field, now.*field, then.*field);
    });
    return lines;
}

}  // namespace PlayerFigures
