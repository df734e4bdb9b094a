/*
 * Helpers without state of their own, for ids and weights, text, files, geometry and a few engine
 * objects. Most only compute from their arguments; the file functions turn failures into log
 * entries, and hashing goes through the hook in Above.
 */
#include "framework/core/objects/Tools.h"

#include <filesystem>
#include <fstream>
#include <numeric>
#include <stdexcept>

#include "engine/asset/Assets.h"
#include "engine/math/Scalar.h"
#include "engine/object/Log.h"
#include "engine/object/SceneObject.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "framework/core/run/Above.h"
#include "framework/core/space/ExtendGeometry.h"
#include "framework/core/values/Culture.h"
#include "framework/core/values/ExtendUtil.h"

namespace Module::Tools {

int Pow(int count) {
    int power = 1;
    while (count-- > 0) power *= 10;
    return power;
}

int SpiteID(int id, int pos, int offset) {
    // The division drops the digits to the right of the wanted ones, the remainder those to the
    // left: (16001, 3, 3) gives 16001 / 1 % 1000 = 1.
    return id / Pow(pos - offset) % Pow(offset);
}

float GetPercent(int index, const std::vector<float>& weights) {
    return weights.empty() ? 0
                           : weights[size_t(index)] / std::accumulate(weights.begin(), weights.end(), 0.0f);
}

void Float2Time(float time, int& day, int& hour, int& minute, int& second) {
    // Fractions of a second are cut off first. 90061 becomes 1 day, 1 hour, 1 minute and 1 second:
    // 90061 / 3600 is 25, and 25 % 24 is 1.
    int whole = int(time);
    day = whole / 86400;
    hour = whole / 3600 % 24;
    minute = whole / 60 % 60;
    second = whole % 60;
}

void Float2Time(float time, int& hour, int& minute, int& second) {
    int day;
    Float2Time(time, day, hour, minute, second);
}

static bool IsContinued(char c) {
    // In UTF-8 each byte after the first of a character has the form 10xxxxxx, so counting the
    // others counts characters.
    return (c & 0xC0) == 0x80;
}

std::string StringLerp(const std::string& text, float percent) {
    int length = int(std::count_if(text.begin(), text.end(), [](char c) { return !IsContinued(c); }));
    int wanted = ExtendUtil::ToUpperInt(float(length) * percent);
    size_t end = 0;
    // Stops only at the first byte of a character, so none is cut in half. With 2 wanted of "abc",
    // a and b use them up and c ends the loop at 2.
    for (; end < text.size(); end++)
        if (!IsContinued(text[end]) && wanted-- <= 0) break;
    return text.substr(0, end);
}

int GetChannelBit(const std::string& text, int max) {
    if (text.empty()) return -1;
    unsigned bits = 0;
    for (auto& part : ExtendUtil::Split(text, '|')) {
        auto number = Culture::Integer(part);
        if (!number) throw std::invalid_argument("\"" + part + "\" is no number");
        // Bit n stands for number n: "1|4|5" gives 2 + 16 + 32 = 50. The mask keeps the shift
        // below the width of the type.
        if (*number <= max) bits |= 1u << (*number & 31);
    }
    return int(bits);
}

bool HasChinese(const std::string& text) {
    for (size_t i = 0; i + 2 < text.size(); i++) {
        auto byte = [&](size_t at) { return unsigned(uint8_t(text[i + at])); };
        // Only three-byte characters have a first byte starting with 0xE, and the tested range
        // lies wholly among them. E4 B8 AD unpacks to 0x4E2D and counts; kana and Chinese
        // punctuation fall outside.
        if (byte(0) >> 4 != 0xE) continue;
        unsigned character = (byte(0) & 15) << 12 | (byte(1) & 63) << 6 | (byte(2) & 63);
        if (character >= 0x4E00 && character <= 0x9FA5) return true;
    }
    return false;
}

bool IsNumber(const std::string& text) {
    // Digits only: a sign, a point, a space or an empty text makes it false.
    return !text.empty() &&
           std::all_of(text.begin(), text.end(), [](char c) { return c >= '0' && c <= '9'; });
}

std::string ToHash(const std::vector<uint8_t>& bytes) {
    std::string text;
    for (uint8_t byte : bytes)
        for (int digit : {byte >> 4, byte & 15}) text += "0123456789abcdef"[digit];
    return text;
}

std::string GetFileMD5(const std::string& path) {
    return Above::hashMD5(Assets::ReadText(path));
}

std::string GetFileMD5(const std::vector<uint8_t>& bytes) {
    return Above::hashMD5({bytes.begin(), bytes.end()});
}

void WriteFile(const std::string& path, const std::string& text) {
    try {
        // Written beside the target and then renamed over it, so a failed write leaves the old
        // file as it was.
        std::string fresh = path + ".new";
        std::ofstream out(fresh, std::ios::binary);
        out << text;
        // Closing flushes the buffer, so a full disk may show only here; the check has to come
        // after it.
        out.close();
        if (!out) throw std::runtime_error("cannot write " + fresh);
        std::filesystem::rename(fresh, path);
    } catch (const std::exception& failure) {
        Log::Error("写入文件异常：", failure.what());
    }
}

std::optional<std::string> ReadFie(const std::string& path) {
    if (!std::filesystem::exists(path)) {
        Log::Error("文件不存在：", path);
        return {};
    }
    try {
        std::string text = Assets::ReadText(path);
        // Drops the three bytes of a UTF-8 byte order mark, which would otherwise stand before the
        // first character. An empty file gives an empty text, unlike a failure, which gives no
        // value.
        return text.starts_with("\xEF\xBB\xBF") ? text.substr(3) : text;
    } catch (const std::exception& failure) {
        Log::Error("读取文件异常：", failure.what());
        return {};
    }
}

Vector3 GetScreenScale() {
    // 1920x1080 gives 1 and 2560x1080 gives 0.75; narrower screens are held at 1.
    return Vector3::one * Clamp01(float(Screen::height() * 1920) / float(Screen::width() * 1080));
}

std::array<Vector3, 4> GetCorners(const Transform& eye, float viewAngle, float aspect, float distance) {
    // The angle is the full vertical one in degrees. At 90 degrees and distance 10 the half height
    // is tan(45°) * 10 = 10.
    float halfHeight = std::tan(viewAngle * 0.5f * toRadians) * distance;
    Vector3 up = eye.up() * halfHeight, right = eye.right() * (halfHeight * aspect);
    Vector3 middle = eye.position() + eye.forward() * distance;
    return {middle - right + up, middle + right + up, middle - right - up, middle + right - up};
}

std::array<Vector3, 4> GetCorners(const Camera& camera, float distance) {
    return GetCorners(camera.transform(), camera.fieldOfView, camera.aspect(), distance);
}

Vector3 GetIntersectWithLineAndPlane(const Vector3& point, const Vector3& direct, const Vector3& planeNormal,
                                     const Vector3& planePoint) {
    Vector3 along = direct.Normalized();
    // Distance along the line to the plane; it may be negative, so a plane behind the point is met
    // too. The line must not run parallel to the plane, where the divisor is 0.
    return point + along * (Vector3::Dot(planePoint - point, planeNormal) / Vector3::Dot(along, planeNormal));
}

std::vector<Vector3> GetBezierPath(const Vector3& pos0, const Vector3& control, const Vector3& end,
                                   int count) {
    std::vector<Vector3> path;
    // Leaves out t = 1, since the exact end is added after the loop: a count of 2 gives the start,
    // the middle at weights 0.25, 0.5, 0.25, and the end.
    for (int i = 0; i < count; i++) {
        float t = float(i) / float(count), rest = 1 - t;
        path.push_back(pos0 * (rest * rest) + control * (2 * t * rest) + end * (t * t));
    }
    path.push_back(end);
    return path;
}

Bounds PlusBounds(const Bounds& a, const Bounds& b) {
    Vector3 a0 = a.Min(), a1 = a.Max(), b0 = b.Min(), b1 = b.Max();
    return Bounds::FromMinMax({std::min(a0.x, b0.x), std::min(a0.y, b0.y), std::min(a0.z, b0.z)},
                              {std::max(a1.x, b1.x), std::max(a1.y, b1.y), std::max(a1.z, b1.z)});
}

Bounds PlusBounds(const std::vector<Bounds>& boxes) {
    if (boxes.empty()) return {};
    // Starts from the first box rather than an empty one, so only the given boxes shape the
    // result.
    return std::accumulate(boxes.begin() + 1, boxes.end(), boxes.front(),
                           [](const Bounds& a, const Bounds& b) { return PlusBounds(a, b); });
}

bool ContainRotateBounds(const Bounds& box, const Vector3& position, const Quaternion& rotation,
                         const Vector3& point) {
    // The centre turns about the position along with the object, while the size stays in the box's
    // own axes. Scale plays no part, in the overload for a Transform either.
    return ExtendUtil::ContainPoint({position + rotation * box.center, box.size}, point, rotation);
}

bool ContainRotateBounds(const Bounds& box, const Transform& transform, const Vector3& point) {
    return ContainRotateBounds(box, transform.position(), transform.rotation(), point);
}

Pin<Material> GenerateMaterial(const std::string& shader) {
    Surface surface;
    if (!EnumFromName(shader, surface)) return nullptr;
    auto material = New<Material>();
    material->surface = surface;
    return material;
}

void ProfilerTest(int count, const std::function<void()>& action) {
    while (count-- > 0) action();
}

void RemoveClone(SceneObject& object) {
    // Length of "(Clone)". The text isn't compared, so call this once and only on a name that ends
    // with it; shorter names become empty.
    constexpr size_t suffix = 7;
    object.name.resize(object.name.size() - std::min(object.name.size(), suffix));
}

}  // namespace Module::Tools
