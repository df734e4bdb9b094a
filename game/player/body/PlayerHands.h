#pragma once

#include "game/player/body/PlayerSide.h"
#include "game/player/scenes/PlayerTimelineModel.h"

class Weapon;

// What can have the player's body or hands in his place. Each holds a key of its own; when the last one is
// given back, they are his again.
enum class Keeper { Pill = 1, Scene = 2, Fall = 4, Rise = 8, Drag = 16 };
LAMPLIT_FLAGS(Keeper)

// What the player's hands are at: they hold a weapon, take medicine, or are somebody else's for a while.
class PlayerHands : public PlayerSide {
    LAMPLIT_OBJECT(PlayerHands, (PlayerSide))

public:
    void TakeBody(Keeper who);  // it doesn't walk any more, nor fall
    void GiveBody(Keeper who);
    bool isBodyFree() const { return bodyKeepers == Keeper(); }
    // In place of the hands one sees the body, with something else in them. Without an animation a timeline
    // moves it.
    void TakeHands(Keeper who, PlayerTimelineModel::ShowModel with, const char* animation = nullptr);
    void GiveHands(Keeper who);

    void Begin();  // with the weapons of last time
    void Save() const;
    void ChangeWeapon(const Ref<Weapon>& weapon);
    void WeaponQuickChange();
    void OnChangeEquipWeapon();  // what is in the slot now is the sword that they hold, or draw next
    const std::string& icon() const { return weaponIcon; }

    float draught() const;  // how much one heals
    Method UsePill();
    void BreakUsePill();

    void OnDestroyed() override;

private:
    static constexpr const char* usingPill = "PlayerUsePill";  // its waits and its sounds

    void ShowHands();

    Keeper bodyKeepers{}, handKeepers{};
    std::string weaponIcon;
};
