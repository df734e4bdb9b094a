#pragma once

#include "engine/render/Graphics.h"

namespace Engine {

// Gives each thing the lamps that shine brightest on it: a great lantern far off before a candle near by.
class Lighting : public Ogre::MovableObject::Listener {
public:
    static Lighting& now();
    const Ogre::LightList* objectQueryLights(const Ogre::MovableObject* object) override;

private:
    std::vector<std::pair<float, Ogre::Light*>> found;
    Ogre::LightList chosen;  // read before the next one is asked for
};

}  // namespace Engine
