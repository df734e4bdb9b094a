#include "../player/PlayerTest.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "game/data/DataMgr.h"
#include "game/growth/GrowthClasses.h"
#include "game/growth/alchemy/AlchemyCtrl.h"
#include "game/growth/artifacts/FaqiUI.h"
#include "game/growth/artifacts/Refinery.h"
#include "game/growth/atlas/MaterialScienceCtrl.h"
#include "game/growth/atlas/MonsterAtlasCtrl.h"
#include "game/growth/collections/CollectionUI.h"
#include "game/growth/forge/Forge.h"
#include "game/growth/forge/WeaponUpgradeUI.h"
#include "game/growth/tasks/DailyTaskUI.h"
#include "game/player/weapons/BulletEntity.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/progression/BagManager.h"
#include "game/progression/Collection.h"
#include "game/progression/GameService.h"
#include "game/progression/MoneyInfo.h"

// What makes the player stronger, in the sample yard.
struct GrowthTest : PlayerTest {
    void SetUp() override {
        Run("PlayerSample", {AddKitClasses, AddScreenClasses, AddProgressionClasses, AddPlayerClasses,
                             AddGrowthClasses, Samples::AddPlayerSample});
        ASSERT_TRUE(Until([] { return Player::player && Player::player->hp > 0; }, 10));
        Begin();
        Wait(1);
    }
    static AlchemyCtrl& Furnace() { return *BattleController::GetCtrl<AlchemyCtrl>(); }
    static void Begin() {
        Furnace().OnRestart(EnterNodeType::FromSave);
        Furnace().initAlchemy->BeginAction();
    }
    static Ref<AlchemyEntity> Pill(int id) { return PropEntity::GetEntity(id).As<AlchemyEntity>(); }
    static void Take(int id) {
        auto item = BagManager::FindItem(id);
        item->entity->OnButtonInBag(item);
    }
    static void Grant(int id, int count) {
        PropEntity::GetEntity(id)->GetReward(float(count), RewardFlag::None);
    }
    static int Souls() { return MoneyInfo::GetMoneyEntity(MoneyType::Soul)->count(); }
    static float Blow(const Weapon& weapon) {
        auto damage = Me().CreateDamage(weapon, {}, false);
        return damage.damage / (damage.isCrit ? float(Me().playerAtt.violentAttK) : 1);
    }
};

TEST_F(GrowthTest, APillWorksForItsTimeAndOnlyABetterOneTakesItsPlace) {
    Grant(20075, 2);
    Grant(20076, 1);
    Take(20076);
    EXPECT_EQ(Me().maxHp, 140);
    Take(20075);  // the weaker one stays in the bag
    EXPECT_TRUE(CommonPopup::isPopup);
    CommonPopup::Close();
    EXPECT_EQ(BagManager::GetBagItemNum(20075), 2);

    // It is in the save, and a record that says nothing sensible leaves its slot empty.
    Furnace().Save();
    auto saved = SaveStore::Read("DanYaoConfigs").value();
    for (auto& [text, health] : std::map<std::string, float>{{saved, 140.0f},
                                                             {"True", 100.0f},
                                                             {"|||True_50_4_9", 100.0f},
                                                             {"True_50_4_20076", 100.0f},
                                                             {"|||True_x_4_20076", 100.0f}}) {
        Furnace().ResterAlchemyBuff();
        SaveStore::Write("DanYaoConfigs", text, "");
        Begin();
        EXPECT_EQ(Me().maxHp, health) << text;
    }

    Furnace().ResterAlchemyBuff();
    Take(20075);
    Furnace().DanYaoBuffConfigs[AlchemyCtrl::QX - 1].time = 0.5f;
    EXPECT_EQ(Me().maxHp, 120);
    for (int i = 0; i < 60; i++) Wait(1 / 60.0f), Furnace().OnUpdate();
    EXPECT_EQ(Me().maxHp, 100);
}

