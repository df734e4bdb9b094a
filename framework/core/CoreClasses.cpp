#include "framework/core/CoreClasses.h"

#include "engine/asset/Scenes.h"
#include "framework/core/Config.h"
#include "framework/core/DeveloperAids.h"
#include "framework/core/Loading.h"
#include "framework/core/MaskLayer.h"
#include "framework/core/MatLoader.h"
#include "framework/core/RedPoint.h"

namespace Module {

void AddCoreClasses() {
    MaskLayer::NameLayers();
    Scenes::isWatched = [] { return !Loading::isAnyOpen(); };
    Classes::Add<Config, MatLoader, RedPoint, DesignSketch>();
}

}  // namespace Module
