#pragma once

#include <string>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/math/Shapes.h"
#include "engine/object/Fields.h"
#include "game/flow/BattleTypes.h"

// A scene of the world that a node adds or removes: "Scenes_01_Night", or "*Scenes_01_Night" to give the
// light, too.
struct SceneSetting {
    LAMPLIT_DESCRIBE(SceneSetting, (), runtimeLoad, sceneName)
    bool runtimeLoad = false;
    std::string sceneName;
    static const std::vector<std::string> scene;  // names for them; not all are there
};
void ReadValue(Engine::Reader& reader, const Engine::Json& json,
               SceneSetting& scene);  // one that isn't there is a fault

LAMPLIT_DEFINE_ENUM_FROM(1, FogMode, Linear, Exponential, ExponentialSquared)

// A fog that a node can change to.
struct fogSetting {
    LAMPLIT_DESCRIBE(fogSetting, (), index, sceneName, fadeCurve, fogColor, fogMode, Start, End, density)
    int index = 0;
    std::string sceneName;
    Curve fadeCurve = Curve::Linear(0, 0, 1, 1);
    Color fogColor{0.15f, 0.29f, 0.41f, 1};
    FogMode fogMode = FogMode::Linear;
    float Start = 0, End = 60;  // metres, of the linear one
    float density = 0.02f;      // of the others
};

// What surrounds a stretch of a level.
struct NodeSetting {
    LAMPLIT_DESCRIBE(NodeSetting, (), loadScene, unloadScene, bgm, frog)
    std::vector<SceneSetting> loadScene, unloadScene;
    std::string bgm;  // the music from its beginning on
    std::vector<fogSetting> frog;
};
void ReadValue(Engine::Reader& reader, const Engine::Json& json,
               NodeSetting& setting);  // music that isn't there is a fault