TEST_F(GrowthTest, WhatDoesNotFitALockIsNotUsedOnIt) {
    struct Lock : Object, IMatch {
        void OnMatchSuccess(const std::vector<Ref<IMatch>>&) override {}
        bool CanMatch(const Ref<IMatch>&) override { return false; }
    };
    auto lock = New<Lock>();
    Me().hp = 50;
    int usable = 0;
    for (auto& entity : PropEntity::entityList) {
        auto entry = New<BagItem>(entity, 1, 0, std::vector<std::string>());
        usable += entity->IsShowButton({}, entry);
        EXPECT_FALSE(entity->IsShowButton(Ref<Lock>(lock), entry)) << entity->dbData.ID;
    }
    EXPECT_GT(usable, 5) << "pills and remedies";
}

TEST_F(GrowthTest, TheFurnaceTakesWhatItNeedsAndNoMorePillsComeThanCanBeCarried) {
    auto pill = Pill(20071);
    EXPECT_TRUE(pill->isKnown());
    EXPECT_FALSE(Pill(20075)->isKnown());
    for (auto& any : Furnace().alchemyList)
        for (auto& material : any->Materials())
            EXPECT_FALSE(material.from.empty()) << any->dbData.ID << " doesn't tell where to look";
    EXPECT_EQ(Furnace().Make(pill, AlchemyCreatType::Single), 0);
    Grant(20102, 8);
    Grant(20106, 4);
    EXPECT_TRUE(Furnace().GetMakeAlchemyState());
    EXPECT_EQ(Furnace().Make(pill, AlchemyCreatType::Single), 1);
    Furnace().offered = pill;
    Furnace().OwnGroup(1);
    Furnace().OwnGroup(1);  // nothing is offered any more
    EXPECT_EQ(pill->bagCount(), 3);
    EXPECT_EQ(BagManager::GetBagItemNum(20102), 4);
    Grant(20071, 20);
    EXPECT_EQ(pill->bagCount(), pill->maxCount());
    EXPECT_TRUE(pill->GetFormulaCanCreat());
    EXPECT_FALSE(Furnace().GetMakeAlchemyState()) << "there is no room for more";
}

TEST_F(GrowthTest, TheForgeTellsWhatTheNextBlowDoesAndGivesBackWhatWasPaid) {
    auto sword = Me().weaponManager->cSwordWeapon;
    Grant(20073, 1);
    Take(20073);  // stronger by a tenth: that counts, too
    EXPECT_FALSE(Forge::Upgrade(sword->entity)) << "without souls";
    CommonPopup::Close();
    MoneyInfo::OwnMoney(MoneyType::Soul, 5000);
    float first = Blow(*sword);
    while (auto* next = Forge::Next(*sword->entity)) {
        float told = PlayerFigures::InFight(*sword, sword->weaponAttribute + next->attribute).meleeAtt;
        ASSERT_TRUE(Forge::Upgrade(sword->entity));
        Me().WeaponUpgrade(sword->weaponID, 1);  // as the level does
        EXPECT_FLOAT_EQ(Blow(*sword), told);
    }
    EXPECT_GT(Blow(*sword), first);
    EXPECT_EQ(Souls() + Forge::Refund(*sword->entity), 5000);
    sword->entity->ResetLevel();
    EXPECT_FLOAT_EQ(Blow(*sword), first);
    for (auto& [id, parts] : WeaponManager::weaponAllPartDataDic)
        for (auto& part : parts)
            EXPECT_EQ(part.data.costType, 2) << "souls come back, other currencies would not";
}

TEST_F(GrowthTest, WhatWasRefinedWaitsForTheChoice) {
    auto& artifacts = *FaqiCtrl::Get();
    artifacts.GetNewFaqi(PropEntity::GetEntity(20301).As<FaqiEntity>());
    auto bell = artifacts.GetAllFaqiIsGetted().front();
    auto text = [](FaqiItem& item) { return item.GetWriteDate(); };
    std::string before = text(*bell);
    EXPECT_FALSE(Refinery::PayWithSouls(*bell));
    CommonPopup::Close();
    EXPECT_FALSE(Refinery::Drawn());

    MoneyInfo::OwnMoney(MoneyType::Soul, 1000);
    int price = Refinery::Price(*bell);
    ASSERT_TRUE(Refinery::PayWithSouls(*bell));
    EXPECT_EQ(Souls(), 1000 - price);
    EXPECT_EQ(text(*bell), before);
    ASSERT_TRUE(Refinery::Drawn());
    Refinery::KeepOld();
    EXPECT_FALSE(Refinery::Drawn());
    EXPECT_EQ(text(*bell), before);

    ASSERT_TRUE(Refinery::PayWithSouls(*bell));
    std::string drawn = text(*Refinery::Drawn());
    Refinery::Keep(*Refinery::Drawn());
    EXPECT_EQ(text(*bell), drawn);
    EXPECT_FALSE(Refinery::Drawn());
}

