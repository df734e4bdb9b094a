/*
 * Puts artifacts on and off the test player and reads what that changes: his own figures, the
 * flags of the artifact controller and the growth that GetGrowAtt reports for a weapon. The tests
 * share the controller that FaqiCtrl::Get returns, so an item equipped in a test stays in its
 * place until the same test replaces it or takes it off. Get grants an item and empties its
 * entries, so that effects can be compared exactly. The later tests draw entries, save and load
 * them, and measure their share in a blow.
 */
#include "ArmsTest.h"
#include "game/player/PlayerFigures.h"
#include "game/player/artifacts/FaqiCtrl.h"
#include "game/player/gifts/GiftCtrl.h"
#include "game/progression/BagManager.h"

struct FaqiTest : ArmsTest {
    static constexpr int bell = 20301, doll = 20302, shoes = 20303, bowl = 20305, gourd = 20306,
                         banner = 20308, pearl = 20309, specs = 20311;

    static FaqiCtrl& Artifacts() { return *FaqiCtrl::Get(); }
    // Empties the list first, because the wait at the end is over as soon as the list holds
    // something: with old items in it, the wait would end before anything was loaded. A failed
    // ASSERT_TRUE leaves only this function, and the calling test goes on.
    static void Begin() {
        Artifacts().faqiList.clear();
        Artifacts().StartBattle(EnterNodeType::FromSave);
        Artifacts().loadFaqi->BeginAction();
        ASSERT_TRUE(Until([] { return !Artifacts().faqiList.empty(); }));
    }
    // Grants the item through GetNewFaqi and then looks it up in faqiList by its entity. The Ref
    // is empty if the list has no item for that entity.
    static Ref<FaqiItem> Get(int item) {
        auto entity = PropEntity::GetEntity(item).As<FaqiEntity>();
        Artifacts().GetNewFaqi(entity);
        for (auto& one : Artifacts().faqiList)
            if (one->entity == entity) {
                one->entryList.clear();  // chance stays out of it
                return one;
            }
        return {};
    }
    // The pointer to a member picks the figure, so one helper serves meleeAtt and gunAtt alike.
    // The weapon id must be one that FindWeapon knows, since its result is dereferenced.
    static float Growth(int weapon, FloatField GameAttribute::*of) {
        return Artifacts().GetGrowAtt(*Me().weaponManager->FindWeapon(weapon), {}).*of;
    }
};

TEST_F(FaqiTest, WhatIsWornChangesHowOnePlays) {
    auto worn = Get(bowl);
    EXPECT_EQ(Me().maxHp, 100);
    worn->EquipFaqi(0);
    EXPECT_EQ(Artifacts().IsFaqiEquiped(0), worn);
    // The bowl trades health for strength: 100 falls to 1 while the melee growth rises from 0 to
    // 1. Taking it off must undo both.
    EXPECT_EQ(Me().maxHp, 1);
    EXPECT_EQ(Growth(23001, &GameAttribute::meleeAtt), 1);
    worn->UnEquipFaqi();
    EXPECT_EQ(Me().maxHp, 100);
    EXPECT_EQ(Growth(23001, &GameAttribute::meleeAtt), 0);

    Get(bell)->EquipFaqi(0);
    EXPECT_TRUE(Artifacts().faqiFuTrack);
    EXPECT_FLOAT_EQ(Growth(23014, &GameAttribute::gunAtt), -0.2f);
    EXPECT_EQ(Growth(23001, &GameAttribute::meleeAtt), 0);
    Get(banner)->EquipFaqi(1);
    EXPECT_FLOAT_EQ(Me().playerAtt.SoulDropRate, 0.5f);
    EXPECT_FLOAT_EQ(Me().playerAtt.PlayerHurtK, 0.25f);
    Get(pearl)->EquipFaqi(2);
    EXPECT_TRUE(Artifacts().faqiImmune);
    // Place 1 still holds the banner, so this equips over a worn artifact without an UnEquipFaqi
    // before it. The shoes do the same to the bell in place 0 further down.
    Get(specs)->EquipFaqi(1);
    EXPECT_FLOAT_EQ(Artifacts().faqiNoAdRate, 0.3f);

    Get(shoes)->EquipFaqi(0);
    EXPECT_EQ(Growth(23001, &GameAttribute::meleeAtt), 0);
    // The growth of the shoes hangs on events: 0 when put on, 0.5 after a perfect dodge, and 0
    // again once the player's death is told.
    EventCenter::Dispatch(Events::PerfectDodge);
    EXPECT_EQ(Growth(23001, &GameAttribute::meleeAtt), 0.5f);
    EventCenter::Dispatch(Events::OnPlayerDeath);
    EXPECT_EQ(Growth(23001, &GameAttribute::meleeAtt), 0);
}

