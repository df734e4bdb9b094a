/*
 * Starts the arena for each test, steps the game by hand in frames of a thirtieth of a second and
 * brings monsters to life in it. Game time moves as the helpers call Stage::Frame, so a test has
 * to wait or poll before it looks at a result. Both ways to call a monster up go through its
 * creator in the shared MonsterCreator::creatList and poll until it lives. The level templates are
 * read as JSON instead, to learn which kinds, strength rows and skills are placed there.
 */
#pragma once

#include "../GameTest.h"
#include "engine/asset/Template.h"
#include "engine/loop/State.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/kit/KitClasses.h"
#include "game/flow/BattleController.h"
#include "game/monsters/Confrontation.h"
#include "game/monsters/MonsterBehaviors.h"
#include "game/monsters/MonsterCtrl.h"
#include "game/monsters/MonstersClasses.h"
#include "game/player/Player.h"
#include "game/player/PlayerClasses.h"
#include "game/progression/ProgressionClasses.h"
#include "game/props/PropsClasses.h"
#include "game/samples/PlayerSample.h"
#include "game/screens/ScreensClasses.h"

// The arena without a window: a wall along x at z 0 with a gap two metres wide, a round behind it.
struct MonsterTest : GameTest {
    std::vector<std::string> faults;  // of the log
    // Declared after faults, which it writes to, so it is built later and destroyed earlier.
    LogListener listener = LogListener::ErrorsInto(faults);

    void SetUp() override {
        Run("Arena", {AddKitClasses, AddScreenClasses, AddProgressionClasses, AddPlayerClasses,
                      AddPropsClasses, AddMonstersClasses, Samples::AddPlayerSample});
        ASSERT_TRUE(Until([] { return Player::player && Player::player->hp > 0; }, 10));
        Wait(0.5f);
        faults.clear();  // those of the start belong to others
    }

    // Needs the player that SetUp waited for; the pointer is not checked here.
    static Player& Me() { return *Player::player; }
    static void Wait(float seconds) {
        // Half a step as the limit rounds to whole frames and absorbs float error: 0.5 s gives 15
        // frames, 1/30 s gives one, 0.01 s none.
        for (float step = 1 / 30.0f; seconds > step / 2; seconds -= step) Stage::Frame(step);
    }
    template <class Predicate>
    static bool Within(float seconds, Predicate predicate) {
        // Tested before each frame, so a condition that already holds costs no time. It is asked
        // once more at the end, so it must bear being repeated.
        for (float step = 1 / 30.0f; seconds > 0 && !predicate(); seconds -= step) Stage::Frame(step);
        return predicate();
    }
    static void Stand(Vector3 place, float heading = 0) {
        auto& mark = SceneObject::Create("Mark");
        mark.transform().position(place);
        mark.transform().eulerAngles({0, heading, 0});
        Me().Place(mark.transform());
        World::Destroy(mark);
    }
    // Calls one up as developers do, and waits until it lives.
    static AttackMonster& Call(const std::string& what) {
        State::Do("Monster", what);
        // Takes the newest entry for the one just ordered, so the command must have added it by
        // the time it returns.
        Ref<MonsterCreator> creator = MonsterCreator::creatList.back();
        if (!Within(5, [&] { return creator->monster && creator->monster->isAlive(); }))
            throw std::runtime_error("it never came to life");
        return dynamic_cast<AttackMonster&>(*creator->monster);
    }
    static std::vector<std::string> Kinds() {  // all there are
        std::vector<std::string> kinds;
        for (std::filesystem::path file : Assets::List("Monster"))
            if (file.extension() == ".prefab" && file.stem() == file.parent_path().filename())
                kinds.push_back(file.stem());
        return kinds;
    }
    // The spawners of all levels, as they are written.
    static void EachSpawner(const std::function<void(const Json& spawner, int mission)>& see) {
        // A lambda cannot name itself, so it is handed along as again to descend into the
        // children.
        auto look = [&](const Json& object, int mission, auto& again) -> void {
            if (auto spawner = object.find("MonsterCreator"); spawner != object.end()) see(*spawner, mission);
            if (auto children = object.find("children"); children != object.end())
                for (auto& child : *children) again(child, mission, again);
        };
        const std::string levels = "LevelEditor/";
        // The mission is the number right after the prefix, 12 for LevelEditor/12/a.prefab;
        // std::stoi throws if no digits stand there.
        for (auto& address : Assets::List(levels))
            if (address.ends_with(".prefab"))
                look(Assets::Get<Template>(address)->json(), std::stoi(address.substr(levels.size())), look);
    }
    struct Resident {
        std::string kind;
        int row, mission;                 // row 0: that of its template
        std::vector<std::string> skills;  // none: those of its kind
        // Lets std::set order residents and merge those equal in all four fields.
        auto operator<=>(const Resident&) const = default;
    };
    static std::set<Resident> Residents() {  // who stands in the levels
        std::set<Resident> all;
        auto strengths = Assets::Get<MonsterConfig>("Monster/MonsterConfig.asset");
        EachSpawner([&](const Json& spawner, int mission) {
            std::string kind = spawner.value("modeName", "");
            // Without levelEditor an empty object stands in, so the defaults below apply;
            // otherwise the first entry counts.
            Json own = spawner.value("levelEditor", Json::array({Json::object()}))[0];
            int row = own.value("dataId", strengths->RowFor({kind}, mission, 0));
            all.insert({kind, row, mission, own.value("skills", Json::array())});
        });
        return all;
    }
    // Calls up one of another strength than its kind has here, and with skills of its own.
    static AttackMonster& Call(const std::string& what, int row,
                               const std::vector<std::string>& skills = {}) {
        auto& usual = Call(what);
        // Row 0 accepts the usual strength; on this early return skills are not applied.
        if (row == 0 || usual.data().ID == row) return usual;
        // Fetched before DestroyMonster, since usual refers to the monster about to go.
        auto creator = usual.editorData.creator;
        auto& own = creator->levelEditor.emplace_back();
        own.dataId = row;
        for (auto& skill : skills) own.skills.push_back(Assets::Get<Skill>(skill));
        creator->DestroyMonster();
        creator->LoadModel();
        if (!Within(5, [&] { return creator->monster && creator->monster->isAlive(); }))
            throw std::runtime_error("it never came to life");
        return dynamic_cast<AttackMonster&>(*creator->monster);
    }
    static MonsterCtrl& Ctrl() { return *BattleController::GetCtrl<MonsterCtrl>(); }
};
