#include "framework/kit/KitClasses.h"

#include "framework/kit/AgentHear.h"
#include "framework/kit/AgentSee.h"
#include "framework/kit/AudioDataSO.h"
#include "framework/kit/AudioSourceProxy.h"
#include "framework/kit/EffectPlay.h"

namespace Module {

void AddKitClasses() {
    Classes::Add<AgentHear>();
    Classes::Add<AgentSee>();
    Classes::Add<AudioDataSO>();
    Classes::Add<AudioSourceProxy>();
    Classes::Add<TimeEffect>();
}

}  // namespace Module