TEST_F(GrowthTest, TheBookKeepsWhatWasFoundAndTellsOfItUntilItIsLookedAt) {
    auto entry = [](int id) {
        for (auto& one : Collection::collectionList)
            if (one->target->dbData.ID == id) return Ref<Collection>(one);
        return Ref<Collection>();
    };
    auto mirror = entry(20201);
    ASSERT_TRUE(mirror);
    EXPECT_FALSE(entry(20105)) << "herbs are not collected";
    int changes = 0;
    mirror->onSwitchStation.Add([&] { changes++; });
    Grant(20201, 1);
    Grant(20201, 1);
    EXPECT_TRUE(mirror->redPointIsOn());
    EXPECT_EQ(changes, 1);
    mirror->SetStation(CollectionStation::Get);
    mirror->SetStation(CollectionStation::Get);
    Grant(20201, 1);
    EXPECT_FALSE(mirror->redPointIsOn());
    EXPECT_EQ(changes, 2);

    Collection::Init({});
    PropEntity::Init({});
    EXPECT_EQ(PropEntity::GetEntity(20201)->collectionStation(), CollectionStation::Get) << "after a restart";
    EXPECT_EQ(PropEntity::GetEntity(20202)->collectionStation(), CollectionStation::UnGet);
}

TEST_F(GrowthTest, AnArtifactThatWasLookedAtIsNoLongerNewInTheBag) {
    Grant(20301, 1);
    auto entry = BagManager::FindItem(20301);
    EXPECT_TRUE(entry->redPointIsOn());
    UIController::Open("FaqiUI", UITweenType::None);
    EXPECT_TRUE(Until([&] { return !entry->redPointIsOn(); }));
}

TEST_F(GrowthTest, TheArtifactsBeginWithWhatIsWornWhereverThatIs) {
    Grant(20305, 1);  // the bowl, which leaves next to no health
    Grant(20306, 1);
    auto& artifacts = *FaqiCtrl::Get();
    artifacts.GetAllFaqiIsGetted().back()->EquipFaqi(1);
    UIController::Open("FaqiUI", UITweenType::None);
    ASSERT_TRUE(Until([] { return Top() == "FaqiUI" && !UIController::isBusy(); }));
    auto& screen = dynamic_cast<FaqiUI&>(*UIController::currentUI()->viewBase());
    EXPECT_FALSE(screen.equipBtn->sceneObject().activeSelf());
    screen.unEquipBtn->OnClickAction();
    EXPECT_FALSE(artifacts.IsFaqiEquiped(1));
    screen.faqiEquipList[0]->button()->OnClickAction();
    screen.equipBtn->OnClickAction();
    ASSERT_TRUE(artifacts.IsFaqiEquiped(0));
    EXPECT_EQ(artifacts.IsFaqiEquiped(0)->entity->dbData.ID, 20306) << "not the bowl";
}

TEST_F(GrowthTest, TheForgeBeginsWithTheSwordInHand) {
    Grant(20006, 1);
    auto& hands = *Me().weaponManager;
    hands.cSwordWeapon = hands.FindWeapon(23003);
    UIController::Open("WeaponUpgradeUI", UITweenType::None);
    ASSERT_TRUE(Until([] { return Top() == "WeaponUpgradeUI" && !UIController::isBusy(); }));
    auto& screen = dynamic_cast<WeaponUpgradeUI&>(*UIController::currentUI()->viewBase());
    EXPECT_EQ(screen.weaponName->text, hands.cSwordWeapon->entity->GetText("Title"));
}

