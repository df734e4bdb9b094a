/*
 * Checks how one frame is put together: the entry object runs its hook, the Above hooks and the
 * services in a fixed order, and other objects' components follow. It also covers what ends with
 * the entry, how turning the device is told and which layers the masks hold. Hooks, waits and
 * callbacks leave notes, so the order in Told is the order of the frame.
 */
#include "CoreTest.h"
#include "engine/object/Layers.h"
#include "framework/core/run/ScreenOrientationListener.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/core/waits/PredicateCallback.h"
#include "framework/core/waits/QueueRunMethod.h"

namespace {

// Steps after the entry object, as all others do.
struct Watcher : Component {
    void OnFrame() override { Note("others"); }
};

struct Waiter : Object {
    Method Wait(std::string name, AsyncTask first) {
        co_await first;
        Note(name);
    }
};

}  // namespace

TEST_F(CoreTest, ServicesRunInTheirOrderAndOneThatFailsCostsTheOthersNothing) {
    Above::updateSetting = [] { Note("setting"); };
    Above::updateViewStack = [] {
        Note("screens");
        // Thrown after its note in both frames, hence the two faults; what follows in the frame
        // still runs.
        throw std::runtime_error("no top screen");
    };
    Above::updateLevel = [] { Note("level"); };
    SceneObject::Create("watcher").AddComponent<Watcher>();
    entry->OnGameUpdate.Add([] { Note("hook"); });
    auto waiter = New<Waiter>();
    waiter->Wait("wait", Async::WaitforSeconds(0));
    auto clock = New<Clock>(0.01f);
    clock->onComplete.Add([] { Note("clock"); });
    clock->StartTick();
    // The queue runs one call a frame: call1 in the first, call2 in the second.
    QueueRunMethod::EnqueueAction([] { Note("call1"); });
    QueueRunMethod::EnqueueAction([] { Note("call2"); });
    PredicateCallback::GetCallback<PredicateCallback>(
        "id", [] { return true; }, [] { Note("predicate"); }, true);
    TimeHelper::onNewDay.Add([] { Note("day"); });
    Input::SetKey("Escape", true);

    Frames(1);
    // Wait, clock and predicate end in the first frame, and the key and the new day are told once,
    // so the second frame lacks them.
    EXPECT_EQ(Told(), "back hook setting screens wait clock call1 predicate day level others");
    Frames(1);
    EXPECT_EQ(Told(), "hook setting screens call2 level others");
    ASSERT_EQ(faults.size(), 2u);
    EXPECT_EQ(faults[0], "UIController: no top screen");
    Above::updateSetting = Above::updateViewStack = Above::updateLevel = [] {};
}

TEST_F(CoreTest, WhatWasKeptOutlivesScenesAndTheRunEndsWithTheEntry) {
    struct Service : Singleton<Service> {
        ~Service() override { Note("service ends"); }
        int uses = 0;
    };
    Service::Instance().uses = 3;
    // Dispose ends the service, and the next Instance() makes a new one with uses back at 0; that
    // one ends later with the entry.
    Service::Instance().Dispose();
    EXPECT_EQ(Service::Instance().uses, 0);
    EXPECT_EQ(Told(), "service ends");

    EXPECT_EQ(TestEntry::Instance().Get(), entry);
    World::Notify([](Component& component) { component.OnApplicationPause(true); });
    World::Notify([](Component& component) { component.OnApplicationFocus(true); });
    EXPECT_EQ(Told(), "pause continue");

    Above::endUI = [] { Note("screens end"); };
    World::Destroy(entry->sceneObject());
    // Gone at once, while the screens and then the services are seen to end once a frame has run.
    EXPECT_FALSE(TestEntry::Instance());
    Frames(1);
    EXPECT_EQ(Told(), "screens end service ends");
    Above::endUI = [] {};
}

TEST_F(CoreTest, TurningTheDeviceIsToldOnceForEachLandscapeSide) {
    struct Listener : Object {
        void On(ScreenOrientation side) { Note(side == ScreenOrientation::LandscapeLeft ? "left" : "right"); }
    };
    auto listener = New<Listener>();
    EventCenter::Register(Events::ScreenOrientationChange, {listener.Get(), &Listener::On});
    entry->OnGameUpdate.Add([] { ScreenOrientationListener::Instance().CheckScreenOrientation(); });
    for (auto side :
         {ScreenOrientation::LandscapeLeft, ScreenOrientation::LandscapeLeft, ScreenOrientation::Portrait,
          ScreenOrientation::LandscapeLeft, ScreenOrientation::LandscapeRight}) {
        Device::orientation(side);
        Frames(1);
    }
    // Portrait is not told and does not reset the side: left after portrait is still the same
    // side.
    EXPECT_EQ(Told(), "left right");
    Device::orientation(ScreenOrientation::LandscapeLeft);
}

TEST_F(CoreTest, MasksAreMadeOfTheNamedLayers) {
    EXPECT_EQ(MaskLayer::LookPointBlock,
              Layers::Mask({"Player", "Props", "Ground", "Wall", "Door", "Monster", "Default"}));
    EXPECT_EQ(MaskLayer::assPointBlock,
              Layers::Mask({"Player", "Props", "Ground", "Wall", "Door", "Default"}));
    EXPECT_EQ(MaskLayer::obstacal, Layers::Mask({"Ground", "Wall", "Door", "Props", "Default"}));
    EXPECT_EQ(MaskLayer::PlayerShot,
              Layers::Mask({"Monster", "Props", "Ground", "Wall", "Door", "MonsterAttackBall", "Default"}));
    EXPECT_EQ(MaskLayer::door, Layers::Mask({"Door", "TransparentObj"}));
    // Compared with what Find gives for a single layer, where the others are masks.
    EXPECT_EQ(MaskLayer::UnVisiableProps, Layers::Find("UnVisiableProps"));
}
