#include "framework/kit/RenderFeatures.h"

#include "engine/math/Scalar.h"
#include "engine/render/Camera.h"

namespace Module {

std::vector<VolumeComponent*>& VolumeComponent::live() {
    static std::vector<VolumeComponent*> all;
    return all;
}

// The pass stands on the same object and is enabled only while it draws: none costs nothing.
void PictureFeature::OnAfterFrame() {
    if (!pass) {
        pass = sceneObject().AddComponent<ScreenEffect>();
        pass->shader = shader;
    }
    auto camera = Camera::main();
    pass->enabled(camera && camera->postProcessing && Prepare(pass->values));
}
void PictureFeature::OnDisabled() {
    if (pass) pass->enabled(false);
}

bool GlitchEffectFeature::Prepare(Values& values) const {
    auto* glitch = VolumeComponent::Wanted<GlitchEffect>();
    if (!glitch) return false;
    float jitter = glitch->scanLineJitter;
    values["_Params"] = {jitter * jitter * jitter * 0.05f + 0.002f, Clamp01(1 - 1.2f * jitter),
                         glitch->colorDrift * 0.04f, 606.11f};
    return true;
}

bool ScreenDepthScan::Prepare(Values& values) const {
    float value = std::min(0.95f, 1 - scanValue);
    auto plain = [](float number) { return Vector4(number, 0, 0, 0); };
    values = {{"_ScanValue", plain(value < 0.0005f ? 1 : value)},
              {"_ScanLineWidth", plain(scanLineWidth)},
              {"_ScanLightStrength", plain(scanLightStrength)},
              {"_ScanLineColor", {scanLineColor.r, scanLineColor.g, scanLineColor.b, scanLineColor.a}}};
    return true;
}

void RenderData::SetActive(int feature, bool active) {
    rendererFeatures.at(size_t(feature))->SetActive(active);
}
void RenderData::ShowLiving() {
    for (auto& look : rendererFeatures) look->SetActive(look == rendererFeatures.front());
}
bool RenderData::IsActive(int feature) const {
    return rendererFeatures.at(size_t(feature))->activeSelf();
}

}  // namespace Module