TEST_F(GrowthTest, AWeaponWearsTheLookThatWasChosen) {
    auto sword = Me().weaponManager->cSwordWeapon;
    auto entity = sword->entity;
    auto lacquer = WeaponManager::allSkins.at(22051);
    EXPECT_EQ(lacquer->stationCode(), 0);
    lacquer->GetReward(1, RewardFlag::None);
    EXPECT_EQ(lacquer->stationCode(), 1);
    entity->ChangeSkin(lacquer);
    sword->Init(Ref<Player>(&Me()), false);  // the next level
    ASSERT_FALSE(sword->weaponRenderers.empty());
    EXPECT_EQ(sword->weaponRenderers[0]->material, lacquer->skinMat);
    EXPECT_TRUE(lacquer->skinMat);

    int id = entity->weaponData.ID;
    WeaponManager::Init({});
    EXPECT_EQ(WeaponManager::Find(id)->equipSkin->dbData.ID, 22051) << "after a restart";
}

TEST_F(GrowthTest, APlaceShowsTheArtifactThatWasAskedForLast) {
    Ref<SceneObject> figure;
    AssetLoad::Instantiate("UI/FaqiUI/FaqiPlayer.prefab", Ref<Transform>(Me().transform()),
                           [&](auto& made) { figure = made; });
    ASSERT_TRUE(Until([&] { return bool(figure); }, 10));
    auto player = figure->GetComponent<FaqiPlayer>();
    auto& place = *player->faqiPointList[1];
    auto& all = FaqiCtrl::Get()->faqiList;
    for (int i : {0, 2, 1, 2}) player->LoadFaqiModel(all[size_t(i)], 1);
    EXPECT_TRUE(Until([&] { return place.children().size() == 1; }, 10));
    Wait(0.5f);
    ASSERT_EQ(place.children().size(), 1u);
    EXPECT_EQ(place.children()[0]->name, all[2]->faqiData.model + "(Clone)");
    player->LoadFaqiModel({}, 1);
    Wait(0.1f);
    EXPECT_TRUE(place.children().empty());
}

// What is got, bought or won, whatever it is.
TEST_F(GrowthTest, EachRewardHasALitPieceAndEachLookNamesItsWeapon) {
    std::vector<IRewardObject*> rewards;
    for (auto& item : PropEntity::entityList) rewards.push_back(item.Get());
    for (auto& service : GameService::serviceList) rewards.push_back(service.Get());
    for (auto& [id, look] : WeaponManager::allSkins) {
        rewards.push_back(look.Get());
        if (look->dbData.lockDes == 0) continue;
        auto weapon = look->weaponEntity->GetText("Title"), says = look->GetText("GetDes");
        EXPECT_NE(says.find(weapon), says.npos) << id << ": " << says;
    }
    std::map<std::string, int> pieces;
    for (auto& reward : rewards)
        for (std::string kind : {"Normal", "High"})
            for (std::string ending : {"", ".lit"})
                reward->GetIcon(kind + ending, [&, name = reward->GetText("Title") + ", " +
                                                          kind](auto& icon) { pieces[name] += bool(icon); });
    Wait(1);
    EXPECT_GT(pieces.size(), 100u);
    for (auto& [name, count] : pieces) EXPECT_EQ(count % 2, 0) << name;
}

TEST_F(GrowthTest, WhateverAnArtifactChangesIsToldBeforeItIsPutOn) {
    auto& hands = *Me().weaponManager;
    auto plain = FaqiCtrl::Get()->faqiList[0]->Copy();
    plain->entryList.clear();
    for (auto& row : DataMgr::Instance().GetSqlService<Project::Data::EntryData>().tableList()) {
        if (row.attrType.empty() || row.randomWeight == 0) continue;
        auto weapon = hands.FindWeapon(int(row.EntryArg1));  // that it is for
        if (row.EntryArg1 > 0) hands.cPaperWeapon = weapon;
        auto drawn = plain->Copy();
        drawn->entryList = {New<Entry>(row.ID)};
        auto change = FaqiDesUI::ChangeOf(drawn) - FaqiDesUI::ChangeOf(plain);
        EXPECT_NE(PlayerFigures::Lines({}, change), "") << row.ID << ", " << row.attrType;
    }
}

