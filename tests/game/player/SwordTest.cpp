#include "game/player/weapons/WeaponSword.h"

#include <fstream>

#include "PlayerTest.h"
#include "engine/physics/Collider.h"
#include "framework/data/LocalFileMgr.h"

// Counts the blows that it takes.
struct Post : Component, IHurtObject, IAimObject {
    std::vector<Damage> taken;
    Transform& transform() const override { return Component::transform(); }
    Hurtmaterial hurtMaterial() const override { return Hurtmaterial::Wood; }
    Damage& OnHurt(const Ref<ITarget>&, Damage& damage) override {
        taken.push_back(damage);
        return damage;
    }
};

struct SwordTest : PlayerTest {
    Ref<WeaponSword> sword;

    void SetUp() override {
        PlayerTest::SetUp();
        Stand({5, 0, -8});
        sword = Me().currentWeapon.As<WeaponSword>();
        ASSERT_TRUE(sword) << "who begins has one in the hand";
        sword->weaponAttribute.violentAttP = Me().playerAtt.violentAttP = FloatField();  // no luck
    }
    // Before the eyes, so far to the right.
    static Post& Put(float right) {
        auto& object = SceneObject::Create("Post");
        object.transform().position(Me().transform().position() + Vector3{right, 1.4f, 1.15f});
        object.AddComponent<BoxCollider>().size = {0.12f, 1.2f, 0.12f};
        return object.AddComponent<Post>();
    }
    static void Tap(float held = 0.05f) {
        Me().AttackBtnDown();
        Wait(held);
        Me().AttackBtnUp();
    }
    bool Plays(const char* state) const {
        auto next = sword->animator->nextState();
        return (next.length > 0 ? next : sword->animator->currentState()).IsName(state);
    }
};

TEST_F(SwordTest, EachTapHasItsSwing) {
    Fight(true);
    Tap();
    EXPECT_TRUE(Plays("NorAttack0"));
    EXPECT_TRUE(Me().ContainStation(Station::MeleeAttack));
    EXPECT_EQ(Me().strength, Me().maxStrength - 14) << "it is paid for when it begins";
    Tap(0.02f);  // waits for its turn
    Wait(0.15f);
    EXPECT_TRUE(Plays("NorAttack0"));
    EXPECT_EQ(Me().strength, Me().maxStrength - 14);
    Wait(0.2f);
    EXPECT_TRUE(Plays("NorAttack1"));
    Tap(0);
    Wait(0.35f);
    EXPECT_TRUE(Plays("NorAttack2"));
    Tap(0);  // the last one has no next: the chain begins anew
    Wait(0.6f);
    EXPECT_TRUE(Plays("NorAttack0"));
    Wait(1);
    EXPECT_TRUE(Plays("NorIdle"));
    EXPECT_FALSE(Me().ContainStation(Station::MeleeAttack));

    // While the sword comes back, a tap begins anew at once, and nothing of the old chain ends it.
    Tap();
    for (int i = 0; i < 60 && !Plays("AttackEnd"); i++) Wait(1 / 60.0f);
    Tap(0);
    EXPECT_TRUE(Plays("NorAttack0"));
    Wait(0.35f);
    EXPECT_TRUE(Me().ContainStation(Station::MeleeAttack));
    Tap(0);
    Wait(0.15f);
    EXPECT_TRUE(Plays("NorAttack1"));
}

// However late in a swing a tap comes, it goes on with the next one.
TEST_F(SwordTest, ALateTapGoesOnWithTheChain) {
    for (float late : {0.05f, 0.2f, 0.28f}) {
        Tap();
        Wait(late);
        Tap(0.1f);
        Wait(0.05f);
        if (late < 0.1f) Wait(0.2f);
        EXPECT_TRUE(Plays("NorAttack1")) << late;
        Wait(1.2f);
    }
}

TEST_F(SwordTest, WhoHoldsTheButtonAfterASwingChargesTheNext) {
    Post& post = Put(0);
    Me().canCharge = true;
    Tap();
    Wait(0.1f);
    Tap(2.2f);
    Wait(0.5f);
    ASSERT_EQ(post.taken.size(), 2u);
    EXPECT_NEAR(post.taken[1].damage, 53, 1.1f) << "the second one full";
    Wait(1);
    Tap();
    Wait(0.05f);
    Tap(0.7f);
    Wait(0.5f);
    ASSERT_EQ(post.taken.size(), 4u);
    EXPECT_NEAR(post.taken[3].damage, 28, 1.5f) << "it counts from the press";
}

TEST_F(SwordTest, ASwingHitsEverythingOnItsWayOnce) {
    Post &left = Put(-0.35f), &right = Put(0.25f);
    Post& behind = Put(0);
    behind.transform().position(Me().transform().position() + Vector3{0, 1.4f, -1});
    int hits = 0;
    EventCenter::Register(Events::HitMonster, [&](bool, const Ref<IMonsterPart>&) { hits++; });
    Tap();
    Wait(1);
    ASSERT_EQ(left.taken.size(), 1u);
    ASSERT_EQ(right.taken.size(), 1u);
    EXPECT_EQ(behind.taken.size(), 0u);
    EXPECT_EQ(hits, 2);
    EXPECT_EQ(left.taken[0].damage, 22) << "the player's own strength and the sword's";
    EXPECT_EQ(left.taken[0].weapon, WeaponType::MeleeWeapon);
    EXPECT_NEAR(left.taken[0].hitPoint.z, left.transform().position().z, 0.2f);
    Tap();
    Wait(1);
    EXPECT_EQ(left.taken.size(), 2u);
}

