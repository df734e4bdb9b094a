#include "engine/render/Lighting.h"

namespace Engine {

constexpr float faintest = 0.01f;  // nobody would see it, and every pixel would pay for it

Lighting& Lighting::now() {
    static Lighting lighting;
    return lighting;
}

const Ogre::LightList* Lighting::objectQueryLights(const Ogre::MovableObject* object) {
    const Ogre::AxisAlignedBox& box = object->getWorldBoundingBox();
    found.clear();
    for (Ogre::Light* light : Graphics::now->scene->_getLightsAffectingFrustum()) {
        float away = box.squaredDistance(light->getDerivedPosition()), range = light->getAttenuationRange();
        float reach = 1 - away / (range * range);
        if (reach <= 0) continue;
        const Ogre::ColourValue& colour = light->getDiffuseColour();
        float strength =
            (colour.r + colour.g + colour.b) * reach * reach / (away + light->getAttenuationConstant());
        if (strength > faintest) found.push_back({strength, light});
    }
    size_t count = std::min<size_t>(found.size(), lampsPerObject);
    std::partial_sort(found.begin(), found.begin() + ptrdiff_t(count), found.end(),
                      [](auto& a, auto& b) { return a.first > b.first; });
    chosen.clear();
    for (size_t i = 0; i < count; i++) chosen.push_back(found[i].second);
    return &chosen;
}

}  // namespace Engine
