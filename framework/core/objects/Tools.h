#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/math/Quaternion.h"
#include "engine/math/Shapes.h"
#include "engine/object/Object.h"
#include "framework/core/values/ExtendLists.h"

namespace Engine {
class Camera;
class Material;
class SceneObject;
class Transform;
}  // namespace Engine

namespace Module {
using namespace Engine;

namespace Tools {

// So many digits of a decimal id, of which the first is `pos` digits from its right end: (16001, 5, 2)
// gives 16.
int SpiteID(int id, int pos, int offset);
int Pow(int count);  // 10 to this power; 1 below the first
inline int Get2Power(int index) {
    return 1 << index;
}
float GetPercent(int index, const std::vector<float>& weights);  // its part of the whole

// Whole units of a duration in seconds. Without days, they are dropped.
void Float2Time(float time, int& day, int& hour, int& minute, int& second);
void Float2Time(float time, int& hour, int& minute, int& second);

std::string StringLerp(const std::string& text, float percent);  // its beginning, in whole characters
// "1|4|5" as bits; numbers above the greatest are left out. -1 for nothing; raises std::invalid_argument for
// no number.
int GetChannelBit(const std::string& text, int max);
bool HasChinese(const std::string& text);
bool IsNumber(const std::string& text);
std::string ToHash(const std::vector<uint8_t>& bytes);
std::string GetFileMD5(const std::string& path);  // raises std::runtime_error when it can't be read
std::string GetFileMD5(const std::vector<uint8_t>& bytes);

// Failures are logged. The file is replaced only once the new text is complete.
void WriteFile(const std::string& path, const std::string& text);
std::optional<std::string> ReadFie(const std::string& path);

// Below 1 on screens wider than 16:9, for what must keep its height.
Vector3 GetScreenScale();
// Of what the camera sees at this distance: upper left, upper right, lower left, lower right.
std::array<Vector3, 4> GetCorners(const Camera& camera, float distance);
std::array<Vector3, 4> GetCorners(const Transform& eye, float viewAngle, float aspect, float distance);
Vector3 GetIntersectWithLineAndPlane(const Vector3& point, const Vector3& direct, const Vector3& planeNormal,
                                     const Vector3& planePoint);
std::vector<Vector3> GetBezierPath(const Vector3& pos0, const Vector3& control, const Vector3& end,
                                   int count);
Bounds PlusBounds(const Bounds& a, const Bounds& b);
Bounds PlusBounds(const std::vector<Bounds>& boxes);
bool ContainRotateBounds(const Bounds& box, const Vector3& position, const Quaternion& rotation,
                         const Vector3& point);
bool ContainRotateBounds(const Bounds& box, const Transform& transform, const Vector3& point);

// A new material drawn in this way ("Sheet"); none for a way that there isn't.
Pin<Material> GenerateMaterial(const std::string& shader);
void ProfilerTest(int count, const std::function<void()>& action);  // so many calls in a row, to measure them
void RemoveClone(SceneObject& object);                              // the "(Clone)" at the end of its name

// Beyond the end, the last element.
template <class T>
T TryGet(const std::vector<T>& list, int index) {
    index = std::max(index, 0);
    return index < int(list.size()) ? list[index] : ExtendUtil::Last(list);
}
// Everything moved towards the end, and round to the start.
template <class T>
std::vector<T> OffectArray(std::vector<T> array, int offect) {
    if (offect < 0) offect += int(array.size());
    std::rotate(array.begin(), array.end() - offect, array.end());
    return array;
}
// The first of each, then the second of each.
template <class T>
std::vector<T> CrossShuffle(const std::vector<std::vector<T>>& lists) {
    std::vector<T> mixed;
    size_t longest = 0;
    for (auto& list : lists) longest = std::max(longest, list.size());
    for (size_t i = 0; i < longest; i++)
        for (auto& list : lists)
            if (i < list.size()) mixed.push_back(list[i]);
    return mixed;
}
// What next adds to current, what both have, what next no longer has.
template <class T>
std::array<std::vector<T>, 3> CompareList(const std::vector<T>& current, const std::vector<T>& next) {
    std::array<std::vector<T>, 3> result{next, {}, {}};
    for (auto& item : current) {
        bool kept = ExtendUtil::Contains(next, item);
        result[kept ? 1 : 2].push_back(item);
        if (!kept) continue;
        auto& added = result[0];
        if (auto found = std::find(added.begin(), added.end(), item); found != added.end())
            added.erase(found);
    }
    return result;
}
// The smallest number from 0 up that no item has as its ID.
template <class T>
int GetID(const std::vector<T>& items) {
    int id = 0;
    while (ExtendUtil::Contains(items, [&](auto& item) { return item->ID() == id; })) id++;
    return id;
}

}  // namespace Tools
}  // namespace Module
