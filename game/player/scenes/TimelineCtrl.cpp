#include "game/player/scenes/TimelineCtrl.h"

#include "game/flow/BattleController.h"

void TimelineCtrl::BattlePrepare(EnterNodeType) {
    AssetLoad::LoadAsset<PlayerTimelineConfig>("Timeline/PlayerTimelineConfig.asset",
                                               [self = Ref<TimelineCtrl>(this)](auto& config) {
                                                   if (self) self->timelineConfig = config;
                                               });
}

bool TimelineCtrl::AddStoryTimeline(const std::string& key, const Ref<TimelineController>& timeline) {
    auto& place = storyTimeLine[key];
    if (place) return false;
    place = timeline;
    return true;
}

void TimelineCtrl::RemoveStoryTimeline(const std::string& key, const Ref<TimelineController>& timeline) {
    auto found = storyTimeLine.find(key);
    if (found != storyTimeLine.end() && found->second == timeline) storyTimeLine.erase(found);
}

Ref<TimelineController> TimelineCtrl::GetStoryTimeline(const std::string& key) const {
    auto found = storyTimeLine.find(key);
    return found == storyTimeLine.end() ? Ref<TimelineController>() : found->second;
}

bool TimelineCtrl::AddReviveTimeline(const Ref<TimelineController>& timeline) {
    auto& all = reviveTimeline;
    if (std::find(all.begin(), all.end(), timeline) != all.end()) return false;
    all.push_back(timeline);
    return true;
}

void TimelineCtrl::RemoveReviveTimeline(const Ref<TimelineController>& timeline) {
    std::erase(reviveTimeline, timeline);
}

Ref<TimelineController> TimelineCtrl::GetReviveAnimtion(const Vector3& position) const {
    Ref<TimelineController> nearest;
    float least = 1000;
    for (auto& one : reviveTimeline) {
        if (!one) continue;
        float distance = (one->transform().position() - position).Length();
        if (distance < least) nearest = one, least = distance;
    }
    return nearest;
}

template <class Config, class Fits>
void TimelineCtrl::Load(std::vector<Config> PlayerTimelineConfig::*list, Fits fits, std::string Config::*path,
                        Answer answer) {
    if (!timelineConfig) return answer({});
    auto& all = (*timelineConfig).*list;
    auto one = std::find_if(all.begin(), all.end(), fits);
    if (one == all.end()) return answer({});
    Vector3 place;
    if constexpr (requires { one->stands; }) place = one->stands;
    Load((*one).*path, [answer, place](auto& made) {
        if (made) made->monsterPoint = place;  // others may share it
        answer(made);
    });
}

void TimelineCtrl::Load(const std::string& path, Answer answer) {
    if (path.empty()) return answer({});
    if (auto& made = timelineDic[path]) return answer(made);
    AssetLoad::LoadSceneObject<TimelineController>(
        path, BattleController::timelineRoot(), [self = Ref<TimelineCtrl>(this), path, answer](auto& made) {
            if (made) made->sceneObject().SetActive(false);
            if (self) self->timelineDic[path] = made;
            answer(made);
        });
}

static auto Of(const IMonster& monster) {
    return [model = monster.modelName()](auto& config) {
        return config.monster == model || config.monster.name.empty();
    };
}

void TimelineCtrl::GetAssTimeline(const IMonster& monster, bool isKill, Answer answer) {
    Load(&PlayerTimelineConfig::assMonsterConfigs, Of(monster),
         isKill ? &AssMonsterConfig::killTimeline : &AssMonsterConfig::noKillTimeline, std::move(answer));
}

void TimelineCtrl::GetExcuteTimeline(const IMonster& monster, bool isKill, Answer answer) {
    Load(&PlayerTimelineConfig::excuteMonsterConfigs, Of(monster),
         isKill ? &ExcuteMonsterConfig::timeline : &ExcuteMonsterConfig::noKillTimeline, std::move(answer));
}

void TimelineCtrl::GetGetoutTimeline(const IMonster& monster, Answer answer) {
    Load(&PlayerTimelineConfig::getoutConfigs, Of(monster), &GetOutConfig::timeline, std::move(answer));
}

void TimelineCtrl::GetDeathTimeline(const IMonster& monster, const std::string& skill, Answer answer) {
    auto fits = [&, isOf = Of(monster)](auto& config) {
        return isOf(config) && (!config.someSkill || config.skillName == skill);
    };
    Load(&PlayerTimelineConfig::deathConfigs, fits, &DeathConfig::timeline, std::move(answer));
}

void TimelineCtrl::GetMonsterShowTimeline(const IMonster& monster, Answer answer) {
    Load(&PlayerTimelineConfig::monsterShowConfigs, Of(monster), &MonserShowConfig::timeline,
         std::move(answer));
}

void TimelineCtrl::GetEndTimeline(const std::string& key, Answer answer) {
    Load(
        &PlayerTimelineConfig::endAnimConfig, [&](auto& config) { return config.key == key; },
        &EndAnimConfig::timeline, std::move(answer));
}

void TimelineCtrl::GetRemoveSealTimeline(Answer answer) {
    Load(timelineConfig ? timelineConfig->removeSeal : "", std::move(answer));
}

void TimelineCtrl::GetDengLongTimeline(Answer answer) {
    Load(timelineConfig ? timelineConfig->dengLong : "", std::move(answer));
}
