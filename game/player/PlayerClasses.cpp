#include "game/player/PlayerClasses.h"

#include "engine/loop/State.h"
#include "framework/ui/Setting.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleSystems.h"
#include "game/player/KeyHands.h"
#include "game/player/PlayerCtrl.h"
#include "game/screens/AboveScreens.h"

void AddPlayerClasses() {
    Classes::Add<Player>();
    Classes::Add<KeyHands>();
    BattleSystems::Add<PlayerCtrl>();
    AboveScreens::player = [] { return Ref<IBattlePlayer>(Player::player.Get()); };
    AboveFlow::playerCamera = [] { return Player::player ? Player::player->evCamera : Ref<Camera>(); };

    State::SetLook([](float right, float down) {
        float pixels = Player::player->rotateSpeed * Setting::controllerSetting.sensitivity.value();
        Player::player->Rotate(Vector2{right, -down} / pixels);
    });
    State::Add("player", [] {
        auto& player = Player::player;
        if (!player) return Json();
        Vector3 at = player->transform().position();
        auto now = player->condition();
        return Json{{"x", at.x}, {"y", at.y}, {"z", at.z}, {"crouches", now.isSquat}, {"runs", now.isRun}};
    });
}
