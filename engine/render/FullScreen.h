#pragma once

#include "engine/render/Graphics.h"

namespace Engine {

// Private to this room: a shader that fills a whole viewport from other pictures.
class FullScreen {
public:
    static void Open();
    static void Close();
    // The shader's inputs are called scene, glow and wideGlow.
    static Ogre::Pass* MakePass(const std::string& name, const char* shader, const std::vector<std::string>& defines, int inputs);
    static void Draw(Ogre::Pass* pass, std::initializer_list<Ogre::TexturePtr> inputs, Ogre::Viewport* into);
    static Ogre::Camera* nobody();  // a viewport wants a camera, even where only passes draw
};

}  // namespace Engine
