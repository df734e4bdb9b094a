#pragma once

#include "engine/render/Graphics.h"
#include "engine/render/Material.h"

namespace Engine {

// Private to this room: the techniques of each material for the three ways in which pictures are drawn, made
// when the first picture asks for them.
class Materials {
public:
    // How a picture is drawn: 0 is finished in one go, 1 has no highlights, 2 everything. Figures turn where
    // the revival lantern is near; elsewhere nothing pays for them.
    static const char* Scheme(int quality, bool turning);
    // Plain paper when absent. Things that dissolve, freeze, flash or fade need a dearer one.
    static Ogre::MaterialPtr Use(Material* material, bool touched = false);
    // Whether there are some that no picture has asked for yet.
    static bool TakeNew();
    static void Open();
    static void Clear();
};

}  // namespace Engine