TEST_F(FaqiTest, AnArtifactLeavesWithTheTalentThatGaveItsPlace) {
    auto talents = BattleController::GetCtrl<GiftCtrl>();
    // Walks a copy, so that the loop stays valid whatever StudyGift does to the list. The talents
    // have to be learned before the pearl can go into the extra place, which one of them gives.
    for (auto& one : std::vector(talents->gift)) talents->StudyGift(one);
    Get(pearl)->EquipFaqi(FaqiCtrl::extraPlace);
    Get(bell)->EquipFaqi(0);
    // Forgetting the talents empties the extra place alone; the bell in place 0 needs no talent
    // and stays.
    talents->RestGift();
    EXPECT_FALSE(Artifacts().IsFaqiEquiped(FaqiCtrl::extraPlace));
    EXPECT_TRUE(Artifacts().IsFaqiEquiped(0));
}

TEST_F(FaqiTest, TheDollDiesOnceUntilALanternMendsIt) {
    auto worn = Get(doll);
    worn->EquipFaqi(0);
    EXPECT_EQ(Artifacts().faqiDeathCount, 1);
    EventCenter::Dispatch(Events::YinYangYuEffect);  // it has
    // Off and on again must not refill the count. It stays at 0 until the lantern's event sets it
    // back to 1.
    worn->UnEquipFaqi();
    worn->EquipFaqi(0);
    EXPECT_EQ(Artifacts().faqiDeathCount, 0) << "worn again it is as broken as before";
    EventCenter::Dispatch(Events::OnInteracterDenglong);
    EXPECT_EQ(Artifacts().faqiDeathCount, 1);
}

TEST_F(FaqiTest, ARefineDrawsAnewAndMayAddOne) {
    // The row is a copy, so the changed probability doesn't touch the gourd's own data. With these
    // figures two entries come for sure and the third never, which makes the number of entries
    // predictable.
    auto row = Get(gourd)->faqiData;
    row.probability = "100_100_0";
    auto item = New<FaqiItem>(row);
    // The loop variable is a reference, so this replaces the list's item by the new one.
    // ChangeFaqiEntry gets just the tried copy and has to reach item through the controller.
    for (auto& one : Artifacts().faqiList)
        if (one->entity == item->entity) one = item;
    item->RandomFaqiValue(true);
    ASSERT_EQ(item->entryList.size(), 1u);
    EXPECT_TRUE(item->redPointIsOn());
    // The draw is random, so it is repeated: one lucky round could hide two equal entries or a
    // rarity outside 1 to 4.
    for (int i = 0; i < 20; i++) {
        auto tried = item->Copy();
        tried->RandomFaqiValue(false);
        ASSERT_EQ(tried->entryList.size(), 2u) << "the third never comes";
        EXPECT_NE(tried->entryList[0]->dbData.ID, tried->entryList[1]->dbData.ID);
        for (auto& entry : tried->entryList) {
            EXPECT_GT(entry->dbData.ID, 25100);
            EXPECT_TRUE(entry->rarity >= 1 && entry->rarity <= 4);
        }
        // Holds in the first round alone, since ChangeFaqiEntry below gives item its two entries
        // from then on.
        if (i == 0) {
            EXPECT_EQ(item->entryList.size(), 1u) << "until it is taken over";
        }
        Artifacts().ChangeFaqiEntry(*tried);
        EXPECT_EQ(item->entryList.size(), 2u);
    }
    item->EquipFaqi(0);
    // The written text stands for the whole state of the item. Finding the same artifact again
    // must neither draw new entries nor put a second one into the bag.
    auto refined = item->GetWriteDate();
    Artifacts().GetNewFaqi(item->entity);
    EXPECT_EQ(item->GetWriteDate(), refined) << "found again in another run";
    EXPECT_EQ(BagManager::GetBagItemNum(item->entity), 1);
}

