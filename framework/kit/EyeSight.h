#pragma once

#include <vector>

#include "engine/math/Shapes.h"
#include "engine/object/Transform.h"

namespace Module {
using namespace Engine;

// A part of space in which things are seen, or struck.
class IEyeSight {
public:
    virtual ~IEyeSight() = default;

    Vector3 offset;                                            // of the centre
    std::vector<Pin<IEyeSight>> includeSights, excludeSights;  // what it is made of, and what is cut out

    virtual bool isBlind() const { return _isBlind; }
    void isBlind(bool value) { _isBlind = value; }
    virtual Vector3 center() const = 0;
    virtual bool ContainPoint(const Vector3& point) const;
    virtual void DrawGizmos(const Color& color) const;  // for developers, for one frame

protected:
    bool Included(const Vector3& point) const;
    bool Excluded(const Vector3& point) const;
    bool _isBlind = false;
};

// A sight with a shape of its own, carried by a transform:
//     eye->includeSights.push_back(New<DistanceEyeSight>(eye->transform(), 12, 110));
class EyeSight : public Object, public IEyeSight {
public:
    Ref<const Transform> transform;

    Vector3 center() const override { return transform->position() + offset; }
    bool ContainPoint(const Vector3& point) const override;

protected:
    explicit EyeSight(const Transform& transform) : transform(transform) {}
    virtual bool Inside(const Vector3& point) const = 0;
};

// What a picture shows, between two distances: a pyramid without its top. Its faces are outside.
class ConicalEyeSight : public EyeSight {
public:
    float viewDistance, nearDistance;
    float viewAngle;  // from top to bottom, in degrees
    float aspect;     // width by height

    ConicalEyeSight(const Transform& transform, float viewDistance, float nearDistance, float viewAngle,
                    float aspect)
        : EyeSight(transform),
          viewDistance(viewDistance),
          nearDistance(nearDistance),
          viewAngle(viewAngle),
          aspect(aspect) {}
    void DrawGizmos(const Color& color) const override;

private:
    bool Inside(const Vector3& point) const override;
};

// A sector around the direction in which one looks, at any height.
class DistanceEyeSight : public EyeSight {
public:
    float distance;
    float viewAngle;  // from left to right, in degrees

    DistanceEyeSight(const Transform& center, float distance, float angle)
        : EyeSight(center), distance(distance), viewAngle(angle) {}
    void DrawGizmos(const Color& color) const override;

private:
    bool Inside(const Vector3& point) const override;
};

class Spherical : public EyeSight {
public:
    float radius;

    Spherical(const Transform& center, float radius, const Vector3& offset = {})
        : EyeSight(center), radius(radius) {
        this->offset = offset;
    }
    void DrawGizmos(const Color& color) const override;

private:
    bool Inside(const Vector3& point) const override;
};

// Nothing but the sights that it includes.
class MutiEyeSight : public Object, public IEyeSight {
public:
    Vector3 center() const override;  // between them
};

}  // namespace Module