TEST_F(GrowthTest, NoMoreAmmunitionIsCarriedThanItsWeaponHasRoomFor) {
    auto ammunition = New<BulletCtrl>();
    BattleController::ctrlProcedure()->AppendCtrl(ammunition);
    ammunition->OnRestart(EnterNodeType::FromSave);
    ammunition->initBullet->BeginAction();
    auto paper = ammunition->GetBullet(BulletType::Arrow);
    ASSERT_TRUE(paper);
    EXPECT_EQ(paper->weapon()->weaponID, 23016);
    int room = paper->maxCount();
    ASSERT_GT(room, 10);
    EXPECT_EQ(BulletEntity::OwnBullet(BulletType::Arrow, BulletCreatType::Single, room - 3), room - 3);
    EXPECT_EQ(paper->OwnBullet(BulletCreatType::Group, 1), 3) << "the rest is lost";
    EXPECT_EQ(paper->stationCode(), 2);
    EXPECT_EQ(paper->OwnBullet(BulletCreatType::Single, 1), 0);
    EXPECT_TRUE(CommonPopup::isPopup);
    CommonPopup::Close();
    EXPECT_EQ(paper->Get(5), 5);
    EXPECT_EQ(paper->GetAllBulletCount(), room - 5);
}

TEST_F(GrowthTest, PagesAndMaterialsAreLearntOnce) {
    auto atlas = New<MonsterAtlasCtrl>();
    atlas->OnRestart(EnterNodeType::FromSave);
    int unlocked = 0;
    auto count = [&](auto&) { unlocked++; };
    MonsterAtlasCtrl::onUnlock.Add(count);
    auto page = atlas->MonsterIDGetMonsterAtlasData(18118);  // a variant, on the harder road
    ASSERT_TRUE(page);
    EXPECT_EQ(page->dbData.ID, 29002);
    EXPECT_FALSE(atlas->MonsterIDGetMonsterAtlasData(1));
    atlas->GetMonsterAtlas(page);
    atlas->GetMonsterAtlas(page);
    EXPECT_EQ(unlocked, 1);
    MonsterAtlasCtrl::onUnlock.Clear();
    atlas->OnRestart(EnterNodeType::Restart);
    EXPECT_TRUE(atlas->GetMonsterAtlasStation(29002)) << "it stays known";
    EXPECT_FALSE(atlas->GetMonsterAtlasStation(29001));

    auto materials = New<MaterialScienceCtrl>();
    materials->StartBattle(EnterNodeType::Restart);
    materials->OnRestart(EnterNodeType::Restart);
    EXPECT_EQ(materials->materialScience.size(), 10u);
    Grant(20105, 1);
    materials->OnRestart(EnterNodeType::Restart);
    for (auto& one : materials->materialScience)
        EXPECT_EQ(one->station == MaterialScienceStation::Unlock, one->dbData.ID == 20105);
    materials->ExitBattle({});
}

TEST_F(GrowthTest, AScreenBeginsWithItsFirstTabAndStaysOnTheOneThatWasChosen) {
    auto open = [](const std::string& name, const Args& args = {}) {
        UIController::Open(name, UITweenType::None, args);
        EXPECT_TRUE(Until([&] { return Top() == name && !UIController::isBusy(); }));
        return UIController::Get(name)->viewBase();
    };
    auto book = open("CollectionUI").As<CollectionUI>();
    book->tabs[3]->isOn(true);
    book->Back();
    ASSERT_TRUE(Until([] { return Top() != "CollectionUI" && !UIController::isBusy(); }));
    open("CollectionUI");
    for (size_t i = 0; i < book->tabs.size(); i++) EXPECT_EQ(book->tabs[i]->isOn(), i == 0) << i;

    auto notices = open("DailyTaskUI", {"DailyTask"}).As<DailyTaskUI>();
    notices->panle->NotifyToggleOn(1);
    open("RewardUI")->Back();  // something was claimed there
    ASSERT_TRUE(Until([] { return Top() == "DailyTaskUI" && !UIController::isBusy(); }));
    EXPECT_TRUE(notices->list->sceneObject().activeSelf());
}

static auto rows = []<class Row>(Row) { return DataMgr::Instance().GetSqlService<Row>().tableList(); };

