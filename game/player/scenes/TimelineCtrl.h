#pragma once

#include "framework/core/loading/AssetLoad.h"
#include "game/flow/BattleSystem.h"
#include "game/player/scenes/PlayerTimelineConfig.h"
#include "game/player/scenes/TimelineController.h"

// The scenes of a level: those that stand in it, by their key, and those that Timeline/PlayerTimelineConfig
// names, which are made when they are first needed. An answer is absent when there is no such scene.
class TimelineCtrl : public BattleSystem {
    LAMPLIT_OBJECT(TimelineCtrl, (BattleSystem))

public:
    using Answer = std::function<void(const Ref<TimelineController>&)>;

    Pin<PlayerTimelineConfig> timelineConfig;

    // False when another has this key.
    bool AddStoryTimeline(const std::string& key, const Ref<TimelineController>& timeline);
    void RemoveStoryTimeline(const std::string& key, const Ref<TimelineController>& timeline);
    Ref<TimelineController> GetStoryTimeline(const std::string& key) const;

    void GetAssTimeline(const IMonster& monster, bool isKill, Answer answer);
    void GetExcuteTimeline(const IMonster& monster, bool isKill, Answer answer);
    void GetGetoutTimeline(const IMonster& monster, Answer answer);
    void GetDeathTimeline(const IMonster& monster, const std::string& skill, Answer answer);
    void GetMonsterShowTimeline(const IMonster& monster, Answer answer);
    void GetEndTimeline(const std::string& key, Answer answer);
    void GetRemoveSealTimeline(Answer answer);
    void GetDengLongTimeline(Answer answer);

    // What is played when the player comes into a level of the Black mode: the nearest, if any is near
    // enough.
    bool AddReviveTimeline(const Ref<TimelineController>& timeline);
    void RemoveReviveTimeline(const Ref<TimelineController>& timeline);
    Ref<TimelineController> GetReviveAnimtion(const Vector3& position) const;

    void BattlePrepare(EnterNodeType enterType) override;

private:
    template <class Config, class Fits>
    void Load(std::vector<Config> PlayerTimelineConfig::*list, Fits fits, std::string Config::*path,
              Answer answer);
    void Load(const std::string& path, Answer answer);

    std::map<std::string, Ref<TimelineController>> storyTimeLine, timelineDic;  // the second by template
    std::vector<Ref<TimelineController>> reviveTimeline;
};
