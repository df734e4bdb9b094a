#pragma once

#include "engine/time/Method.h"
#include "framework/core/events/EventSender.h"
#include "game/flow/BattleKeys.h"
#include "game/flow/BattleProcedure.h"

// The level being played: the one way into it, out of it, and to its systems. Outside a level there is none,
// and most operations do nothing.
class BattleController {
public:
    // Continue with FromSave, everything else with Restart.
    static void EnterBattle(const Ref<Mission>& mission, EnterNodeType type);
    static bool ExitBattle(OutGameStation station);  // back to the main menu; false when there is no level

    // The game stands still while anybody holds a key (PauseKey); giving one twice counts once.
    static void Pause(const std::string& key);
    static void Continue(const std::string& key);
    static const std::vector<std::string>& pauseList();

    // Keeps the level's progress. Nothing is kept after a result and in Black levels.
    static void Save(SaveFlag flag = SaveFlag::None);

    // The level's system of this class. Absent outside levels and in those that lack it: everybody who asks
    // must do without.
    //     if (auto map = BattleController::GetCtrl<MapCtrl>()) map->Refresh();
    template <class T>
    static Ref<T> GetCtrl() {
        if (procedure)
            for (auto& system : procedure->battleCtrl)
                if (auto* found = dynamic_cast<T*>(system.Get())) return Ref<T>(found);
        return {};
    }
    template <class T>
    static std::vector<Ref<T>> GetCtrls() {  // all that are one
        std::vector<Ref<T>> all;
        if (procedure)
            for (auto& system : procedure->battleCtrl)
                if (auto* found = dynamic_cast<T*>(system.Get())) all.push_back(Ref<T>(found));
        return all;
    }

    // For samples and tests: a level without a mission, with just these systems, as far as they exist.
    static BattleProcedure& Practise(const std::vector<std::string>& systems);

    static void NextFinishAction(const std::string& log);  // the end of each start step
    static void TryNextNode(PredicateType predicate, const std::vector<std::string>& args);
    static void TrySendEvent(SendEventCondition condition);  // to where the player begins in this node
    static void SkipCurrNode();                              // for developers
    static void OnUpdate();                                  // by SystemUpdate

    static Ref<TaskNode> GetNode(int id);
    static Ref<TaskNode> currNode();
    static Ref<Mission> GetCurMission();  // absent outside levels
    static int missionId();               // 0 outside
    static const Pin<BattleProcedure>& ctrlProcedure() { return procedure; }
    static const char* screen();  // the battle screen of the level's mode
    // Nobody listens yet: what happens now would be lost.
    static bool isBeginning() { return procedure && !procedure->isStartFight; }
    static GameStation gameStation() { return procedure ? GameStation::Battle : GameStation::UI; }

    // Of the battle scene, absent elsewhere.
    static Ref<Transform> root();
    static Ref<Transform> heroRoot();      // the player is made below it
    static Ref<Transform> timelineRoot();  // and cutscenes below this

    static void Clear();  // the run is over

private:
    static void WaitBehindScreens();
    static void OnOpenUI(const std::string& name);
    static void OnCloseUI(const std::string& name);
    static void LoadGraph(EnterNodeType type);  // and begins
    static void GiveUp(const char* why);
    static void Restore();
    static Method ShowSaving();

    static inline Pin<BattleProcedure> procedure;
    static inline bool isLeaving = false;
};
