#include "MonsterTest.h"
#include "engine/asset/Template.h"
#include "engine/render/MeshRenderer.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/kit/EffectBase.h"
#include "game/data/DataMgr.h"
#include "game/monsters/SenseCtrl.h"
#include "game/monsters/skills/Hazards.h"
#include "game/monsters/skills/KindSkills.h"
#include "game/monsters/skills/SkillGroup.h"
#include "game/monsters/skills/SkillList.h"
#include "game/monsters/skills/TransfromPassive.h"

namespace {

// A monster that looks north along a free lane, fights, and does only what it is told.
struct SkillsTest : MonsterTest {
    Vector3 place{-5, 0, 4};
    float heading = 0;         // it looks north there, or south from the other end of the lane
    std::vector<float> blows;  // that the player took
    Callback<int, const PlayerDamage&> record = [this](int, const PlayerDamage& blow) {
        blows.push_back(blow.damage);
    };

    void SetUp() override {
        MonsterTest::SetUp();
        EventCenter::Register(Events::OnPlayerHurt, record);
        faults.clear();
    }
    void TearDown() override {
        EventCenter::UnRegister(Events::OnPlayerHurt, record);
        MonsterTest::TearDown();
    }

    AttackMonster& Fighter(const std::string& kind) {
        Stand({5, 0, -9});
        auto& monster = Call(kind + " -5 4");
        Tell(monster);
        Wait(1);  // until it no longer turns to what it noticed
        Tell(monster);
        return monster;
    }
    void Tell(AttackMonster& monster) {
        monster.SwitchFightState(FightState::Fight, false);
        monster.SwitchStation({});
        monster.SwitchBehaviorTree("Idle");
        monster.navMoveCtrl()->StopMove();
        monster.tili = 1000;
        monster.senses->missPlayerTime = -1000;
    }
    // The player stands so far from it, so many degrees to its right.
    void Before(AttackMonster& monster, float metres, float aside = 0) {
        monster.FlashToPoint(place);
        monster.transform().eulerAngles({0, heading, 0});
        Stand(place + Quaternion::Euler({0, heading + aside, 0}) * Vector3::forward * metres,
              heading + 180 + aside);
        Me().FillUp();
        Wait(0.25f);  // its eyes look only now and then
        monster.transform().eulerAngles({0, heading, 0});
    }
    static Pin<MonsterSkill> Find(AttackMonster& monster, const std::string& name) {
        for (auto& skill : monster.skillCtrl()->allSkill())
            if (skill->name() == name) return skill.As<MonsterSkill>();
        return {};
    }
    bool Release(AttackMonster& monster, const Pin<MonsterSkill>& skill) {
        for (float metres : {1.0f, 1.4f, 2.2f, 3.5f, 5.0f, 6.5f, 8.5f, 10.0f})
            for (float aside : {0.0f, 110.0f}) {
                if (aside > 0 && metres > 3) continue;
                monster.skillCtrl()->ResetSkillCD();
                Ctrl().heavyBlowAt = -100;
                Before(monster, metres, aside);
                if (skill.As<StrikeSkill>() && !skill->isWanted()) continue;
                if (monster.skillCtrl()->TryRelease(skill.As<IActiveSkill>())) return true;
            }
        return false;
    }
    static void Crouch(bool crouches) {
        if (Me().isSquat != crouches) Me().StandOrSquat();
    }
    // The lane is no longer than ten metres.
    static std::set<float> EndsOfItsRange(const MonsterSkill& skill) {
        if (auto* leap = dynamic_cast<const JumpSkill*>(&skill))
            return {leap->minWantedDistance, std::min(leap->maxWantedDistance, 10.0f)};
        auto& sent = dynamic_cast<const RemoteAttack&>(skill);
        return {std::max(sent.minDistance, 2.5f), std::min(sent.minReleaseDistance, 10.0f)};
    }
    // A cage hurts only who leaves it.
    bool MeetsHim(const MonsterSkill& skill) {
        auto cage = World::FindComponent<CL2PrisonCenter>();
        if (dynamic_cast<const MS::GL2RedLinePrison*>(&skill) && cage && blows.empty())
            Stand(cage->transform().TransformPoint({0, 0, 1.5f}) * Vector3{1, 0, 1});
        return !blows.empty();
    }
    // What a skill must never leave behind, however it ended.
    void ExpectNothingLeft(AttackMonster& monster, const MonsterSkill& skill) {
        EXPECT_EQ(int(monster.station()), 0) << skill.name();
        EXPECT_FALSE(Me().ContainStation(PlayerStation::DragMove)) << skill.name();
        for (auto& prop : skill.props) {
            auto* part = monster.transform().Find(prop.part);
            ASSERT_TRUE(part) << skill.name() << " " << prop.part;
            EXPECT_EQ(part->sceneObject().activeSelf(), prop.gone) << skill.name() << " " << prop.part;
        }
        auto* puppet = monster.transform().Find("Puppet");
        EXPECT_TRUE(puppet && puppet->sceneObject().activeSelf()) << skill.name();
        if (auto hook = monster.sceneObject().GetComponentInChildren<BNCWeapon>(true)) {
            EXPECT_EQ(hook->fireState, FireState::None) << skill.name();
        }
    }
};

// How far ahead of it the arms are, or the head of who has none, with all that they hold.
float LimbsReach(AttackMonster& monster) {
    float reach = 0;
    for (auto* path : {"Puppet/Body/ArmLeft", "Puppet/Body/ArmRight", "Puppet/Body/Head"}) {
        if (reach > 0 && path == std::string("Puppet/Body/Head")) break;
        for (auto& part :
             monster.transform().Find(path)->sceneObject().GetComponentsInChildren<MeshRenderer>()) {
            Bounds box = part->mesh ? part->mesh->bounds() : Bounds{};
            for (int corner = 0; corner < 8; corner++) {
                Vector3 at{corner & 1 ? box.Max().x : box.Min().x, corner & 2 ? box.Max().y : box.Min().y,
                           corner & 4 ? box.Max().z : box.Min().z};
                at = monster.transform().InverseTransformPoint(part->transform().TransformPoint(at));
                reach = std::max(reach, at.z);
            }
        }
    }
    return reach;
}
// What strikes the player is before his eyes, and not a face that hides it.
void ExpectBeforeHisEyes(AttackMonster& monster, const MonsterSkill& skill) {
    Transform& eyes = *Player::player->cameraRoot;
    bool seen = false;
    for (auto* path : {"Puppet/Body/ArmLeft", "Puppet/Body/ArmRight", "Puppet/Body/Head"})
        for (auto& part :
             monster.transform().Find(path)->sceneObject().GetComponentsInChildren<MeshRenderer>()) {
            Vector3 at = part->mesh ? part->mesh->bounds().center : Vector3{};
            at = eyes.InverseTransformPoint(part->transform().TransformPoint(at));
            seen = seen || (at.z > 0 && std::abs(at.y) < at.z * 0.5f && std::abs(at.x) < at.z * 0.9f);
        }
    EXPECT_TRUE(seen) << skill.name();
    Vector3 face = monster.transform().Find("Puppet/Body/Head")->position() - eyes.position();
    EXPECT_GT(face.Length(), 0.7f) << skill.name();
}
float BoxReach(AttackMonster& monster, const Bounds& box) {
    return monster.transform().InverseTransformPoint(monster.GetPoint(0).TransformPoint(box.Max())).z;
}

// Twins of the same name share what they do, so one run for each list is enough; the others are only copied.
TEST_F(SkillsTest, EveryKindCanDoAllThatItHasAndLeavesNothingBehind) {
    std::set<std::string> names;
    for (auto& kind : Kinds()) {
        auto& monster = Fighter(kind);
        auto skills = monster.skillCtrl()->allSkill();
        EXPECT_GE(skills.size(), 2u) << kind;
        for (auto& each : skills) {
            if (!names.insert(each->name()).second) continue;
            auto skill = each.As<MonsterSkill>();
            if (!skill) continue;  // a passive one
            EXPECT_TRUE(skill->dbData) << skill->name();
            for (bool broken : {false, true}) {
                Tell(monster);
                ASSERT_TRUE(Release(monster, skill)) << skill->name();
                if (broken) {
                    Wait(0.9f);
                    monster.BreakAction();
                }
                ASSERT_TRUE(Within(12, [&] { return !monster.skillCtrl()->isBusy(); })) << skill->name();
                monster.SwitchBehaviorTree("Idle");
                ASSERT_TRUE(Within(3, [&] { return int(monster.station()) == 0; })) << skill->name();
                ExpectNothingLeft(monster, *skill);
            }
        }
        monster.editorData.creator->DestroyMonster();
        Wait(0.1f);
    }
    EXPECT_GT(names.size(), 100u);
    EXPECT_EQ(faults, std::vector<std::string>());
}

// Each event of the clip is a blow with a number of its own, and reaches only who still stands there.
TEST_F(SkillsTest, BlowsFallWithTheClip) {
    auto& monster = Fighter("WaterMonkey");
    auto hit = Find(monster, "WM3Hit");
    float att = monster.data().att;
    Before(monster, 4);
    ASSERT_TRUE(monster.skillCtrl()->TryRelease(hit.As<IActiveSkill>()));
    ASSERT_TRUE(Within(5, [&] { return monster.ContainStation(MonsterStation::Attack); })) << "it has run up";
    EXPECT_LE(monster.toPlayerDistance(), hit.As<RunMeleeAttack>()->maxRunDistance + 0.2f);
    Wait(0.6f);
    EXPECT_TRUE(blows.empty()) << "what comes is seen for more than half a second";
    ASSERT_TRUE(Within(1, [&] { return blows.size() == 1; }));
    ASSERT_TRUE(Within(1, [&] { return blows.size() == 2; }));
    Stand(monster.transform().position() - monster.transform().forward() * 1.5f);
    Wait(2);
    ASSERT_EQ(blows.size(), 2u) << "he has left";
    EXPECT_NEAR(blows[0], att * 0.7f, 0.01f);
    EXPECT_NEAR(hit->GetDamage(2).damage, att * 1.1f, 0.01f);
    EXPECT_NEAR(hit->GetDamage(9).damage, att * 1.1f, 0.01f) << "the last one counts on";
    EXPECT_LT(monster.tili, 1000) << "a miss costs stamina";
}

// The limbs as they are at the moment of each blow, against the box that decides. A hand's breadth in which
// nothing is seen may hit, for the player is wider than the point that counts.
TEST_F(SkillsTest, WhatIsSeenToHitHits) {
    int seen = 0;
    for (auto& kind : Kinds()) {
        auto& monster = Fighter(kind);
        for (auto& each : monster.skillCtrl()->allSkill()) {
            auto skill = each.As<StrikeSkill>();
            if (!skill || skill->isRadiusDamage || skill->damagePoint != 0) continue;
            int blow = 0;
            Callback<const AnimationEvent&, int> look = [&](const AnimationEvent& event, int index) {
                if (event.clip != skill->animation[0].animation) return;
                float reach = LimbsReach(monster), far = BoxReach(monster, skill->BoundsOf(index));
                EXPECT_GT(far, reach) << skill->name() << " " << index;
                EXPECT_LT(far, std::max(reach + 0.8f, 1.5f)) << skill->name() << " " << index;
                blow++, seen++;
            };
            monster.onAnimationCallback.Add(look);
            Tell(monster);
            monster.PlayAnimation(skill->animation[0].animation);
            Wait(3.7f);
            monster.onAnimationCallback.Remove(look);
            EXPECT_GT(blow, 0) << skill->name();
        }
        monster.editorData.creator->DestroyMonster();
        Wait(0.1f);
    }
    EXPECT_GT(seen, 40);
}

// Who plays without sound sees a great one's blow come: for the last four tenths of a second before it, a
// hand is elsewhere in the picture than while it only stands there. Nearer or farther isn't seen from ahead.
TEST_F(SkillsTest, BlowsOfGreatOnesDontLookLikeStanding) {
    int seen = 0;
    for (auto& kind : Kinds()) {
        auto& monster = Fighter(kind);
        auto hand = [&](const char* side) {
            auto* at = monster.transform().Find("Puppet/Body/" + std::string(side) + "/Forearm/Hand");
            Vector3 place = monster.transform().InverseTransformPoint(at->position());
            return Vector2{place.x, place.y};
        };
        for (auto& each : monster.skillCtrl()->allSkill()) {
            auto skill = each.As<StrikeSkill>();
            if (!monster.isGreat() || !skill || skill.As<MS::KFMShuaiWei>()) continue;
            Tell(monster);
            Wait(1);
            Vector2 left = hand("ArmLeft"), right = hand("ArmRight");
            std::vector<float> moved;  // in each frame
            bool falls = false;
            Callback<const AnimationEvent&, int> look = [&](const AnimationEvent& event, int) {
                falls = falls || event.clip == skill->animation[0].animation;
            };
            monster.onAnimationCallback.Add(look);
            monster.PlayAnimation(skill->animation[0].animation);
            ASSERT_TRUE(Within(3, [&] {
                moved.push_back(
                    std::max((hand("ArmLeft") - left).Length(), (hand("ArmRight") - right).Length()));
                return falls;
            })) << skill->name();
            monster.onAnimationCallback.Remove(look);
            ASSERT_GT(moved.size(), 12u) << skill->name();
            EXPECT_GT(moved[moved.size() - 12], 0.4f) << kind << " " << skill->name();
            seen++;
            Wait(3);
        }
        monster.editorData.creator->DestroyMonster();
        Wait(0.1f);
    }
    EXPECT_GT(seen, 20);
}

// Who stays where he is when it begins is hit, at least once, and sees by what. To crouch doesn't help.
TEST_F(SkillsTest, WhoStandsStillIsHit) {
    for (auto& kind : Kinds()) {
        heading = 180 - heading;
        place.z = heading > 0 ? 14 : 4;
        auto& monster = Fighter(kind);
        for (auto& each : std::vector(monster.skillCtrl()->allSkill()))
            for (bool crouches : {false, true}) {
                auto skill = each.As<StrikeSkill>();
                if (!skill) continue;
                Tell(monster);
                Crouch(crouches);
                ASSERT_TRUE(Release(monster, skill)) << skill->name();
                blows.clear();
                // That one is for who stands behind it.
                bool faces = !crouches && !skill.As<MS::KFMShuaiWei>();
                Callback<const AnimationEvent&, int> look = [&](const AnimationEvent& event, int index) {
                    if (faces && index == 0 && event.clip == skill->animation[0].animation)
                        ExpectBeforeHisEyes(monster, *skill);
                };
                monster.onAnimationCallback.Add(look);
                Within(12, [&] { return !monster.skillCtrl()->isBusy(); });
                monster.onAnimationCallback.Remove(look);
                EXPECT_FALSE(blows.empty()) << kind << " " << skill->name() << " from "
                                            << monster.toPlayerDistance() << (crouches ? ", crouched" : "");
            }
        monster.editorData.creator->DestroyMonster();
        Wait(0.1f);
    }
}

// Who steps up to it in the middle of its blow, or into its leap, still looks at its face, and not into its
// head or its belly.
TEST_F(SkillsTest, WhoStepsUpToItSeesItsFace) {
    for (auto& kind : Kinds()) {
        auto& monster = Fighter(kind);
        for (auto& each : std::vector(monster.skillCtrl()->allSkill())) {
            auto skill = each.As<MonsterSkill>();
            if (!(each.As<StrikeSkill>() || each.As<JumpSkill>()) || each.As<MS::KFMShuaiWei>()) continue;
            Tell(monster);
            ASSERT_TRUE(Release(monster, skill)) << skill->name();
            Me().StartMove(EInputType::UI);
            Me().Movement({0, 1}, EInputType::UI);
            float nearest = 10;
            Within(12, [&] {
                for (auto part : {MonsterPartType::Head, MonsterPartType::Body}) {
                    Vector3 at = monster.FindPart(part)->transform().position();
                    nearest = std::min(nearest, (at - Me().cameraRoot->position()).Length());
                }
                return !monster.skillCtrl()->isBusy();
            });
            Me().StopMove();
            EXPECT_GT(nearest, 0.7f) << kind << " " << skill->name();
        }
        monster.editorData.creator->DestroyMonster();
        Wait(0.1f);
    }
}

// All that is worth something and reaches farther than an arm, from its nearest and its farthest: it meets
// who stays where he is, also when he crouches.
TEST_F(SkillsTest, WhatComesFromAfarMeetsWhomItIsMeantFor) {
    std::set<std::string> tried;
    for (auto& kind : Kinds()) {
        auto& monster = Fighter(kind);
        for (auto& each : std::vector(monster.skillCtrl()->allSkill())) {
            auto skill = each.As<MonsterSkill>();
            if (!skill || skill.As<StrikeSkill>() || skill->GetDamage(0).damage <= 0) continue;
            if (!tried.insert(skill->name()).second) continue;
            for (bool crouches : {false, true})
                for (float metres : EndsOfItsRange(*skill)) {
                    SCOPED_TRACE(kind + " " + skill->name() + " from " + std::to_string(metres) +
                                 (crouches ? ", crouched" : ""));
                    Tell(monster);
                    monster.skillCtrl()->ResetSkillCD();
                    Crouch(crouches);
                    Before(monster, metres);
                    blows.clear();
                    ASSERT_TRUE(monster.skillCtrl()->TryRelease(skill.As<IActiveSkill>()));
                    EXPECT_TRUE(Within(12, [&] { return MeetsHim(*skill); }));
                    ASSERT_TRUE(Within(12, [&] { return !monster.skillCtrl()->isBusy(); }));
                    Wait(1);  // the rest of it
                }
        }
        monster.editorData.creator->DestroyMonster();
        Wait(0.1f);
    }
    EXPECT_GT(tried.size(), 15u);
}

// Who is unhurt survives any two blows, of everybody as strong as he ever is, and of whatever he becomes.
TEST_F(SkillsTest, NoBlowTakesHalfALife) {
    auto& worths = DataMgr::Instance().GetSqlService<MonsterSkillData>();
    int counted = 0;
    for (auto& strength : DataMgr::Instance().GetSqlService<MonsterData>().tableList()) {
        std::set<std::string> bodies{strength.prefab};
        for (auto& skill : SkillList::Of({strength.prefab}))
            if (auto change = skill.As<TransfromPassive>())
                for (auto& form : change->transModelName)
                    if (form.level.empty()) bodies.insert(form.model.name);
        for (auto& body : bodies)
            for (auto& skill : SkillList::Of({body})) {
                auto worth = worths.WhereID(skill->KeyId());
                ASSERT_TRUE(worth) << body << " " << skill->name();
                for (float factor : ExtendUtil::ToFloatArray(worth->damage, '_')) {
                    EXPECT_LT(strength.att * factor, Me().maxHp / 2)
                        << strength.ID << ", " << body << " " << skill->name();
                    counted++;
                }
            }
    }
    EXPECT_GT(counted, 300);
}

// Whoever is taught to heed the gong has time to, and reason.
TEST_F(SkillsTest, HeavyBlowsAreAnnouncedAndWorthIt) {
    int found = 0;
    for (std::string kind : {"ManBody", "WomanBody", "QingBody", "WalkTeapot", "EliteQingBody", "GhostLiu"}) {
        auto& monster = Fighter(kind);
        float light = 0, heavy = 0;
        for (auto& each : std::vector(monster.skillCtrl()->allSkill())) {
            auto skill = each.As<StrikeSkill>();
            if (!skill) continue;
            float& worst = skill->isHeavy ? heavy : light;
            for (int blow = 0; blow < 3; blow++) worst = std::max(worst, skill->GetDamage(blow).damage);
            if (!skill->isHeavy) continue;
            found++;
            Tell(monster);
            ASSERT_TRUE(Release(monster, skill)) << skill->name();
            auto flares = [&] {
                return bool(monster.eye->sceneObject().GetComponentInChildren<TimeEffect>());
            };
            ASSERT_TRUE(Within(3, flares)) << skill->name();
            blows.clear();
            Wait(0.6f);
            EXPECT_TRUE(blows.empty()) << skill->name() << " leaves no time";
            EXPECT_TRUE(Within(1, [&] { return !blows.empty(); })) << skill->name();
        }
        EXPECT_GE(heavy, light * 1.3f) << kind;
        monster.editorData.creator->DestroyMonster();
        Wait(1);
    }
    EXPECT_EQ(found, 6);
}

TEST_F(SkillsTest, SkillsOfAGroupShareTheirCooldownAndChanceChooses) {
    auto& monster = Fighter("ManBody");
    auto claw = Find(monster, "MBClaw"), slash = Find(monster, "MBSlash");
    ASSERT_TRUE(claw && slash && claw->skillGroup && claw->skillGroup == slash->skillGroup);
    Before(monster, 5);
    auto& group = *claw->skillGroup;
    std::set<int> chosen;
    for (int i = 0; i < 40; i++) {
        group.targetIndex = -1;
        group.RefreshTargetSkill(monster);
        chosen.insert(group.targetIndex);
        EXPECT_NE(claw->isSkillGroup(), slash->isSkillGroup());
    }
    EXPECT_EQ(chosen, (std::set<int>{0, 1}));
    group.targetIndex = 0;
    claw.As<RunMeleeAttack>()->maxWantDistance = 1.5f;
    Before(monster, 1.2f);  // too near to run up
    group.RefreshTargetSkill(monster);
    EXPECT_TRUE(slash->isSkillGroup());

    ASSERT_TRUE(monster.skillCtrl()->TryRelease(slash.As<IActiveSkill>()));
    ASSERT_TRUE(Within(5, [&] { return slash->station() == SkillStation::CD; }));
    EXPECT_TRUE(claw->isInCd());
    EXPECT_FALSE(claw->isWanted());
    slash->dbData->Pmostercd0 = 0;
    slash->TryClearCd();
    EXPECT_TRUE(claw->isInCd());
    slash->dbData->Pmostercd0 = 1;
    slash->TryClearCd();
    EXPECT_FALSE(claw->isInCd());
}

TEST_F(SkillsTest, ProjectilesEndWhereTheyMeetSomething) {
    auto& monster = Fighter("EliteWaterMonkey");
    auto skill = Find(monster, "EWMThrowHit");
    auto& sender = dynamic_cast<IRemoteSkill&>(*skill);
    auto throwAt = [&](Vector3 from, Vector3 to) -> FlyingObject& {
        auto object = ObjectPool::GetPool("Monster/EliteWaterMonkey/Throw.prefab", {})->GetObjectNow({});
        auto& water = *object->GetComponent<FlyingObject>();
        water.Launch(from, to - from, sender);
        return water;
    };
    Before(monster, 7);
    auto& first = throwAt(place + Vector3{0, 1, 1}, Me().CenterPostion());
    ASSERT_TRUE(Within(2, [&] { return !first.isFire; }));
    EXPECT_EQ(blows.size(), 1u);

    auto& second = throwAt({-5, 1, 3}, {-5, 1, -3});  // into the wall
    ASSERT_TRUE(Within(1, [&] { return !second.isFire; }));
    EXPECT_NEAR(second.transform().position().z, 0, 0.6f);

    auto& third = throwAt({-5, 3, 3}, {-5, 30, 3});
    Wait(1);
    EXPECT_TRUE(third.isFire);
    monster.editorData.creator->RunLogical({RunLogicalName::Dead});
    Wait(0.1f);
    EXPECT_FALSE(third.isFire) << "nobody is there any more to throw it";
    EXPECT_EQ(blows.size(), 1u);
}

TEST_F(SkillsTest, WhatFollowsThePlayerCanBeCutDown) {
    auto& monster = Fighter("GhostLiu2");
    Before(monster, 9);
    auto& sender = dynamic_cast<IRemoteSkill&>(*Find(monster, "GL2CreatResentment"));
    auto object = ObjectPool::GetPool("Monster/GhostLiu2/YuanQi.prefab", {})->GetObjectNow({});
    auto& grudge = *object->GetComponent<YuanQi>();
    grudge.Launch(place + Vector3{0, 2, 0}, Player::player, {}, sender);
    Wait(0.5f);
    float far = (grudge.transform().position() - Me().CenterPostion()).Length();
    Stand(place + Vector3{3, 0, 5});
    Wait(1);
    EXPECT_LT((grudge.transform().position() - Me().CenterPostion()).Length(), far);
    RaycastHit hit;
    Vector3 eye = grudge.transform().position() + Vector3{0, 0, 2};
    ASSERT_TRUE(Physics::Raycast({eye, {0, 0, -1}}, 3, hit, MaskLayer::PlayerShot)) << "shots meet it";
    EXPECT_EQ(&hit.collider->sceneObject(), &*object);
    Damage none, cut;
    cut.damage = 5;
    grudge.OnHurt({}, none);
    EXPECT_EQ(grudge.currShotCount, 0);
    for (int i = 1; i <= 3; i++) {
        EXPECT_TRUE(grudge.isFire);
        grudge.OnHurt({}, cut);
        Wait(0.2f);
        if (i < 3) {
            EXPECT_NEAR(grudge.transform().localScale().x, std::pow(0.5f, i), 0.01f);
        }
    }
    EXPECT_FALSE(grudge.isFire);
    EXPECT_TRUE(blows.empty());
}

TEST_F(SkillsTest, TheHookDragsWhomItCatchesAndLetsGo) {
    auto& monster = Fighter("BlackNoCommon");
    auto hook = Find(monster, "BNCHookLa");
    Before(monster, 6);
    ASSERT_TRUE(monster.skillCtrl()->TryRelease(hook.As<IActiveSkill>()));
    Wait(0.7f);
    EXPECT_TRUE(blows.empty());
    ASSERT_TRUE(Within(2, [&] { return Me().ContainStation(PlayerStation::DragMove); }));
    ASSERT_TRUE(Within(2, [&] { return !Me().ContainStation(PlayerStation::DragMove); }));
    EXPECT_LT((Me().transform().position() - monster.transform().position()).Length(), 3.5f);
    EXPECT_EQ(blows.size(), 1u);

    // The monster goes while it holds him.
    ASSERT_TRUE(Within(5, [&] { return !monster.skillCtrl()->isBusy(); }));
    monster.skillCtrl()->ResetSkillCD();
    Tell(monster);
    Before(monster, 6);
    ASSERT_TRUE(monster.skillCtrl()->TryRelease(hook.As<IActiveSkill>()));
    ASSERT_TRUE(Within(3, [&] { return Me().ContainStation(PlayerStation::DragMove); }));
    monster.editorData.creator->DestroyMonster();
    Wait(0.1f);
    EXPECT_FALSE(Me().ContainStation(PlayerStation::DragMove));
}

// What stands around some of them while they strike: a jet, a jolt of the ground, an umbrella.
TEST_F(SkillsTest, WhatStrikesBesideTheBlow) {
    auto& ape = Fighter("EliteWaterMonkey");
    Before(ape, 6);
    ASSERT_TRUE(ape.skillCtrl()->TryRelease(Find(ape, "EWMPenWater").As<IActiveSkill>()));
    Wait(1.3f);
    Stand(ape.transform().position() + ape.transform().forward() * 1.4f);
    blows.clear();
    Wait(0.7f);
    EXPECT_GE(std::count(blows.begin(), blows.end(), 3.0f), 2) << "he stands in the jet";
    Wait(2);
    blows.clear();
    Wait(0.7f);
    EXPECT_EQ(std::count(blows.begin(), blows.end(), 3.0f), 0) << "it has run dry";
    ape.editorData.creator->DestroyMonster();

    auto& butcher = Fighter("KillFishMan");
    Before(butcher, 2.2f);
    ASSERT_TRUE(butcher.skillCtrl()->TryRelease(Find(butcher, "KFMFishXPi").As<IActiveSkill>()));
    Wait(0.8f);
    float before = (Me().transform().position() - butcher.transform().position()).Length();
    Wait(1);
    EXPECT_GT((Me().transform().position() - butcher.transform().position()).Length(), before + 1);
    butcher.editorData.creator->DestroyMonster();

    auto& white = Fighter("WhiteNoCommon");
    white.transform().Find("Puppet/Shield")->sceneObject().SetActive(true);
    Wait(0.1f);
    RaycastHit hit;
    Vector3 ahead = white.transform().forward(), from = white.targetPoint() + ahead * 3;
    ASSERT_TRUE(Physics::Raycast({from, -ahead}, 5, hit, MaskLayer::PlayerShot));
    EXPECT_TRUE(hit.collider->sceneObject().GetComponent<WhiteSanDun>());
}

TEST_F(SkillsTest, ZonesHurtWhoIsInsideThemAndForgetHimWhenTheyEnd) {
    auto& zone = SceneObject::Create("Fog");
    zone.layer = 2;
    zone.transform().position({0, 1, -5});
    auto& box = zone.AddComponent<BoxCollider>();
    box.size = {3, 3, 3};
    box.isTrigger = true;
    box.Rebuild();
    auto& fog = zone.AddComponent<PrisonFog>();
    fog.exitTime = 20;
    Stand({0, 0, -5});
    ASSERT_TRUE(Within(1, [&] { return fog.hasPlayer; }));
    EXPECT_TRUE(Me().inPrisonFog);
    Me().FillUp();
    Wait(1);
    EXPECT_NEAR(Me().hp, Me().maxHp * (1 - 3 / 20.0f), Me().maxHp / 20 + 0.1f);
    zone.SetActive(false);
    Wait(0.1f);
    EXPECT_FALSE(Me().inPrisonFog);
    EXPECT_FALSE(fog.hasPlayer);
}

// However hard it is, a blow leaves each of her bodies a life of its own.
TEST_F(SkillsTest, NoBlowSkipsAnActOfMadamLiu) {
    auto& first = Fighter("GhostLiu2");
    Damage blow;
    blow.damage = first.maxHp();
    first.FindPart(MonsterPartType::Body)->OnHurt(Player::player, blow);
    EXPECT_NEAR(first.hp(), first.maxHp() * 0.7f, 1);
    first.editorData.creator->RunLogical({RunLogicalName::Dead});
    EXPECT_FALSE(first.isAlive()) << "whom the level lets die has no other act";
}

// Lady Liu takes two bodies in turn, and comes back from each with what health was left.
TEST_F(SkillsTest, MadamLiuChangesHerForm) {
    Ref<MonsterCreator> creator = Fighter("GhostLiu2").editorData.creator;
    const struct {
        float health;
        MonsterModelName next;
    } turns[] = {{0.75f, MonsterModelName{"GhostLiu3"}},
                 {0.55f, MonsterModelName{"GhostLiu2"}},
                 {0.4f, MonsterModelName{"GhostLiu4"}},
                 {0.2f, MonsterModelName{"GhostLiu2"}}};
    for (auto& turn : turns) {
        auto& form = dynamic_cast<AttackMonster&>(*creator->monster);
        Me().FillUp();
        Damage blow;
        blow.damage = form.hp() - form.maxHp() * turn.health;
        ASSERT_GT(blow.damage, 0);
        form.FindPart(MonsterPartType::Body)->OnHurt(Player::player, blow);
        blow.damage = 1;
        Wait(0.1f);
        form.FindPart(MonsterPartType::Body)->OnHurt(Player::player, blow);
        float left = form.hp();
        ASSERT_TRUE(Within(6, [&] { return creator->monster && creator->monster->modelName() == turn.next; }))
            << turn.next.name;
        EXPECT_NEAR(creator->monster->hp(), left, 1);
        ASSERT_TRUE(Within(2, [&] { return creator->monster->fightState() == FightState::Fight; }));
        ASSERT_TRUE(
            Within(6, [&] { return !creator->monster->ContainStation(MonsterStation::TransformBody); }));
        Stand({5, 0, -9});
    }
    auto& last = dynamic_cast<AttackMonster&>(*creator->monster);
    Damage blow;
    blow.damage = last.hp() - 1;
    last.FindPart(MonsterPartType::Body)->OnHurt(Player::player, blow);
    Wait(3);
    EXPECT_EQ(creator->monster->modelName(), MonsterModelName{"GhostLiu2"}) << "there is nobody left to take";
    EXPECT_EQ(faults, std::vector<std::string>());
}

}  // namespace

