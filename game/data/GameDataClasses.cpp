#include "game/data/GameDataClasses.h"

#include "engine/loop/State.h"
#include "engine/object/Classes.h"
#include "game/data/AnalyticsCustom.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/HttpCache.h"
#include "game/data/broker/BrantelClient.h"

using namespace Engine;

void AddGameDataClasses() {
    Classes::Add<AnalyticsAsset>();
    Classes::Add<AnalyticsCustom>();
    Classes::Add<Brantel::BrantelClient>();
    State::AddAction("GameServer", [](const std::string& address) { HttpCache::Instance().url = address; });
}
