#pragma once

#include "engine/render/Graphics.h"
#include "engine/render/Material.h"

namespace Engine {

// Private to this room: the techniques of each material for the three ways in which pictures are drawn, made
// when the first picture asks for them.
class Materials {
public:
    // How a picture is drawn: 0 and 1 are finished in one go, 0 without bumps, and 2 has highlights.
    static const char* Scheme(int quality);
    struct Needs {
        bool touched;  // it dissolves, freezes, flashes or fades
        bool turning;  // the figures of a lantern turn on it
        bool joined;   // parts of a puppet that each move
    };
    // Plain paper when absent. What a thing doesn't need it doesn't pay for.
    static Ogre::MaterialPtr Use(Material* material, Needs needs = {});
    // The same for what may be struck or fade: that one is made ready, too.
    static Ogre::MaterialPtr UseTouchable(Material* material, Needs needs);
    // Another one, with the figures of a lantern turning on it.
    static Ogre::MaterialPtr Turned(const Ogre::Material& material);
    // Draws an unseen spot of each that this kind of picture has not shown yet: its shader is then ready
    // before the player turns to a thing of it, meets its monster or strikes it. As long as nobody sees the
    // world, some of what will be there gets its pictures, too.
    static void MakeReady(int quality, Ogre::Viewport& into, bool isSeen);
    static bool areReady();
    // The player chose another quality: what only the one before needed goes, compiled shaders above all.
    static void Leave(int quality);
    static void DropPrograms();                                     // that nothing is drawn by any more
    static const Material& Source(const Ogre::Material& material);  // what it was made from
    // The same, if nothing is seen through it and it stays where it is.
    static const Material* Wall(const Ogre::Material& material);
    // Lets go of materials that nothing shows any more.
    static void Forget();
    static void Open();
    static void Clear();
};

}  // namespace Engine
