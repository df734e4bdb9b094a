#include "framework/core/CoreClasses.h"

#include "engine/asset/Scenes.h"
#include "framework/core/events/RedPoint.h"
#include "framework/core/loading/Loading.h"
#include "framework/core/loading/MatLoader.h"
#include "framework/core/run/DeveloperAids.h"
#include "framework/core/settings/Config.h"
#include "framework/core/space/MaskLayer.h"

namespace Module {

void AddCoreClasses() {
    MaskLayer::NameLayers();
    Scenes::isWatched = [] { return !Loading::isAnyOpen(); };
    Classes::Add<Config, MatLoader, RedPoint, DesignSketch>();
}

}  // namespace Module
