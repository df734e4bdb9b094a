#include <algorithm>

#include "engine/math/Matrix.h"
#include "engine/math/Scalar.h"

namespace Engine {

float Vector3::Angle(const Vector3& a, const Vector3& b) {
    float lengths = std::sqrt(a.SquaredLength() * b.SquaredLength());
    if (lengths < 1e-12f) return 0;
    return std::acos(std::clamp(Dot(a, b) / lengths, -1.0f, 1.0f)) * toDegrees;
}

Vector3 Vector3::MoveTowards(const Vector3& from, const Vector3& to, float maxDistance) {
    Vector3 way = to - from;
    float length = way.Length();
    return length <= maxDistance || length < 1e-7f ? to : from + way * (maxDistance / length);
}

Quaternion Quaternion::AngleAxis(float degrees, const Vector3& axis) {
    Vector3 unit = axis.Normalized();
    float half = degrees * toRadians * 0.5f;
    float s = std::sin(half);
    return {unit.x * s, unit.y * s, unit.z * s, std::cos(half)};
}

Quaternion Quaternion::Euler(const Vector3& degrees) {
    return AngleAxis(degrees.y, Vector3::up) * AngleAxis(degrees.x, Vector3::right) *
           AngleAxis(degrees.z, Vector3::forward);
}

Vector3 Quaternion::EulerAngles() const {
    auto turn = [](float degrees) {
        float wrapped = std::fmod(degrees, 360.0f);
        if (wrapped < 0) wrapped += 360.0f;
        return wrapped > 359.9999f ? 0.0f : wrapped;
    };
    float sinPitch = 2 * (w * x - y * z);
    if (std::abs(sinPitch) > 0.99999f) {  // straight up or down: yaw and roll are one turn
        return {turn(std::copysign(90.0f, sinPitch)), turn(2 * std::atan2(y, w) * toDegrees), 0};
    }
    float yaw = std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y));
    float roll = std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z));
    return {turn(std::asin(sinPitch) * toDegrees), turn(yaw * toDegrees), turn(roll * toDegrees)};
}

static Quaternion FromAxes(const Vector3& r, const Vector3& u, const Vector3& f) {
    float trace = r.x + u.y + f.z;
    if (trace > 0) {
        float s = std::sqrt(trace + 1) * 2;
        return {(u.z - f.y) / s, (f.x - r.z) / s, (r.y - u.x) / s, s / 4};
    }
    if (r.x > u.y && r.x > f.z) {
        float s = std::sqrt(1 + r.x - u.y - f.z) * 2;
        return {s / 4, (u.x + r.y) / s, (f.x + r.z) / s, (u.z - f.y) / s};
    }
    if (u.y > f.z) {
        float s = std::sqrt(1 + u.y - r.x - f.z) * 2;
        return {(u.x + r.y) / s, s / 4, (f.y + u.z) / s, (f.x - r.z) / s};
    }
    float s = std::sqrt(1 + f.z - r.x - u.y) * 2;
    return {(f.x + r.z) / s, (f.y + u.z) / s, s / 4, (r.y - u.x) / s};
}

Quaternion Quaternion::LookRotation(const Vector3& forward, const Vector3& up) {
    Vector3 f = forward.Normalized();
    if (f.SquaredLength() == 0) return {};
    Vector3 r = Vector3::Cross(up, f).Normalized();
    if (r.SquaredLength() == 0)
        r = Vector3::Cross(std::abs(f.y) > 0.9f ? Vector3::forward : Vector3::up, f).Normalized();
    return FromAxes(r, Vector3::Cross(f, r), f).Normalized();
}

Quaternion Quaternion::FromToRotation(const Vector3& from, const Vector3& to) {
    Vector3 a = from.Normalized(), b = to.Normalized();
    float dot = Vector3::Dot(a, b);
    if (dot < -0.99999f) {  // half a turn: any axis across will do
        Vector3 across = Vector3::Cross(a, std::abs(a.y) > 0.9f ? Vector3::right : Vector3::up);
        return AngleAxis(180, across);
    }
    Vector3 c = Vector3::Cross(a, b);
    return Quaternion{c.x, c.y, c.z, 1 + dot}.Normalized();
}

