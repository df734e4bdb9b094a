/*
 * Turns what the game reports into provider events by looking it up in a table. Init loads the
 * table of the build's channel into channelAsset, and SendEvent passes each report to TrySend,
 * which forwards the matching entries to the bridge. Until the table is there, reports are
 * dropped. With areLogged set, SendEvent also logs an entry in the table's own form, with
 * attribute names taken from AnalysticKeyAttribute::Of.
 */
#include "game/data/AnalyticsEvent.h"

#include <map>

#include "engine/object/Fields.h"
#include "framework/core/run/EndOfRun.h"
#include "framework/data/Channel.h"
#include "framework/data/SDKManager.h"

using namespace Module;

const AnalysticKeyAttribute& AnalysticKeyAttribute::Of(AnalyticsType type) {
    using enum AnalyticsType;
    static const std::map<AnalyticsType, AnalysticKeyAttribute> keys = {
        {GameStart, {{"ectype_id"}}},
        {GameEnd, {{"ectype_id", "ectype_result"}}},
        {CompleteTeach, {{"guide_id"}}},
        {StartNode, {{"ectype_id", "main_id"}}},
        {GiftStudy, {{"taoism_id"}}},
        {GetWeapon, {{"sword_id"}}},
        {EquipWeapon, {{"sword_id"}}},
        {WeaponUpdate, {{"sword_id", "level_id"}}},
        {GetFaqi, {{"faqi_id"}}},
        {EquipFaqi, {{"faqi_id"}}},
        {DrawCard, {{"draw_once"}}},
        {DrawCardGroup, {{"draw_ten"}}},
        {GetRecipe, {{"formula_id"}}},
        {FormulaManufacturing, {{"formula_id"}}},
        {AtlasUnlock, {{"atlas_id"}}},
        {AchievementGet, {{"achievement_claim"}}},
        {PlayerDead, {{"killed"}}},
        {Delivery, {{"cross_id"}}},
        {PlayAnimation, {{"ectype_id", "main_id"}}},
        {KillBoss, {{"ectype_id", "main_id"}}},
        {BossKillPlayer, {{"ectype_id", "main_id"}}},
        {LanternResurrection, {{"ectype_id", "main_id"}}},
        {UseProps, {{"ectype_id", "main_id"}}},
        {InterProps, {{"ectype_id", "main_id"}}},
    };
    static const AnalysticKeyAttribute all{{"ad_id"}};
    auto found = keys.find(type);
    // Types without a line in the map, such as AdsShow or Login, get the single attribute ad_id.
    // The reference points into a static, so it outlives the call.
    return found == keys.end() ? all : found->second;
}

std::string AnalysticEvent::Convert(const std::vector<AnalysticKeyValue>& list) {
    // The ordered kind keeps the attributes in the order of the list, where the default one would
    // sort them by name. A key given twice keeps its first place and takes the last value.
    auto object = nlohmann::ordered_json::object();
    for (auto& [key, value] : list) object[key] = value;
    return object.dump();
}

// What to write into the table for this report; the provider's names are still to be filled in.
static void LogEntry(AnalyticsType type, const std::string& targetId, int missionId) {
    AnalysticEvent entry;
    entry.type = type;
    entry.targetId = targetId;
    entry.missionId = missionId;
    std::vector<AnalysticKeyValue> values;
    for (auto& key : AnalysticKeyAttribute::Of(type).key) values.push_back({key, ""});
    entry.jsonEvent = AnalysticEvent::Convert(values);
    Log::Info("reported: ", WriteValue(entry).dump());
}

void AnalyticsAsset::TrySend(E_AnalyticsType channel, AnalyticsType type, const std::string& targetId,
                             int missionId) const {
    auto& bridge = SDK::SDKManager::GetInstance().MyAnalyticsSDK;
    // There are no wildcards: an entry with missionId 0 does not match a report sent with mission
    // 3. The loop goes on after a match, so one report can send several events.
    for (auto& entry : analystic)
        if (bridge && entry.analysticChannel == channel && entry.type == type &&
            entry.missionId == missionId && entry.targetId == targetId)
            bridge->OnEvent(entry.eventID, entry.jsonEvent, channel);
}

void AnalyticsEvent::Init(Pin<AsyncLoadProcess> process) {
    process->Reset();
    std::string address = ConstKey::GetChannelConfig(Channel::channel()) + "/Analystics.asset";
    // The process completes in the callback, so this start-up step stays open until the load has
    // answered.
    AssetLoad::LoadAsset<AnalyticsAsset>(address, [process](auto& asset) {
        channelAsset = asset;  // without one, nothing is reported
        EndOfRun::Add([] { channelAsset = nullptr; });
        process->SetComplete();
    });
}

// With mission true the level's number is looked up now, so during mission 12 this sends 12; false
// sends 0. The type of the third argument picks the overload: a bool comes here, an int goes to
// the other.
void AnalyticsEvent::SendEvent(AnalyticsType type, const std::string& targetId, bool mission) {
    SendEvent(type, targetId, mission ? currentMission() : 0);
}

void AnalyticsEvent::SendEvent(AnalyticsType type, const std::string& targetId, int missionId) {
    // Logged before the table is consulted, so a report shows up even when no entry fits or no
    // table is loaded.
    if (areLogged) LogEntry(type, targetId, missionId);
    if (channelAsset) channelAsset->TrySend(E_AnalyticsType::QxDataAgent, type, targetId, missionId);
}