TEST_F(SwordTest, AHeldBackBlowGetsStronger) {
    Post& post = Put(0);
    struct Case {
        bool learned;
        float held, damage;
    };
    for (auto& [learned, held, damage] :
         {Case{true, 0.2f, 22}, Case{false, 1.8f, 22}, Case{true, 1, 38}, Case{true, 1.8f, 53}}) {
        post.taken.clear();
        Me().canCharge = learned;
        Tap(held);
        Wait(1.2f);
        ASSERT_EQ(post.taken.size(), 1u) << held;
        EXPECT_NEAR(post.taken[0].damage, damage, 1.1f) << held;
    }
}

TEST_F(SwordTest, TheWeakSwingSlowlyAndForNothing) {
    Fight(true);
    Me().ChangeStrength(-1000);
    ASSERT_TRUE(Me().ContainStation(Station::Weak));
    float left = Me().strength;
    Tap(0.01f);
    EXPECT_GE(Me().strength, left);
    EXPECT_EQ(sword->animator->GetFloat("AttSpped"), 0.5f);
}

TEST_F(SwordTest, ADodgeAndAChangeEndAChainAtOnce) {
    for (bool dodges : {true, false}) {
        Fight(false), Fight(true);
        Post& post = Put(0);
        Tap();
        Wait(0.08f);
        dodges ? Me().Dodge() : Me().WeaponQuickChange();
        EXPECT_FALSE(Me().ContainStation(Station::MeleeAttack));
        EXPECT_NEAR(Me().strength, Me().maxStrength - 14 - (dodges ? 28 : 0), 2)
            << "what was broken off costs as much";
        Wait(0.3f);
        EXPECT_TRUE(post.taken.empty());
        World::Destroy(post.sceneObject());
        Stand({5, 0, -8});
    }
}

TEST_F(SwordTest, WhileTheHandHoldsSomethingElseItStrikesNothing) {
    Fight(true);
    for (bool pressedBefore : {true, false}) {
        if (pressedBefore) Me().AttackBtnDown();
        Me().UsePill();
        Wait(0.5f);
        if (!pressedBefore) Me().AttackBtnDown();
        Me().AttackBtnUp();
        EXPECT_EQ(Me().strength, Me().maxStrength);
        Wait(1.6f);
        EXPECT_TRUE(Plays("TakeOut"));
        EXPECT_FALSE(Me().ContainStation(Station::MeleeAttack));
    }
}

TEST_F(SwordTest, ASwordPutAwayInARunComesBackToWhoStands) {
    Me().StartMove(EInputType::UI);
    Me().Movement({0, 1}, EInputType::UI);
    Me().StartRun();
    Wait(0.5f);
    EXPECT_TRUE(Plays("Run"));
    Me().WeaponQuickChange();
    Me().StopMove();
    Me().WeaponQuickChange();
    Wait(1);
    EXPECT_TRUE(Plays("NorIdle"));
}

TEST_F(SwordTest, TheHandStandsStillWithTheGame) {
    EventCenter::Dispatch(Events::GamePause, true);
    TimeHelper::Pause();
    Vector3 before = sword->firePoint->position();
    Wait(0.5f);
    EXPECT_EQ(sword->firePoint->position(), before);
    TimeHelper::Continue();
    EventCenter::Dispatch(Events::GamePause, false);
    Wait(0.5f);
    EXPECT_NE(sword->firePoint->position(), before);
}

TEST_F(SwordTest, TheFirstLookAtAWeaponEndsAndIsKept) {
    std::ofstream(folder / "First.animator") << R"({"layers": [{"name": "Hand", "states": {
        "NorIdle": "Clips/Hands/Still.clip",
        "FirstGet": {"clip": "Clips/Hands/Still.clip", "next": [{"to": "NorIdle", "at": 1}],
                     "behaviours": [{"class": "WeaponAnimStateEvent", "stateName": "FirstGet", "exitEvent": true}]}}}]})";
    sword->animator->controller =
        AnimatorController::Load("First.animator", folder / "First.animator").As<AnimatorController>();
    sword->firstGetAnim = true;
    sword->TakeBack();
    sword->TakeOut();
    Wait(0.5f);
    EXPECT_TRUE(Me().ContainStation(Station::Story));
    Wait(0.7f);
    EXPECT_FALSE(Me().ContainStation(Station::Story));
    EXPECT_FALSE(Me().ContainStation(Station::WeaponChanging));
    EXPECT_TRUE(LocalFileMgr::ContainKey("FirstGetAnim23001"));
    sword->TakeBack();
    sword->TakeOut();
    EXPECT_FALSE(Me().ContainStation(Station::Story)) << "once ever";
}
