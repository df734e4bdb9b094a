#pragma once

#include <string_view>

#include "engine/math/Matrix.h"
#include "engine/object/Component.h"

namespace Engine {

// Place, turn and size of a scene object, below its parent's. Every object has exactly one.
class Transform : public Component {
    LAMPLIT_OBJECT(Transform, (Component))

public:
    const Vector3& localPosition() const { return place; }
    void localPosition(const Vector3& value) {
        place = value;
        Moved();
    }
    const Quaternion& localRotation() const { return turn; }
    void localRotation(const Quaternion& value) {
        turn = value;
        Moved();
    }
    Vector3 localEulerAngles() const { return turn.EulerAngles(); }
    void localEulerAngles(const Vector3& degrees) { localRotation(Quaternion::Euler(degrees)); }
    const Vector3& localScale() const { return size; }
    void localScale(const Vector3& value) {
        size = value;
        Moved();
    }

    Vector3 position() const { return Local().Translation(); }
    void position(const Vector3& value);
    Quaternion rotation() const;
    void rotation(const Quaternion& value);
    Vector3 eulerAngles() const { return rotation().EulerAngles(); }
    void eulerAngles(const Vector3& degrees) { rotation(Quaternion::Euler(degrees)); }
    Vector3 lossyScale() const;

    Vector3 forward() const { return rotation() * Vector3::forward; }
    Vector3 right() const { return rotation() * Vector3::right; }
    Vector3 up() const { return rotation() * Vector3::up; }
    void LookAt(const Vector3& point) { rotation(Quaternion::LookRotation(point - position())); }
    void Rotate(const Vector3& degrees) { localRotation(turn * Quaternion::Euler(degrees)); }

    const Matrix& localToWorld() const { return Local(); }
    Vector3 TransformPoint(const Vector3& p) const { return Local().Point(p); }
    Vector3 InverseTransformPoint(const Vector3& p) const { return Local().Inverse().Point(p); }
    Vector3 TransformDirection(const Vector3& d) const { return rotation() * d; }
    Vector3 InverseTransformDirection(const Vector3& d) const { return rotation().Inverse() * d; }

    // Grows whenever the world placement may have changed since it was last read: what mirrors the placement
    // elsewhere (drawing, physics) compares it and skips what stands still.
    unsigned changes() const { return changeCount; }
    // The same for all transforms together.
    static unsigned allChanges() { return total; }

    Transform* parent() const;
    // With keepWorld the object stays where it is in the world, else where it is below its parent.
    void SetParent(Transform* parent, bool keepWorld = true);
    int childCount() const;
    Transform& Child(int index) const;
    // Below this one, inactive objects too: "Body/Arm". Null when there is none.
    Transform* Find(std::string_view path) const;
    int siblingIndex() const;
    void siblingIndex(int index);

protected:
    // Anything about the placement was written.
    virtual void Moved();
    // Hung below another parent, in place as seen in the world or as seen from the parent.
    virtual void ParentChanged(bool keptWorld) { Moved(); }

private:
    friend class SceneObject;
    const Matrix& Local() const;
    void Invalidate();

    Vector3 place;
    Quaternion turn;
    Vector3 size{1, 1, 1};
    mutable Matrix world;
    mutable bool stale = true;
    unsigned changeCount = 1;
    static inline unsigned total = 0;
};

}  // namespace Engine
