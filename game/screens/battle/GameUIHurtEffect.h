#pragma once

#include "engine/ui/Image.h"
#include "game/flow/BattleTypes.h"
#include "game/screens/battle/GameUIEffect.h"

struct PlayerDamage;

// What a kind of blow leaves on the picture.
struct EffectCongfig {
    LAMPLIT_DESCRIBE(EffectCongfig, (), type, effect, effectPath)
    int type = 0;              // iconHurt in the table of what monsters can do; 3: foul air
    Ref<GameUIEffect> effect;  // one that each hit refreshes,
    std::string effectPath;    // or one for each hit, at a place of its own
};

// What the player's body feels, over the whole picture: wounds, healing, being near death, being unseen, and
// a dodge in the last moment.
class GameUIHurtEffect : public Component {
    LAMPLIT_OBJECT(GameUIHurtEffect, (Component), hpLowEffect, hpUpEffect, yinYangYu, dodgeText, dodgeLine,
                   crouchEffectImage, effectCongfigs)

public:
    static constexpr bool bindsByName = true;
    Ref<SceneObject> hpLowEffect;
    Ref<GameUIEffect> hpUpEffect;
    Ref<GameUIEffect> yinYangYu;             // an artifact has kept it alive
    Ref<GameUIEffect> dodgeText, dodgeLine;  // a perfect dodge
    Ref<Image> crouchEffectImage;            // it crouches, and nobody knows of it
    std::vector<EffectCongfig> effectCongfigs;

    void OnPlayerHurt(int type, const PlayerDamage&);
    void OnPerfectDodge();
    void YinYangYU() { yinYangYu->Show(); }
    void OnPlayerDeath();

    void OnStart() override;
    void OnFrame() override;

private:
    float lastHp = 0;
};
