#pragma once

#include "engine/math/Shapes.h"
#include "engine/object/SceneObject.h"
#include "engine/render/ScreenEffect.h"

namespace Module {
using namespace Engine;

// What a scene wants of its pictures. Of several of a kind the one that was enabled last holds.
class VolumeComponent : public Component {
    LAMPLIT_OBJECT(VolumeComponent, (Component), enableEffect)

public:
    bool enableEffect = true;

    template <class T>
    static const T* Wanted() {
        for (auto one = live().rbegin(); one != live().rend(); ++one)
            if (auto* found = dynamic_cast<const T*>(*one)) return found->enableEffect ? found : nullptr;
        return nullptr;
    }
    void OnEnabled() override { live().push_back(this); }
    void OnDisabled() override { std::erase(live(), this); }

private:
    static std::vector<VolumeComponent*>& live();
};

// Lines slip sideways, colours drift apart.
class GlitchEffect : public VolumeComponent {
    LAMPLIT_OBJECT(GlitchEffect, (VolumeComponent), scanLineJitter, colorDrift)

public:
    float scanLineJitter = 0.17f, colorDrift = 0;  // 0 to 1
};

// A small light goes along with the player.
class PointLightEffect : public VolumeComponent {
    LAMPLIT_OBJECT(PointLightEffect, (VolumeComponent))
};

// Looks after a shader over the finished picture.
class PictureFeature : public Component {
    LAMPLIT_OBJECT(PictureFeature, (Component))

public:
    void OnAfterFrame() override;
    void OnDisabled() override;

protected:
    explicit PictureFeature(const char* shader) : shader(shader) {}
    using Values = std::map<std::string, Vector4>;
    virtual bool Prepare(Values& values) const = 0;  // false: it isn't wanted just now

private:
    const char* shader;
    Ref<ScreenEffect> pass;
};

class GlitchEffectFeature : public PictureFeature {
    LAMPLIT_OBJECT(GlitchEffectFeature, (PictureFeature))

public:
    GlitchEffectFeature() : PictureFeature("ScreenEffect/HologramBlockPE") {}

private:
    bool Prepare(Values& values) const override;
};

class PointLightFeature : public PictureFeature {
    LAMPLIT_OBJECT(PointLightFeature, (PictureFeature))

public:
    PointLightFeature() : PictureFeature("Custom/FakePointLight") {}

private:
    bool Prepare(Values&) const override { return VolumeComponent::Wanted<PointLightEffect>(); }
};

// On a camera: a bright line that sweeps through the world.
class ScreenDepthScan : public PictureFeature {
    LAMPLIT_OBJECT(ScreenDepthScan, (PictureFeature), scanValue, scanLineWidth, scanLightStrength,
                   scanLineColor)

public:
    ScreenDepthScan() : PictureFeature("DepthTexture/ScreenDepthScan") {}
    float scanValue = 0.85f;  // 0 near the eye, 1 at the horizon
    float scanLineWidth = 0.02f;
    float scanLightStrength = 10;
    Color scanLineColor;

private:
    bool Prepare(Values& values) const override;
};

// The looks that the whole game can take on, by number: 0 the living world; 1 and 2 what lies behind death.
class RenderData : public Component {
    LAMPLIT_OBJECT(RenderData, (Component), rendererFeatures)

public:
    static inline Ref<RenderData> current;           // of the running game
    std::vector<Ref<SceneObject>> rendererFeatures;  // each draws while it is active

    void OnCreated() override { current = this; }

    void SetActive(int feature, bool active);
    bool IsActive(int feature) const;
    void ShowLiving();  // and nothing else
};

}  // namespace Module
