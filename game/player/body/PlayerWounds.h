#pragma once

#include "game/player/PlayerDamage.h"
#include "game/player/body/PlayerSide.h"

// Blows that the player takes.
class PlayerWounds : public PlayerSide {
    LAMPLIT_OBJECT(PlayerWounds, (PlayerSide))

public:
    int hurtCount = 0;  // in this run
    float hurtDamage = 0;

    void OnHurt(const PlayerDamage& damage);
    void OnHurt(float part, int attackType, const std::string& cause);
    void Heal(float seconds) { t_hurt = std::max(t_hurt - seconds, 0.0f); }  // each frame

private:
    bool canBeHurt() const;
    void Lose(float health);
    void FeelBlow(const PlayerDamage& damage);
    void Cry();

    float t_hurt = 0;  // seconds until it cries again
};
