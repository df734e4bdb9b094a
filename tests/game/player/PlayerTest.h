#pragma once

#include "../GameTest.h"
#include "../StandInMonster.h"
#include "engine/platform/Device.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/kit/KitClasses.h"
#include "framework/ui/Setting.h"
#include "game/data/SaveStore.h"
#include "game/flow/TextTipType.h"
#include "game/player/DeadPopUI.h"
#include "game/player/PlayerClasses.h"
#include "game/player/PlayerCtrl.h"
#include "game/player/body/PlayerDeath.h"
#include "game/player/body/PlayerWounds.h"
#include "game/player/scenes/PlayerScenes.h"
#include "game/progression/ProgressionClasses.h"
#include "game/samples/PlayerSample.h"
#include "game/screens/ScreensClasses.h"

using Station = PlayerStation;

// The player in its sample yard, frame by frame: planks from z -5 to -2, a low passage from 2.9 to 5.5.
struct PlayerTest : GameTest {
    Pin<StandInMonsterCtrl> monsters;

    void SetUp() override {
        Run("PlayerSample", {AddKitClasses, AddScreenClasses, AddProgressionClasses, AddPlayerClasses,
                             Samples::AddPlayerSample});
        ASSERT_TRUE(Until([] { return Player::player && Player::player->hp > 0; }, 10));
        monsters = New<StandInMonsterCtrl>();
        BattleController::ctrlProcedure()->AppendCtrl(monsters);
        Wait(1);
    }

    static Player& Me() { return *Player::player; }
    static void Wait(float seconds) {
        for (float step = 1 / 60.0f; seconds > step / 2; seconds -= step) Stage::Frame(step);
    }
    StandInMonster& Monster(Vector3 place) {
        auto& monster = SceneObject::Create("Monster").AddComponent<StandInMonster>();
        monster.transform().position(place);
        monsters->all.push_back(Ref<IMonster>(&monster));
        return monster;
    }
    void Fight(bool fights) {
        if (monsters->all.empty()) Monster({0, 0, 30});
        for (auto& one : monsters->all)
            one.As<StandInMonster>()->knows = fights ? FightState::Fight : FightState::Normal;
        Wait(0.02f);
    }
    static void Stand(Vector3 place) {
        auto& mark = SceneObject::Create("Mark");
        mark.transform().position(place);
        Me().Place(mark.transform());
        Wait(0.1f);
    }
    static Vector3 Walk(Vector2 way, float seconds, bool runs = false) {
        Vector3 from = Me().transform().position();
        Me().StartMove(EInputType::UI);
        Me().Movement(way, EInputType::UI);
        if (runs) Me().StartRun();
        Wait(seconds);
        Vector3 gone = Me().transform().position() - from;
        Me().StopMove();
        Wait(0.3f);
        return gone;
    }
    // After a death: the notice comes, is touched at once, and the player gets up when all is ready.
    static void WakeUp() {
        auto notice = [] { return UIController::Get("DeadPopUI")->viewBase().As<DeadPopUI>(); };
        ASSERT_TRUE(Until([&] { return Top() == "DeadPopUI" && notice(); }, 10));
        notice()->Back();
        Wait(0.5f);
        ASSERT_EQ(Top(), "DeadPopUI") << "too early";
        ASSERT_TRUE(Until([] { return !Me().ContainStation(Station::Death); }, 10));
    }
    static PlayerDamage Blow(float damage) {
        PlayerDamage blow;
        blow.monster = Ref<IMonster>(&SceneObject::Create("Striker").AddComponent<StandInMonster>());
        blow.damage = damage;
        return blow;
    }
};
