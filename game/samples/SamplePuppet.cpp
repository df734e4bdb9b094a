/*
 * Puts puppets in front of the player and lets script commands break their guard, spare them or
 * strike the player in their name. The commands share one SamplePuppets controller, and all but
 * "Puppet" act on the puppet added last, so "Puppet" has to come first.
 */
#include "game/samples/SamplePuppet.h"

#include "engine/asset/Assets.h"
#include "engine/asset/Template.h"
#include "engine/loop/State.h"
#include "framework/core/ExtendUtil.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"

namespace Samples {

// Measured on the ground plane, without height: a player 3 metres off in x, 4 in z and 2 higher is
// at distance 5.
float SamplePuppet::toPlayerDistance() const {
    Vector3 way = Player::player->transform().position() - transform().position();
    return Vector2{way.x, way.z}.Length();
}

void SamplePuppet::Fall(const char* state) {
    if (survives) return;
    dead = true;
    int death = animator().LayerIndex("Death");
    animator().layerWeight(death, 1);
    animator().Play(state, death);
}

void SamplePuppets::Add(const std::string& kind) {
    auto& puppet = Assets::Get<Template>("Monster/" + kind + "/" + kind + ".prefab")->Instantiate();
    auto& player = Player::player->transform();
    // Set 2.2 metres ahead and turned as the player is, so it shows him its back.
    puppet.transform().position(player.position() + player.forward() * 2.2f);
    puppet.transform().rotation(player.rotation());
    all.push_back(Ref<IMonster>(&puppet.AddComponent<SamplePuppet>()));
}

void AddSamplePuppets() {
    // A function kept for the commands below, not a controller kept once. It searches on every
    // call and appends a new controller when none is found.
    static const auto puppets = [] {
        auto found = BattleController::GetCtrl<SamplePuppets>();
        if (!found) BattleController::ctrlProcedure()->AppendCtrl(New<SamplePuppets>());
        return BattleController::GetCtrl<SamplePuppets>();
    };
    State::AddAction("Puppet", [](auto& kind) { puppets()->Add(kind.empty() ? "ManBody" : kind); });
    State::AddAction("Open", [](auto&) {
        auto last = puppets()->all.back();
        last.template As<SamplePuppet>()->open = true;
        last->transform().LookAt(Player::player->transform().position());
    });
    State::AddAction("Survive",
                     [](auto&) { puppets()->all.back().template As<SamplePuppet>()->survives = true; });
    State::AddAction("Strike", [](auto& words) {  // DAMAGE, or "grip"
        PlayerDamage blow;
        blow.monster = puppets()->all.back();
        blow.outAnim = words == "grip";
        // A grip deals a fixed 5; otherwise the words themselves are the damage, so "12" deals 12.
        blow.damage = blow.outAnim ? 5 : ExtendUtil::ToFloat(words);
        blow.excuteAnim = true;
        Player::player->OnHurt(blow);
    });
}

}  // namespace Samples
