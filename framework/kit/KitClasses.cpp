#include "framework/kit/KitClasses.h"

#include "framework/kit/AgentHear.h"
#include "framework/kit/AgentSee.h"
#include "framework/kit/AnimationCallback.h"
#include "framework/kit/AudioDataSO.h"
#include "framework/kit/AudioEnvironment.h"
#include "framework/kit/AudioRoom.h"
#include "framework/kit/AudioSourceProxy.h"
#include "framework/kit/EffectBase.h"
#include "framework/kit/ItemProxy.h"
#include "framework/kit/MySpringBone.h"
#include "framework/kit/PlayerEar.h"
#include "framework/kit/RenderFeatures.h"
#include "framework/kit/StateMachineCtrl.h"

namespace Module {

void AddKitClasses() {
    Classes::Add<AgentHear>();
    Classes::Add<AgentSee>();
    Classes::Add<AnimationCallback>();
    Classes::Add<AudioDataSO>();
    Classes::Add<AudioEnvironment>();
    Classes::Add<AudioRoom>();
    Classes::Add<AudioRoomPortal>();
    Classes::Add<AudioSourceProxy>();
    Classes::Add<GlitchEffect>();
    Classes::Add<GlitchEffectFeature>();
    Classes::Add<ItemProxy>();
    Classes::Add<MySpringBone>();
    Classes::Add<NormalEffect>();
    Classes::Add<ParticleEffect>();
    Classes::Add<PlayerEar>();
    Classes::Add<PointLightEffect>();
    Classes::Add<PointLightFeature>();
    Classes::Add<RenderData>();
    Classes::Add<ScreenDepthScan>();
    Classes::Add<StationMachineCallback>();
    Classes::Add<TimeEffect>();
}

}  // namespace Module
