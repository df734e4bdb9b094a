#include "engine/render/Renderer.h"

#include "engine/render/Camera.h"

namespace Engine {

struct Texture::Device {};
Texture::~Texture() = default;
Pin<Texture> Texture::Create(int, int, std::vector<uint8_t>, bool) { return New<Texture>(); }

bool Renderer::Open() { return false; }
bool Renderer::isOpen() { return false; }
void Renderer::Close() {}
void Renderer::SetOverlay(std::vector<OverlayBatch>) {}
void Renderer::Draw() {}
bool Renderer::SavePicture(const std::string&) { return false; }
int Renderer::quality() { return 2; }
void Renderer::quality(int) {}
void Renderer::drawInterval(int) {}
int Renderer::batches() { return 0; }

void AddRenderClasses() { Classes::Add<Camera>(); }

}  // namespace Engine
