#include "framework/kit/KitClasses.h"

#include "framework/kit/AudioDataSO.h"
#include "framework/kit/AudioSourceProxy.h"

namespace Module {

void AddKitClasses() {
    Classes::Add<AudioDataSO>();
    Classes::Add<AudioSourceProxy>();
}

}  // namespace Module
