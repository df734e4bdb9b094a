#include "framework/core/CoreClasses.h"

#include "framework/core/Config.h"
#include "framework/core/DeveloperAids.h"
#include "framework/core/MaskLayer.h"
#include "framework/core/MatLoader.h"
#include "framework/core/RedPoint.h"

namespace Module {

void AddCoreClasses() {
    MaskLayer::NameLayers();
    Classes::Add<Config>();
    Classes::Add<MatLoader>();
    Classes::Add<RedPoint>();
    Classes::Add<DesignSketch>();
}

}  // namespace Module
