#include "engine/render/Showing.h"

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>

#include "engine/input/Window.h"
#include "engine/render/Graphics.h"

namespace Engine {

static GLsync underWay = nullptr;

// What is in sight is known: from here on things are drawn.
static struct : Ogre::SceneManager::Listener {
    void postFindVisibleObjects(Ogre::SceneManager*, Ogre::SceneManager::IlluminationRenderStage,
                                Ogre::Viewport*) override {
        Showing::Finish();
    }
} beforeDrawing;

void Showing::Open() {
    Graphics::now->scene->addListener(&beforeDrawing);
}

void Showing::Close() {
    if (underWay) glDeleteSync(std::exchange(underWay, nullptr));
}

void Showing::Drawn() {
    if (Graphics::now->hasCard) return Window::Show();
    underWay = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    glFlush();
}

void Showing::Finish() {
    if (!underWay) return;
    Close();
    Window::Show();
}

void Showing::TryUntil(std::chrono::steady_clock::time_point end) {
    if (!underWay) return;
    auto left = std::chrono::nanoseconds(end - std::chrono::steady_clock::now()).count();
    if (left > 0 && glClientWaitSync(underWay, 0, GLuint64(left)) != GL_TIMEOUT_EXPIRED) Finish();
}

}  // namespace Engine