// The atlas tells what each strength of a monster fears, and a recipe who leaves its herbs.
TEST_F(GrowthTest, TheBooksKnowTheMonsters) {
    using namespace Project::Data;
    Language::ChangeLanguage(Language::Chinese);
    auto monsters = rows(MonsterData());
    auto fears = [](const MonsterData& monster) -> std::string {
        auto is = [&](auto fits) {
            return std::string(fits(monster.FireResistance) ? "火" : "") +
                   (fits(monster.ThunderResistance) ? "雷" : "") + (fits(monster.IceResistance) ? "冷" : "");
        };
        std::string weak = is([](float value) { return value < 0; }),
                    strong = is([](float value) { return value > 0; });
        return weak == "火雷冷"     ? "都怕"
               : strong == "火雷冷" ? "都不怕"
               : !weak.empty()      ? "怕" + weak
                                    : "不怕" + strong;
    };
    for (auto& page : rows(AtlasData()))
        for (auto& id : ExtendUtil::Split(page.MosterID1, '|'))
            for (auto& monster : monsters)
                if (monster.ID == ExtendUtil::ToInt(id)) {
                    EXPECT_EQ(Language::GetContent(page.ResistantText), fears(monster)) << id;
                }

    constexpr int jars = 7;
    std::map<std::string, std::string> left;  // by whose name it is
    for (auto& monster : monsters)
        if (auto drop = DataMgr::Instance().GetSqlService<DropData>().WhereID(monster.dropId))
            left[Language::GetContent(monster.MonsterName)] += drop->rewardID + "_";
    left["罐子"] = DataMgr::Instance().GetSqlService<DropData>().WhereID(jars)->rewardID;
    for (auto& recipe : rows(AlchemyData())) {
        const std::string told[] = {recipe.Material1From, recipe.Material2From, recipe.Material3From};
        auto herbs = ExtendUtil::Split(recipe.rewardID, '_');
        for (size_t i = 0; i < herbs.size(); i++) {
            int sources = 0;  // what only lies about is soon used up
            for (auto& [name, things] : left)
                if (Language::GetContent(told[i]).find(name) != std::string::npos) {
                    EXPECT_NE(things.find(herbs[i]), std::string::npos) << recipe.ID << ": " << name;
                    sources++;
                }
            EXPECT_GT(sources, 0) << recipe.ID << ": " << herbs[i];
        }
    }
}

// By what the store asks for each thing that it sells.
TEST_F(GrowthTest, GreatOnesLeaveMoreThanAnyOther) {
    using namespace Project::Data;
    constexpr int soul = 20002;
    std::map<int, float> price;
    for (auto& row : rows(IapData()))
        if (row.rewardID.find('_') == std::string::npos)
            price.try_emplace(ExtendUtil::ToInt(row.rewardID),
                              ExtendUtil::ToFloat(row.showPrice) / ExtendUtil::ToFloat(row.rewardCount));
    auto list = [](const std::string& cell) { return ExtendUtil::ToFloatArray(cell, '_'); };
    auto common = [](int id) { return DataMgr::Instance().CommonData2(id).value; };
    float earned = 1 + common(33043) + common(33044) * common(33045);  // executed, among many others
    float most = 0;
    std::map<int, float> least;  // of great ones, by what they leave
    for (auto& monster : rows(MonsterData())) {
        auto drop = DataMgr::Instance().GetSqlService<DropData>().WhereID(monster.dropId);
        if (!drop) continue;
        auto address = "Monster/" + monster.prefab + "/" + monster.prefab + ".prefab";
        bool isGreat = Assets::ReadText(Assets::Find(address)).find("_monsterType") != std::string::npos;
        auto things = list(drop->rewardID), from = list(drop->min), to = list(drop->max);
        for (size_t i = 0; i < things.size(); i++) {
            auto sold = price.find(int(things[i]));
            if (sold == price.end()) continue;
            if (isGreat) {
                auto& worst = least.try_emplace(drop->ID, from[i] * sold->second).first->second;
                worst = std::min(worst, from[i] * sold->second);
            } else {
                most = std::max(most, to[i] * sold->second * (sold->first == soul ? earned : 1));
            }
        }
    }
    ASSERT_FALSE(least.empty());
    for (auto& [drop, worth] : least) EXPECT_GT(worth, most) << "DropData " << drop;
}

