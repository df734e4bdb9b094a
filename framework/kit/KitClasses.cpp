#include "framework/kit/KitClasses.h"

#include "framework/core/run/Above.h"
#include "framework/kit/AgentHear.h"
#include "framework/kit/AgentSee.h"
#include "framework/kit/AnimationCallback.h"
#include "framework/kit/AudioDataSO.h"
#include "framework/kit/AudioEnvironment.h"
#include "framework/kit/AudioManager.h"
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
    Classes::Add<AgentHear, AgentSee, AnimationCallback, AudioDataSO, AudioEnvironment, AudioRoom,
                 AudioRoomPortal, AudioSourceProxy, GlitchEffect, GlitchEffectFeature, ItemProxy, MoveEffect,
                 MySpringBone, NormalEffect, ParticleEffect, PlayerEar, PointLightEffect, PointLightFeature,
                 RenderData, ScreenDepthScan, StationMachineCallback, TimeEffect>();
    Above::pauseSounds = AudioManager::PauseAll;
    Above::resumeSounds = AudioManager::ResumeAll;
}

}  // namespace Module
