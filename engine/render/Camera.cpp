/*
 * Keeps the enabled cameras in drawing order and converts between the world and the picture. The
 * conversions share one measure, the tangent of half the vertical field of view, which the aspect
 * widens sideways.
 */
#include "engine/render/Camera.h"

#include "engine/math/Scalar.h"
#include "engine/object/SceneObject.h"
#include "engine/platform/Screen.h"
#include "engine/render/Picture.h"

namespace Engine {

static std::vector<Camera*> cameras;

void Camera::OnEnabled() {
    // Behind those of equal order, so that among equals the one enabled later draws later.
    auto place = std::upper_bound(cameras.begin(), cameras.end(), order,
                                  [](int o, Camera* c) { return o < c->order; });
    cameras.insert(place, this);
}

void Camera::OnDisabled() {
    std::erase(cameras, this);
    Picture::Forget(*this);
}

const std::vector<Camera*>& Camera::all() {
    // An enabled camera's order may be written at any time, hence the sorting at each call; being
    // stable, it leaves equals as they were. Callers get the list itself, so none may be enabled
    // or disabled while they walk over it.
    std::stable_sort(cameras.begin(), cameras.end(),
                     [](Camera* a, Camera* b) { return a->order < b->order; });
    return cameras;
}

Ref<Camera> Camera::main() {
    for (Camera* camera : all())
        if (!camera->target && !camera->overlay) return Ref<Camera>(camera);
    return {};
}

bool Camera::Draws(const std::string& layer) const {
    return layers.empty() || std::find(layers.begin(), layers.end(), layer) != layers.end();
}

float Camera::aspect() const {
    return target ? float(target->width()) / float(target->height()) : Screen::aspect();
}

Vector3 Camera::WorldToScreen(const Vector3& point) const {
    Vector3 seen = transform().rotation().Inverse() * (point - transform().position());
    float height = target ? float(target->height()) : float(Screen::height());
    // On the plane of the camera itself there is no direction to speak of; a point just before it stands in.
    float depth = std::abs(seen.z) < 1e-5f ? 1e-5f : seen.z;
    // Pixels for one metre at this depth: 720 high, 90 degrees and 2 metres away make 180, so a
    // point 1 metre to the right lands at 640 + 180 = 820 on a screen 1280 wide. The absolute
    // depth keeps points behind the camera from being mirrored; their negative z tells them apart.
    float scale = height / (2 * std::tan(fieldOfView * toRadians / 2)) / std::abs(depth);
    return {height * aspect() / 2 + seen.x * scale, height / 2 + seen.y * scale, seen.z};
}

Ray Camera::ScreenToRay(Vector2 pixels) const {
    float height = target ? float(target->height()) : float(Screen::height());
    // How far the ray leans for each pixel, at a depth of 1. With the same 90 degrees and 720
    // pixels, x = 820 leans (820 - 640) / 360 = 0.5.
    float reach = std::tan(fieldOfView * toRadians / 2) * 2 / height;
    Vector3 way{(pixels.x - height * aspect() / 2) * reach, (pixels.y - height / 2) * reach, 1};
    return {transform().position(), (transform().rotation() * way).Normalized()};
}

bool Camera::Sees(const Vector3& middle, float radius) const {
    Vector3 seen = transform().rotation().Inverse() * (middle - transform().position());
    if (seen.z < nearPlane - radius || seen.z > farPlane + radius) return false;
    float up = std::tan(fieldOfView * toRadians / 2), right = up * aspect();
    // The distance to a slanting side of the view, with its divisor moved to the radius. A ball
    // just outside a corner can pass both tests, so true means "perhaps" while false is certain.
    auto within = [&](float off, float slope) {
        return std::abs(off) - seen.z * slope <= radius * std::sqrt(1 + slope * slope);
    };
    return within(seen.x, right) && within(seen.y, up);
}

}  // namespace Engine
