#pragma once

#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"

namespace Engine {

// Three rows of four: rotation and scale in the first three columns, the translation in the last.
struct Matrix {
    float m[3][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}};

    static Matrix Compose(const Vector3& position, const Quaternion& rotation, const Vector3& scale);

    Matrix operator*(const Matrix& o) const;
    Vector3 Point(const Vector3& p) const;
    Vector3 Direction(const Vector3& d) const;
    Vector3 Translation() const { return {m[0][3], m[1][3], m[2][3]}; }
    // A matrix without an inverse (scaled to nothing) gives the identity.
    Matrix Inverse() const;
};

}  // namespace Engine
