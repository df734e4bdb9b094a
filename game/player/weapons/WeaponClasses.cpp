#include "game/player/weapons/WeaponClasses.h"

#include "engine/loop/State.h"
#include "engine/object/Classes.h"
#include "game/flow/GamePlay.h"
#include "game/player/Player.h"
#include "game/player/weapons/GameWeaponManager.h"
#include "game/player/weapons/WeaponAnimEvents.h"
#include "game/player/weapons/WeaponFuAttackNor.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/player/weapons/WeaponPaper.h"
#include "game/player/weapons/WeaponSword.h"
#include "game/progression/Commercialize.h"

// For scripted runs.
static Json TellHands() {
    auto weapon = Player::player ? Player::player->currentWeapon : Ref<Weapon>();
    if (!weapon) return {};
    Json hands{{"weapon", weapon->weaponID}, {"attacks", !weapon->CanAttack()}};
    if (auto& animator = weapon->animator; animator && animator->controller)
        for (auto& state : animator->controller->layers[0].states) {
            bool plays = animator->isInTransition() ? animator->nextState().IsName(state.name)
                                                    : animator->currentState().IsName(state.name);
            if (plays) hands["state"] = state.name;
        }
    return hands;
}

void AddWeaponClasses() {
    State::Add("hands", TellHands);

    Classes::Add<GameWeaponManager>();
    Classes::Add<Weapon>();
    Classes::Add<WeaponArgs>();
    Classes::Add<WeaponSword>();
    Classes::Add<WeaponPaper>();
    Classes::Add<WeaponFuAttackNor>();
    Classes::Add<WeaponAnimEventReceive>();
    Classes::Add<WeaponAnimStateEvent>();

    PropEntity::Add<WeaponEntity>();
    GamePlay::AddStep("WeaponManager", WeaponManager::Init);
    Commercialize::tables[23] = [](int id) { return Pin<IRewardObject>(WeaponManager::Find(id).Get()); };
}