TEST_F(FaqiTest, AllIsKeptAndWhatIsDamagedIsBegunAnew) {
    auto worn = Get(gourd);
    worn->EquipFaqi(1);
    worn->entryList = {Entry::Load("25104|%0.07|2")};
    EXPECT_EQ(worn->GetWriteDate(), "26006,2,1,25104|%0.07|2");
    // A value with a percent sign is shown times a hundred, so %0.07 reads as 7. A plain one is
    // cut to one decimal: 20.32 ends as 20.3.
    EXPECT_EQ(worn->entryList[0]->GetValueString(), "7");
    EXPECT_TRUE(Entry::Load("25101|20.32|3")->GetDescribe().ends_with("20.3"))
        << "as all figures of the player";
    Artifacts().Save();
    // The records are spoilt after Save, which would otherwise write over them. The key ends with
    // the item id, so these are the doll, the shoes and one more.
    SaveStore::Write(SaveStore::save2Path, "Faqi_20302", "99999,1,-1",
                     FaqiItem::group);                                               // gone from the game
    SaveStore::Write(SaveStore::save2Path, "Faqi_20303", "26003", FaqiItem::group);  // cut short
    SaveStore::Delete(SaveStore::save2Path, "Faqi_20304");                           // added by an update
    BagManager::NewGame();
    Begin();
    // The spoilt records cost no artifact its place in the list: all 11 are there, and the
    // untouched gourd comes back in place 1 with its entry.
    ASSERT_EQ(Artifacts().faqiList.size(), 11u);
    EXPECT_EQ(BagManager::GetBagItemNum(gourd), 1) << "what is owned is in the bag in every game";
    EXPECT_EQ(BagManager::GetBagItemNum(doll), 0);
    auto again = Artifacts().IsFaqiEquiped(1);
    ASSERT_TRUE(again);
    EXPECT_EQ(again->GetWriteDate(), "26006,2,1,25104|%0.07|2");
    EXPECT_EQ(Artifacts().faqiHealCount, 2);
    EXPECT_EQ(Artifacts().GetAllFaqiIsGetted().size(), 1u);
}

TEST_F(FaqiTest, AnEntryGivesABlowWhatItSays) {
    auto worn = Get(gourd);
    worn->EquipFaqi(0);
    auto blow = [](int id) {
        auto& weapon = *Me().weaponManager->FindWeapon(id);
        auto all = PlayerFigures::InFight(weapon, weapon.weaponAttribute);
        return float(weapon.weaponType == WeaponType::MeleeWeapon ? all.meleeAtt : all.gunAtt);
    };
    // The factors by which one entry raises each of three weapons. With %0.1, a factor of 1.1
    // means it counts for that weapon and 1 that it doesn't: 25104 helps the sword alone, 25105
    // all three, 25106 the fire alone.
    struct Case {
        const char* saved;
        float sword, talisman, fire;
    };
    for (auto& [saved, sword, talisman, fire] :
         {Case{"25104|%0.1|1", 1.1f, 1, 1}, Case{"25105|%0.1|1", 1.1f, 1.1f, 1.1f},
          Case{"25106|%0.1|1", 1, 1, 1.1f}}) {
        for (auto [weapon, grows] : {std::pair{23001, sword}, {23014, talisman}, {23015, fire}}) {
            // The entries go and the figures are worked out anew before measuring, or the entry of
            // the round before would still be in the value that is compared.
            worn->entryList.clear();
            Me().RefeshAttribute();
            float before = blow(weapon);
            worn->entryList = {Entry::Load(saved)};
            Me().RefeshAttribute();
            EXPECT_FLOAT_EQ(blow(weapon), before * grows) << saved << " with " << weapon;
        }
    }
    // Loading gives an empty Ref when the third field is missing, and also for an id that no entry
    // has.
    EXPECT_FALSE(Entry::Load("25104|%0.1"));
    EXPECT_FALSE(Entry::Load("1|%0.1|1"));
}
