#pragma once

#include <string>

#include "framework/core/loading/AssetLoad.h"
#include "framework/core/run/Hook.h"
#include "framework/core/settings/Config.h"
#include "framework/core/waits/AsyncLoadProcess.h"

using Module::E_AnalyticsType;

// What the game reports. The build's table decides what becomes of it.
LAMPLIT_DEFINE_ENUM_FROM(1, AnalyticsType, AdsShow, AdsBtnClick, AdsBegin, AdsEnd, GameStart, GameEnd,
                         CompleteTeach, StartNode, GiftStudy, GetWeapon, EquipWeapon, WeaponUpdate, GetFaqi,
                         EquipFaqi, DrawCard, DrawCardGroup, GetRecipe, FormulaManufacturing, AtlasUnlock,
                         AchievementGet, PlayerDead, MiniGame, Delivery, PlayAnimation, KillBoss,
                         BossKillPlayer, LanternResurrection, GetProps, UseProps, InterProps, PersonIndex,
                         Shiming, ThreeDay, TwoDay, Login, AdsCount)

// The attributes that a provider can be told with a report of this type.
struct AnalysticKeyAttribute {
    std::vector<std::string> key;
    static const AnalysticKeyAttribute& Of(AnalyticsType type);
};

struct AnalysticKeyValue {
    std::string key, value;
};

struct AnalysticEvent {
    LAMPLIT_DESCRIBE(AnalysticEvent, (), analysticChannel, type, targetId, missionId, eventID, jsonEvent)
    E_AnalyticsType analysticChannel = E_AnalyticsType::QxDataAgent;
    AnalyticsType type = AnalyticsType::AdsShow;
    std::string targetId;
    int missionId = 0;  // 0: reported without a mission
    std::string eventID;
    std::string jsonEvent;  // the event's attributes, as the text of a JSON object

    static std::string Convert(const std::vector<AnalysticKeyValue>& list);  // to such a text
};

// The table of one shop: "Config/<shop>/Analystics.asset". "do Reports" logs its entry for whatever the game
// reports from then on.
class AnalyticsAsset : public Module::Asset {
    LAMPLIT_OBJECT(AnalyticsAsset, (Module::Asset), analystic)

public:
    std::vector<AnalysticEvent> analystic;

    // Sends every entry that fits.
    void TrySend(E_AnalyticsType channel, AnalyticsType type, const std::string& targetId,
                 int missionId) const;
};

class AnalyticsEvent {
public:
    static void Init(Module::Pin<Module::AsyncLoadProcess> process);  // start-up step
    static void SendEvent(AnalyticsType type, const std::string& targetId,
                          bool mission);  // with the current mission
    static void SendEvent(AnalyticsType type, const std::string& targetId, int missionId);

    static inline Module::Pin<AnalyticsAsset> channelAsset;
    static inline bool areLogged = false;
    static inline Module::Hook<int()> currentMission{"currentMission"};  // the level's, 0 outside
};
