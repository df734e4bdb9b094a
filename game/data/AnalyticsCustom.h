#pragma once

#include "framework/core/run/MonoSingleton.h"

// What is told about the player over time: first and last start, advertisements watched.
class AnalyticsCustom : public Module::MonoSingleton<AnalyticsCustom> {
    LAMPLIT_OBJECT(AnalyticsCustom, (Module::MonoSingleton<AnalyticsCustom>))

public:
    static constexpr const char* firstStart = "AnalyticsCustom_firstStart";
    static constexpr const char* firstAdTime = "AnalyticsCustom_firstAdTime";
    static constexpr const char* lastAdTime = "AnalyticsCustom_lastAdTime";

    void GameSart();  // at the end of the start-up
    void ExitGame() {}
    void OnWatchAD();

    void OnStart() override;
};