static float Dot(const Quaternion& a, const Quaternion& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

Quaternion Quaternion::Slerp(const Quaternion& a, const Quaternion& b, float t) {
    float cosine = Dot(a, b);
    float sign = cosine < 0 ? -1.0f : 1.0f;
    cosine = std::abs(cosine);
    float ka = 1 - t, kb = t;
    if (cosine < 0.9995f) {
        float angle = std::acos(cosine), sine = std::sin(angle);
        ka = std::sin((1 - t) * angle) / sine;
        kb = std::sin(t * angle) / sine;
    }
    kb *= sign;
    return Quaternion{a.x * ka + b.x * kb, a.y * ka + b.y * kb, a.z * ka + b.z * kb, a.w * ka + b.w * kb}
        .Normalized();
}

Quaternion Quaternion::RotateTowards(const Quaternion& from, const Quaternion& to, float maxDegrees) {
    float angle = Angle(from, to);
    return angle <= maxDegrees ? to : Slerp(from, to, maxDegrees / angle);
}

float Quaternion::Angle(const Quaternion& a, const Quaternion& b) {
    // The sine keeps its precision for small angles, where the arc cosine of the dot product has none.
    Quaternion way = b * a.Inverse();
    return 2 * std::atan2(std::sqrt(way.x * way.x + way.y * way.y + way.z * way.z), std::abs(way.w)) *
           toDegrees;
}

Quaternion Quaternion::Normalized() const {
    float length = std::sqrt(Dot(*this, *this));
    return length > 1e-8f ? Quaternion{x / length, y / length, z / length, w / length} : Quaternion{};
}

Quaternion Quaternion::operator*(const Quaternion& o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y - x * o.z + y * o.w + z * o.x,
            w * o.z + x * o.y - y * o.x + z * o.w, w * o.w - x * o.x - y * o.y - z * o.z};
}

Vector3 Quaternion::operator*(const Vector3& v) const {
    Vector3 q{x, y, z};
    Vector3 t = Vector3::Cross(q, v) * 2;
    return v + t * w + Vector3::Cross(q, t);
}

Matrix Matrix::Compose(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
    Vector3 r = rotation * Vector3{scale.x, 0, 0}, u = rotation * Vector3{0, scale.y, 0},
            f = rotation * Vector3{0, 0, scale.z};
    return {{{r.x, u.x, f.x, position.x}, {r.y, u.y, f.y, position.y}, {r.z, u.z, f.z, position.z}}};
}

Matrix Matrix::operator*(const Matrix& o) const {
    Matrix result;
    for (int i = 0; i < 3; i++) {
        for (int j = 0; j < 4; j++) {
            result.m[i][j] =
                m[i][0] * o.m[0][j] + m[i][1] * o.m[1][j] + m[i][2] * o.m[2][j] + (j == 3 ? m[i][3] : 0);
        }
    }
    return result;
}

Vector3 Matrix::Direction(const Vector3& d) const {
    return {m[0][0] * d.x + m[0][1] * d.y + m[0][2] * d.z, m[1][0] * d.x + m[1][1] * d.y + m[1][2] * d.z,
            m[2][0] * d.x + m[2][1] * d.y + m[2][2] * d.z};
}

Vector3 Matrix::Point(const Vector3& p) const {
    return Direction(p) + Translation();
}

Matrix Matrix::Inverse() const {
    Vector3 a{m[0][0], m[0][1], m[0][2]}, b{m[1][0], m[1][1], m[1][2]}, c{m[2][0], m[2][1], m[2][2]};
    Vector3 bc = Vector3::Cross(b, c), ca = Vector3::Cross(c, a), ab = Vector3::Cross(a, b);
    float determinant = Vector3::Dot(a, bc);
    if (std::abs(determinant) < 1e-20f) return {};
    float k = 1 / determinant;
    Matrix result{{{bc.x * k, ca.x * k, ab.x * k, 0},
                   {bc.y * k, ca.y * k, ab.y * k, 0},
                   {bc.z * k, ca.z * k, ab.z * k, 0}}};
    Vector3 t = result.Direction(-Translation());
    result.m[0][3] = t.x, result.m[1][3] = t.y, result.m[2][3] = t.z;
    return result;
}

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime,
                 float maxSpeed) {
    // A spring that is critically damped, its exponential approximated so that any frame time is stable.
    smoothTime = std::max(0.0001f, smoothTime);
    if (deltaTime <= 0) return current;
    float omega = 2 / smoothTime, x = omega * deltaTime;
    float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    float reach = maxSpeed * smoothTime;
    float change = std::clamp(current - target, -reach, reach);
    float goal = current - change;
    float temp = (velocity + omega * change) * deltaTime;
    velocity = (velocity - omega * temp) * decay;
    float result = goal + (change + temp) * decay;
    if ((target - current > 0) == (result > target)) {
        result = target;
        velocity = 0;
    }
    return result;
}

Vector2 SmoothDamp(Vector2 current, Vector2 target, Vector2& velocity, float smoothTime, float deltaTime) {
    return {SmoothDamp(current.x, target.x, velocity.x, smoothTime, deltaTime),
            SmoothDamp(current.y, target.y, velocity.y, smoothTime, deltaTime)};
}

Vector3 SmoothDamp(const Vector3& current, const Vector3& target, Vector3& velocity, float smoothTime,
                   float deltaTime) {
    return {SmoothDamp(current.x, target.x, velocity.x, smoothTime, deltaTime),
            SmoothDamp(current.y, target.y, velocity.y, smoothTime, deltaTime),
            SmoothDamp(current.z, target.z, velocity.z, smoothTime, deltaTime)};
}

float DeltaAngle(float from, float to) {
    float way = std::fmod(to - from, 360.0f);
    if (way > 180) way -= 360;
    if (way < -180) way += 360;
    return way;
}

float MoveTowards(float from, float to, float maxStep) {
    return std::abs(to - from) <= maxStep ? to : from + std::copysign(maxStep, to - from);
}

}  // namespace Engine
