#pragma once

#include "framework/core/events/RedPoint.h"
#include "framework/core/objects/IRewardObject.h"
#include "framework/core/waits/AsyncLoadProcess.h"
#include "game/data/MissionTables.h"
#include "game/flow/MissionGraph.h"

LAMPLIT_DEFINE_ENUM(CommonStation,
                    Locked,       // the mission before it isn't complete
                    Unlocked,     // still to be taken through its offer
                    Running,      // granted
                    Playing,      // entered at least once
                    NewComplete,  // once
                    Complete      // more often
)

LAMPLIT_DEFINE_ENUM(GameDifficulte, Normal, Hard, Nightmare)

// One level of the game, for the whole run: how far the player is with it, and its graph once it was entered.
class Mission : public Object, public IRedPoint, public IRewardObject {
public:
    const char* ClassName() const override { return "Mission"; }
    static constexpr const char *Title = "Title", *Des = "Des", *unlockDes = "unlockDes";  // kinds of texts

    static inline std::vector<Pin<Mission>> missionList;           // in the order of the table
    static void Init(Pin<AsyncLoadProcess> process);               // start-up step
    static constexpr int firstNight = 17001, secondNight = 17002;  // ids that the code asks for
    static Ref<Mission> FirstMission();
    static Ref<Mission> Find(int id);
    static int GetMaxCompleteMissionID();

    explicit Mission(Project::Data::MissionData row);
    const Project::Data::MissionData dbData;
    const GameDifficulte difficulte;
    Pin<MissionGraph> editorData;  // of the last entry

    CommonStation station() const { return state; }
    GameMode gameMode() const { return GameMode(dbData.mode); }
    bool exists() const;  // its graph: without one it can't be entered
    std::string des() { return GetText(Des); }
    bool isComplete() const {
        return state == CommonStation::NewComplete || state == CommonStation::Complete;
    }
    float time() const;  // the best one, in seconds; 0 without one
    float crossTime() const { return time(); }
    Pin<IRewardObject> unlockIap();  // the offer that takes it from Unlocked to Running

    void Unlocked(bool trigger);
    void RunningMission();
    void PlayingMission(bool force);
    void Complete(float time);

    // Loads the graph and its objects. Answers with none when the mission has no graph.
    void LoadEditor(EnterNodeType type, std::function<void(const Pin<MissionGraph>&)> callback);
    NodeStation GetNodeStation(int id) const;

    bool redPointIsOn() const override {
        return state == CommonStation::Unlocked || state == CommonStation::Running;
    }
    int stationCode() const override { return 0; }
    float GetReward(float count, RewardFlag flag) override;
    void GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) override;
    std::string GetText(const std::string& type) override;

private:
    void Switch(CommonStation value);
    void SaveStation();
    std::string path() const;  // of the graph

    CommonStation state = CommonStation::Locked;
    Pin<IRewardObject> iap;
};
