#include "game/player/weapons/WeaponClasses.h"

#include "engine/loop/State.h"
#include "engine/object/Classes.h"
#include "framework/core/values/ExtendUtil.h"
#include "game/flow/BattleSystems.h"
#include "game/flow/GamePlay.h"
#include "game/player/Player.h"
#include "game/player/weapons/BulletEntity.h"
#include "game/player/weapons/GameWeaponManager.h"
#include "game/player/weapons/WeaponAnimEvents.h"
#include "game/player/weapons/WeaponFuAttackNor.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/player/weapons/WeaponModel.h"
#include "game/player/weapons/WeaponPaper.h"
#include "game/player/weapons/WeaponSight.h"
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
    State::AddAction("Take", [](const std::string& weapon) {  // into the hand, owned or not
        auto& player = *Player::player;
        player.GetWeapon(ExtendUtil::ToInt(weapon));
        player.ChangeWeapon(player.weaponManager->FindWeapon(ExtendUtil::ToInt(weapon)));
    });
    State::AddAction("Rest", [](auto&) { Player::player->FillUp(); });

    Classes::Add<GameWeaponManager, Weapon, WeaponArgs, WeaponSword, WeaponSwordChargeEffect, WeaponPaper,
                 WeaponFuChargeEffect, WeaponFuAttackNor, WeaponFuAttackHuo, WeaponFuAttackBing,
                 WeaponFuAttackDian, WeaponFuPaperJian, WeaponFuPaperTS, WeaponModelCtrl, WeaponModelShow,
                 WeaponSightManager, WeaponSight, RifleCrosshair, ShotGunSight, BowSight, ThrowCrosshair,
                 WeaponAnimEventReceive, WeaponAnimStateEvent>();

    PropEntity::Add<BulletEntity, WeaponEntity>();
    BattleSystems::Add<BulletCtrl>();
    GamePlay::AddStep("WeaponManager", WeaponManager::Init);
    Commercialize::tables[22] = [](int id) {
        auto skin = WeaponManager::allSkins.find(id);
        return Pin<IRewardObject>(skin == WeaponManager::allSkins.end() ? nullptr : skin->second.Get());
    };
    Commercialize::tables[23] = [](int id) { return Pin<IRewardObject>(WeaponManager::Find(id).Get()); };
}
