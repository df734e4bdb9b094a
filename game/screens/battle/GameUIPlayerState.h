#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/player/IBattlePlayer.h"

// Life, stamina and energy of the player, and an eye that tells what the monsters know. Away from fights it
// shows only what is not full.
class GameUIPlayerState : public Component {
    LAMPLIT_OBJECT(GameUIPlayerState, (Component), topRoot, eyes, hpBar, hpLost, strengthBar, strengthCircle,
                   faliRoot, flames)

public:
    static constexpr bool bindsByName = true;
    Ref<CanvasGroup> topRoot;            // in a fight it stays when the rest fades
    std::vector<Ref<SceneObject>> eyes;  // nobody knows of the player, somebody wonders, somebody fights
    Ref<Image> hpBar, hpLost;            // what was lost a moment ago stays lit
    Ref<Image> strengthBar;
    Ref<Image> strengthCircle;  // in a ring before the eyes
    Ref<SceneObject> faliRoot;
    std::vector<Ref<SceneObject>> flames;  // one for each 10 of energy; below it what burns

    int monsterState = 0;  // which eye

    void Refesh();
    void OnCreated() override;
    void OnFrame() override;

private:
    using Condition = IBattlePlayer::Condition;
    void ShowLife(const Condition& now);
    void ShowEnergy(const Condition& now);
    void FitFlames(size_t count);
    void ShowEye(const Condition& now);

    size_t flameCount = 0;
    std::optional<float> flameSpacing;        // as its author wants it
    float lifeLength = 0, staminaLength = 0;  // of who has nothing that adds to them
    float lost = 1, rest = 0;
    float risesTo = 0, gain = 0;  // of the bar
};
