#include "framework/kit/KitClasses.h"

#include "framework/kit/AudioDataSO.h"
#include "framework/kit/AudioSourceProxy.h"
#include "framework/kit/EffectPlay.h"

namespace Module {

void AddKitClasses() {
    Classes::Add<AudioDataSO>();
    Classes::Add<AudioSourceProxy>();
    Classes::Add<TimeEffect>();
}

}  // namespace Module
