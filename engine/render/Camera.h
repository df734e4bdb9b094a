#pragma once

#include "engine/object/Component.h"
#include "engine/render/RenderTexture.h"

namespace Engine {

// Sees along its object's forward axis. Cameras draw by their order, lowest first; an overlay draws over what
// is there, with a depth of its own (the player's hands over the world).
class Camera : public Component {
    LAMPLIT_OBJECT(Camera, (Component), fieldOfView, nearPlane, farPlane, order, overlay, postProcessing,
                   layers, target)

public:
    float fieldOfView = 50;  // degrees, vertical
    float nearPlane = 0.06f, farPlane = 1500;
    int order = 0;
    bool overlay = false;
    bool postProcessing = true;
    std::vector<std::string> layers;  // what it sees; empty: everything
    Pin<RenderTexture> target;        // absent: the screen

    // The enabled camera with the lowest order that draws the world to the screen.
    static Ref<Camera> main();
    // All enabled ones, in drawing order.
    static const std::vector<Camera*>& all();

    bool Draws(const std::string& layer) const;
    float aspect() const;
    // Pixels from the lower left, and in z the metres in front of the camera (negative behind it).
    Vector3 WorldToScreen(const Vector3& point) const;
    Ray ScreenToRay(Vector2 pixels) const;
    // Whether any of this ball can be in the picture.
    bool Sees(const Vector3& middle, float radius) const;

    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace Engine
