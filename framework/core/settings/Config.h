#pragma once

#include "engine/ui/Font.h"
#include "framework/core/settings/ConstKey.h"

namespace Module {

LAMPLIT_DEFINE_ENUM(E_AnalyticsType, GA, FireBase, QxDataAgent, AppsFlyer, Adjust)

LAMPLIT_DEFINE_ENUM(QualityType, Low, Medium, High)

struct AnalysticEventInfo {
    LAMPLIT_DESCRIBE(AnalysticEventInfo, (), channel, analystic)
    ChannelType channel = ChannelType::googlePlay;
    std::vector<E_AnalyticsType> analystic;
};

struct FontInfo {
    LAMPLIT_DESCRIBE(FontInfo, (), lan, font)
    int lan = 0;  // system language number
    Pin<Font> font;
};

struct TerrainSetting {
    LAMPLIT_DESCRIBE(TerrainSetting, (), type, detailDistance, detailDensity)
    QualityType type = QualityType::Low;
    float detailDistance = 100, detailDensity = 1;
};

// What distinguishes this build of the game.
class Config : public Asset {
    LAMPLIT_OBJECT(Config, (Asset), channel, commonButtonAudio, ButtonAnalyticsType, analystic, font,
                   terrainSettings)

public:
    ChannelType channel = ChannelType::googlePlay;
    std::string commonButtonAudio;  // of buttons without a sound of their own
    int ButtonAnalyticsType = 0;
    std::vector<AnalysticEventInfo> analystic;
    std::vector<FontInfo> font;
    std::vector<TerrainSetting> terrainSettings;

    // That of the entry object; the defaults above while there is none.
    static const Config& globleConfig();
};

// Implemented by the entry object.
class IConfig {
public:
    virtual ~IConfig() = default;
    virtual const Pin<Config>& config() const = 0;
};

}  // namespace Module
