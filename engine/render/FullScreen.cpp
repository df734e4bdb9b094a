#include "engine/render/FullScreen.h"

#include "engine/render/PixelValues.h"

namespace Engine {

static Ogre::VertexData* triangle = nullptr;
static Ogre::Camera* camera = nullptr;

void FullScreen::Open() {
    triangle = OGRE_NEW Ogre::VertexData;
    triangle->vertexDeclaration->addElement(0, 0, Ogre::VET_FLOAT2, Ogre::VES_POSITION);
    triangle->vertexCount = 3;
    const float corners[] = {-1, -1, 3, -1, -1, 3};  // one triangle that covers everything
    auto buffer = Ogre::HardwareBufferManager::getSingleton().createVertexBuffer(
        8, 3, Ogre::HardwareBuffer::HBU_STATIC_WRITE_ONLY);
    buffer->writeData(0, sizeof corners, corners);
    triangle->vertexBufferBinding->setBinding(0, buffer);
    camera = Graphics::now->scene->createCamera("nobody");
}

void FullScreen::Close() {
    OGRE_DELETE triangle;
    triangle = nullptr;
}

Ogre::Camera* FullScreen::nobody() {
    return camera;
}

Ogre::Pass* FullScreen::MakePass(const std::string& name, const std::string& shader,
                                 const std::vector<std::string>& defines,
                                 const std::vector<const char*>& inputs) {
    std::string program = Graphics::Program(shader, defines);
    if (Ogre::HighLevelGpuProgramManager::getSingleton().getByName(program, "General")->hasCompileError())
        return nullptr;
    auto material = Ogre::MaterialManager::getSingleton().create(name, "General");
    auto* pass = material->getTechnique(0)->getPass(0);
    pass->setVertexProgram(Graphics::Program("Screen.vert", {}));
    pass->setFragmentProgram(program);
    pass->setDepthCheckEnabled(false);
    pass->setDepthWriteEnabled(false);
    pass->setCullingMode(Ogre::CULL_NONE);
    for (size_t i = 0; i < inputs.size(); i++) {
        auto* unit = pass->createTextureUnitState();
        unit->setTextureAddressingMode(Ogre::TextureUnitState::TAM_CLAMP);
        unit->setTextureFiltering(Ogre::TFO_BILINEAR);
    }
    auto parameters = pass->getFragmentProgramParameters();
    parameters->setIgnoreMissingParams(true);
    int sampler = 0;
    for (const char* input : inputs) parameters->setNamedConstant(input, sampler++);
    PixelValues::TellOf(*parameters);
    parameters->addSharedParameters(Graphics::now->frame);
    material->load();
    return pass;
}

void FullScreen::Draw(Ogre::Pass* pass, std::initializer_list<Ogre::TexturePtr> inputs,
                      Ogre::Viewport* into) {
    unsigned short unit = 0;
    for (auto& input : inputs) pass->getTextureUnitState(unit++)->setTexture(input);
    // Textures begin at the top, the window at the bottom.
    pass->getVertexProgramParameters()->setNamedConstant(
        "up", into->getTarget()->requiresTextureFlipping() ? 1.0f : -1.0f);
    Ogre::RenderOperation operation;
    operation.vertexData = triangle;
    operation.operationType = Ogre::RenderOperation::OT_TRIANGLE_LIST;
    operation.useIndexes = false;
    Graphics::now->scene->manualRender(&operation, pass, into, Ogre::Affine3::IDENTITY,
                                       Ogre::Affine3::IDENTITY, Ogre::Matrix4::IDENTITY);
}

}  // namespace Engine