// Books and achievements count on it.
TEST_F(GrowthTest, WhateverTheBooksTellOfCanBeMetOnTheWay) {
    using namespace Project::Data;
    std::string levels;
    for (auto& mission : rows(MissionData()))
        for (auto& address : Assets::List("LevelEditor/" + std::to_string(mission.ID) + "/"))
            if (address.ends_with(".prefab")) levels += Assets::ReadText(Assets::Find(address));
    auto stands = [&](const std::string& field, const std::string& name) {
        return levels.find("\"" + field + "\": \"" + name + "\"") != std::string::npos;
    };

    std::set<int> granted{20004, 20024, 20050};  // from the start
    auto add = [&](const std::string& ids) {
        for (auto& id : ExtendUtil::Split(ids, '_')) granted.insert(ExtendUtil::ToInt(id));
    };
    for (auto& row : rows(DropData())) add(row.rewardID);
    for (auto& row : rows(AdsData())) add(row.rewardID);
    for (auto& row : rows(AchievementData())) add(row.reward);
    for (auto& row : rows(AlchemyData())) granted.insert(row.propId);
    for (auto& game : Assets::List("TinyGame/Cup/"))
        granted.insert(
            Json::parse(Assets::ReadText(Assets::Find(game)), nullptr, true, true).value("rewardId", 0));
    for (auto [table, game] : {std::pair{"BeiZi", "1"}, {"BeiZiHard", "2"}, {"BeiZiRiver", "3"}})
        if (stands("model", table)) {  // what its dealer plays for
            auto stakes = Assets::ReadText(Assets::Find(std::string("TinyGame/Cup/") + game + ".asset"));
            granted.insert(Json::parse(stakes, nullptr, true, true)["rewardId"].get<int>());
        }
    for (auto& row : rows(LuckyDrawData()))
        granted.insert(WeaponManager::Find(row.RewardID)->weaponData.propId);
    std::set<std::string> models;  // of several items with the same one the first lies there
    for (auto& row : rows(PropData()))
        if (row.isCollection == 1) {
            bool lies = stands("model", row.prefab);
            EXPECT_TRUE(granted.contains(row.ID) || lies) << row.ID;
            if (lies && models.insert(row.prefab).second) {
                EXPECT_TRUE(Language::HasContent(std::to_string(row.ID) + "8"))
                    << "where it lies: " << row.ID;
            }
        }

    AchievementManager::Instance().Dispose();
    AchievementManager::Init(New<AsyncLoadProcess>());
    for (auto& row : rows(PropData()))
        if (row.isCollection == 1) Grant(row.ID, 1);
    for (const char* all : {"PeiFangQuan", "WuQiQuan", "FaQiQuan"}) {
        auto goal = AchievementManager::Instance().Find(all);
        for (auto& tier : goal->allReward)
            EXPECT_TRUE(tier->isComplete()) << tier->dbData.ID << " asks for more than there is";
        EXPECT_EQ(goal->allReward.back()->dbData.targetCount, goal->currentCount) << all << " are more";
    }
    EXPECT_EQ(AchievementManager::Instance().Find("RelockAtlas")->allReward.back()->dbData.targetCount,
              int(rows(AtlasData()).size()))
        << "the last tier asks for all pages of the atlas";

    std::string counted;
    for (auto& page : rows(AtlasData())) {
        counted += page.MosterID1 + "|";
        auto ids = ExtendUtil::Split(page.MosterID1, '|');
        EXPECT_TRUE(std::any_of(ids.begin(), ids.end(), [&](auto& id) {
            auto monster = DataMgr::Instance().GetSqlService<MonsterData>().WhereID(ExtendUtil::ToInt(id));
            return monster && stands("modeName", monster->prefab);
        })) << page.ID;
    }
    for (auto& monster : rows(MonsterData())) {
        std::string id = std::to_string(monster.ID);
        if (levels.find("\"dataId\": " + id) != std::string::npos) {
            EXPECT_NE(counted.find(id), std::string::npos) << "no page counts " << id;
        }
    }
}
