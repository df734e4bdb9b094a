/*
 * Starts the sample yard and lets a test put a prop's creator into it, enter it and bring it back
 * from its save. Place leaves the creator inactive, so that a test can still set its fields; Enter
 * then activates it and waits until its props are reported. Continue goes through the same two
 * steps with a second creator that takes over the settings of the first. All entries go through
 * the one node pinned here.
 */
#pragma once

#include "../GameTest.h"
#include "../StandInMonster.h"
#include "framework/core/events/EventKeys.h"
#include "framework/kit/KitClasses.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"
#include "game/player/PlayerClasses.h"
#include "game/progression/BagManager.h"
#include "game/progression/ProgressionClasses.h"
#include "game/props/LookPoint.h"
#include "game/props/PropsClasses.h"
#include "game/props/PropsCtrl.h"
#include "game/props/doors/Doors.h"
#include "game/props/finds/DropCtrl.h"
#include "game/props/finds/ItemProps.h"
#include "game/samples/PlayerSample.h"
#include "game/screens/ScreensClasses.h"

// Things around the player of the sample yard, placed by creators as a level does it.
struct PropsTest : GameTest {
    Pin<PropsCtrl> things = New<PropsCtrl>();
    Pin<DropCtrl> drops = New<DropCtrl>();
    Pin<TaskNode> node = New<TaskNode>();

    void SetUp() override {
        Run("PlayerSample", {AddKitClasses, AddScreenClasses, AddProgressionClasses, AddPlayerClasses,
                             AddPropsClasses, Samples::AddPlayerSample});
        ASSERT_TRUE(Until([] { return Player::player && Top() == "GameUI"; }, 10));
        BattleController::ctrlProcedure()->AppendCtrl(things);
        BattleController::ctrlProcedure()->AppendCtrl(drops);
        node->id = 1;
        Frames(20);
    }

    // Not there yet: the test says more of it, then Enter.
    static PropsCreator& Place(int id, const std::string& model, Vector3 at = {0, 0, 0}) {
        auto& object = SceneObject::Create("Creator" + std::to_string(id), nullptr, false);
        object.transform().position(at);
        auto& creator = object.AddComponent<PropsCreator>();
        creator.id = id;
        creator.modelName = {model};
        return creator;
    }
    template <class T = PropsBase>
    T& Enter(PropsCreator& creator, EnterNodeType type = EnterNodeType::Restart) {
        creator.sceneObject().SetActive(true);
        // Only these two types begin a battle; with any other the creator goes straight to the
        // node.
        if (type == EnterNodeType::Restart || type == EnterNodeType::FromSave) creator.OnEnterBattle(type);
        bool isThere = false;
        creator.OnNodeEnter(
            Ref<TaskNode>(node), [&](auto&) { isThere = true; }, type);
        EXPECT_TRUE(Until([&] { return isThere; }, 3));
        Frames(1);
        // A cast to a reference throws when the creator has made something else than T, so a wrong
        // T fails here.
        return dynamic_cast<T&>(*creator.props);
    }
    // Saved, ended and placed anew, as after a restart.
    template <class T = PropsBase>
    T& Continue(PropsCreator& creator) {
        // Saved while the first still lives; it is destroyed before the second is entered. The
        // caller's reference is dead afterwards: go on with the returned props.
        creator.Save();
        auto& again = Place(creator.id, creator.modelName.name, creator.transform().position());
        again.formerId = creator.formerId;
        again.initLogical = creator.initLogical;
        again.eventRecivers = creator.eventRecivers;
        again.saveFileName = creator.saveFileName;
        again._unloadNodes = creator._unloadNodes;
        again.unloadUnDestroy = creator.unloadUnDestroy;
        World::DestroyNow(creator.sceneObject());
        return Enter<T>(again, EnterNodeType::FromSave);
    }
};
