#define AL_ALEXT_PROTOTYPES
#include "engine/audio/Speakers.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx-presets.h>
#include <AL/efx.h>

#include <fcntl.h>
#include <unistd.h>

#include <cmath>
#include <utility>

namespace Engine {

namespace {

ALCdevice* device = nullptr;
ALCcontext* context = nullptr;
int opened = 0;
int memoryRate = 0;
ALuint slot = 0, effect = 0, lowPass = 0;
ReverbPreset current = ReverbPreset::Off;

bool Begin(const ALCint* attributes) {
    context = alcCreateContext(device, attributes);
    if (!context || !alcMakeContextCurrent(context)) {
        Speakers::Close();
        return false;
    }
    opened++;
    // Distances are worked out by the sources: with volumes, curves and who is heard at all, in one place.
    alDistanceModel(AL_NONE);
    alGenAuxiliaryEffectSlots(1, &slot);
    alGenEffects(1, &effect);
    alEffecti(effect, AL_EFFECT_TYPE, AL_EFFECT_EAXREVERB);
    alAuxiliaryEffectSloti(slot, AL_EFFECTSLOT_AUXILIARY_SEND_AUTO, AL_FALSE);
    alGenFilters(1, &lowPass);
    alFilteri(lowPass, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
    return true;
}

// The system's sound libraries fill the terminal with complaints where there is no sound card.
class Hush {
public:
    Hush() {
        if (saved >= 0 && nowhere >= 0) dup2(nowhere, STDERR_FILENO);
    }
    ~Hush() {
        if (saved >= 0 && nowhere >= 0) dup2(saved, STDERR_FILENO);
        close(saved);
        close(nowhere);
    }

private:
    int saved = dup(STDERR_FILENO), nowhere = open("/dev/null", O_WRONLY);
};

EFXEAXREVERBPROPERTIES Properties(ReverbPreset preset) {
    switch (preset) {
        case ReverbPreset::Off:
        case ReverbPreset::Room:
            return EFX_REVERB_PRESET_ROOM;
        case ReverbPreset::WoodenRoom:
            return EFX_REVERB_PRESET_WOODEN_MEDIUMROOM;
        case ReverbPreset::StoneRoom:
            return EFX_REVERB_PRESET_STONEROOM;
        case ReverbPreset::Hall:
            return EFX_REVERB_PRESET_WOODEN_HALL;
        case ReverbPreset::Corridor:
            return EFX_REVERB_PRESET_STONECORRIDOR;
        case ReverbPreset::Cave:
            return EFX_REVERB_PRESET_CAVE;
        case ReverbPreset::Courtyard:
            return EFX_REVERB_PRESET_CASTLE_COURTYARD;
        case ReverbPreset::Alley:
            return EFX_REVERB_PRESET_ALLEY;
        case ReverbPreset::Forest:
            return EFX_REVERB_PRESET_FOREST;
        case ReverbPreset::Mountains:
            return EFX_REVERB_PRESET_MOUNTAINS;
    }
    return EFX_REVERB_PRESET_GENERIC;
}

}  // namespace

bool Speakers::Open() {
    Close();
    {
        Hush hush;
        device = alcOpenDevice(nullptr);
    }
    // Many at once would clip otherwise.
    const ALCint attributes[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
    return device && Begin(attributes);
}

bool Speakers::OpenInMemory(int samplesPerSecond) {
    Close();
    device = alcLoopbackOpenDeviceSOFT(nullptr);
    const ALCint attributes[] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                                 ALC_FLOAT_SOFT,           ALC_FREQUENCY,   samplesPerSecond,
                                 ALC_OUTPUT_LIMITER_SOFT,  ALC_TRUE,        0};
    memoryRate = samplesPerSecond;
    return device && Begin(attributes);
}

void Speakers::Close() {
    if (context) {
        alDeleteAuxiliaryEffectSlots(1, &slot);
        alDeleteEffects(1, &effect);
        alDeleteFilters(1, &lowPass);
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(context);
    }
    if (device) alcCloseDevice(device);
    context = nullptr;
    device = nullptr;
    memoryRate = 0;
    current = ReverbPreset::Off;
}

bool Speakers::isOpen() {
    return context != nullptr;
}

bool Speakers::isConnected() {
    ALCint isThere = ALC_FALSE;
    if (isOpen()) alcGetIntegerv(device, ALC_CONNECTED, 1, &isThere);
    return isThere;
}

int Speakers::openings() {
    return opened;
}

void Speakers::BeginChanges() {
    alcSuspendContext(context);
}

void Speakers::EndChanges() {
    alcProcessContext(context);
}

void Speakers::SetReverb(ReverbPreset preset) {
    if (preset == current || !isOpen()) return;
    current = preset;
    auto p = Properties(preset);
    const std::pair<ALenum, float> values[] = {
        {AL_EAXREVERB_DENSITY, p.flDensity},
        {AL_EAXREVERB_DIFFUSION, p.flDiffusion},
        {AL_EAXREVERB_GAIN, p.flGain},
        {AL_EAXREVERB_GAINHF, p.flGainHF},
        {AL_EAXREVERB_GAINLF, p.flGainLF},
        {AL_EAXREVERB_DECAY_TIME, p.flDecayTime},
        {AL_EAXREVERB_DECAY_HFRATIO, p.flDecayHFRatio},
        {AL_EAXREVERB_DECAY_LFRATIO, p.flDecayLFRatio},
        {AL_EAXREVERB_REFLECTIONS_GAIN, p.flReflectionsGain},
        {AL_EAXREVERB_REFLECTIONS_DELAY, p.flReflectionsDelay},
        {AL_EAXREVERB_LATE_REVERB_GAIN, p.flLateReverbGain},
        {AL_EAXREVERB_LATE_REVERB_DELAY, p.flLateReverbDelay},
        {AL_EAXREVERB_ECHO_TIME, p.flEchoTime},
        {AL_EAXREVERB_ECHO_DEPTH, p.flEchoDepth},
        {AL_EAXREVERB_MODULATION_TIME, p.flModulationTime},
        {AL_EAXREVERB_MODULATION_DEPTH, p.flModulationDepth},
        {AL_EAXREVERB_HFREFERENCE, p.flHFReference},
        {AL_EAXREVERB_LFREFERENCE, p.flLFReference},
    };
    for (auto& [name, value] : values) alEffectf(effect, name, value);
    alAuxiliaryEffectSloti(slot, AL_EFFECTSLOT_EFFECT,
                           preset == ReverbPreset::Off ? AL_EFFECT_NULL : ALint(effect));
}

unsigned Speakers::reverb() {
    return slot;
}

unsigned Speakers::filter() {
    return lowPass;
}

std::vector<float> Speakers::Render(float seconds) {
    if (!memoryRate) return {};
    std::vector<float> samples(size_t(std::lround(seconds * float(memoryRate))) * 2);
    alcRenderSamplesSOFT(device, samples.data(), ALCsizei(samples.size() / 2));
    return samples;
}

}  // namespace Engine