TEST_F(SkillsTest, AListSaysWhatItAsksForInVain) {
    const TestFolder folder;
    folder.Write("Monster/Toad/Skills.asset", R"({"class": "SkillList", "skills": [
        {"name": "Spit", "class": "ThrowAtack"}, {"name": "Slap", "like": "Monster/WaterMonkey/Skills.asset#WMSlsh"},
        {"name": "Leap", "like": "Monster/Toad/Skills.asset#Leap"}]})");
    folder.Write("Monster/Frog/Skills.asset",
                 R"({"class": "SkillList", "like": "Monster/Frog/Skills.asset"})");
    Assets::AddRoot(folder);
    std::vector<std::string> told;
    auto listener = LogListener::ErrorsInto(told);
    EXPECT_TRUE(SkillList::Of({"Toad"}).empty());
    EXPECT_TRUE(SkillList::Of({"Frog"}).empty());
    ASSERT_EQ(told.size(), 4u);
    EXPECT_NE(told[0].find("ThrowAtack"), std::string::npos) << told[0];
    EXPECT_NE(told[1].find("WMSlsh"), std::string::npos) << told[1];
    EXPECT_NE(told[2].find("Toad/Skills.asset#Leap: it is like itself"), std::string::npos) << told[2];
    EXPECT_NE(told[3].find("Frog/Skills.asset is like itself"), std::string::npos) << told[3];
}
