#pragma once

#include "engine/animation/Animator.h"
#include "game/flow/BattleTypes.h"

class GameWeaponManager;

// The player's body as scenes move it, with a point for the eyes. In play there are only the hands.
class PlayerTimelineModel : public Component {
    LAMPLIT_OBJECT(PlayerTimelineModel, (Component), weaponModel, leftWeaponModel, lingDang, yuCha, huluModel,
                   _anim, camerTrans, handAnim)

public:
    enum class ShowModel { None, Weapon, LingDang, HuLu };

    Ref<SceneObject> weaponModel, leftWeaponModel, lingDang, yuCha, huluModel;  // in its hands
    Ref<Animator> _anim, handAnim;
    Ref<Transform> camerTrans;

    void Wear(const GameWeaponManager& own);  // its sword and its talisman are those that the player carries
    void Show(ShowModel model);
    void Hide();

private:
    void NearPlane(float metres);  // of the player's cameras: the body is close before them
};
