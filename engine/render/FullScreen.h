#pragma once

#include "engine/render/Graphics.h"

namespace Engine {

// Private to this room: a shader that fills a whole viewport from other pictures.
class FullScreen {
public:
    static void Open();
    static void Close();
    // With the names of its inputs. Null when the shader does not compile.
    static Ogre::Pass* MakePass(const std::string& name, const std::string& shader,
                                const std::vector<std::string>& defines,
                                const std::vector<const char*>& inputs);
    static void Draw(Ogre::Pass* pass, std::initializer_list<Ogre::TexturePtr> inputs, Ogre::Viewport* into);
    static Ogre::Camera* nobody();  // a viewport wants a camera, even where only passes draw
};

}  // namespace Engine
