/*
 * Works out world placement from each object's place, turn and size below its parent. A write
 * marks the transform and those below it stale, and the next read of a matrix rebuilds it together
 * with its stale parents. The setters for world values turn the value into the parent's space and
 * go through the local setters, so both kinds of write invalidate in the same way.
 */
#include "engine/object/Transform.h"

#include "engine/object/Log.h"
#include "engine/object/SceneObject.h"

namespace Engine {

Transform& Component::transform() const {
    return owner->transform();
}

Transform* Transform::parent() const {
    SceneObject* above = sceneObject().parent();
    return above ? &above->transform() : nullptr;
}

const Matrix& Transform::Local() const {
    if (stale) {
        world = Matrix::Compose(place, turn, size);
        if (Transform* above = parent()) world = above->Local() * world;
        stale = false;
    }
    return world;
}

void Transform::Moved() {
    Invalidate();
}

void Transform::Invalidate() {
    if (stale) return;  // then everything below is stale, too: reading a child reads its parents
    stale = true;
    changeCount++;
    total++;
    for (auto& child : sceneObject().children()) child->transform().Invalidate();
}

// Below an unturned parent at x = 10 with size 2, a world x of 14 is stored as (14 - 10) / 2 = 2.
void Transform::position(const Vector3& value) {
    Transform* above = parent();
    localPosition(above ? above->InverseTransformPoint(value) : value);
}

Quaternion Transform::rotation() const {
    Transform* above = parent();
    return above ? above->rotation() * turn : turn;
}

void Transform::rotation(const Quaternion& value) {
    Transform* above = parent();
    localRotation(above ? above->rotation().Inverse() * value : value);
}

// Sizes multiply up the chain without regard to turns, so with uneven sizes and turned objects
// this is an approximation.
Vector3 Transform::lossyScale() const {
    Transform* above = parent();
    return above ? above->lossyScale() * size : size;
}

void Transform::SetParent(Transform* parent, bool keepWorld) {
    for (Transform* above = parent; above; above = above->parent())
        if (above == this) return Log::Error(sceneObject().Path(), ": cannot hang below itself");
    // World values are read while the old parent still counts; after the move parent() leads to
    // the new one.
    Vector3 position = this->position(), scale = lossyScale();
    Quaternion rotation = this->rotation();
    sceneObject().SetParent(parent ? &parent->sceneObject() : nullptr);
    if (keepWorld) {
        // What is or comes below something of no size has none in the world: it keeps its own.
        Vector3 outer = parent ? parent->lossyScale() : Vector3::one;
        // A world size of 6 below an outer size of 3 gives 2; if either is 0, the object's own
        // size stays.
        auto part = [](float whole, float by, float own) { return whole && by ? whole / by : own; };
        size = {part(scale.x, outer.x, size.x), part(scale.y, outer.y, size.y),
                part(scale.z, outer.z, size.z)};
        // With a size of 0 on some axis the parent's matrix has no inverse, so the local place is
        // left as it was.
        if (outer.x && outer.y && outer.z) this->position(position);
        this->rotation(rotation);
    }
    // Without keepWorld this is the only step here that makes the cached matrices stale.
    ParentChanged(keepWorld);
}

int Transform::childCount() const {
    return int(sceneObject().children().size());
}

Transform& Transform::Child(int index) const {
    // A negative index becomes a huge size_t, so at() throws for it as for one past the end.
    return sceneObject().children().at(size_t(index))->transform();
}

// "Body/Arm" is taken as "Body", then "Arm". Empty steps and "." stay in place, ".." goes up and
// gives null above a root; an empty path gives this transform.
Transform* Transform::Find(std::string_view path) const {
    Transform* at = &sceneObject().transform();
    while (!path.empty()) {
        size_t slash = path.find('/');
        std::string_view step = path.substr(0, slash);
        path = slash == path.npos ? "" : path.substr(slash + 1);
        if (step == "..") {
            at = at->parent();
        } else if (step != "." && !step.empty()) {
            Transform* next = nullptr;
            for (auto& child : at->sceneObject().children())
                if (child->name == step && !child->IsDestroyed()) {
                    next = &child->transform();
                    break;
                }
            at = next;
        }
        if (!at) return nullptr;
    }
    return at;
}

}  // namespace Engine
