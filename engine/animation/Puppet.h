#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/object/SceneObject.h"

namespace Engine {

// The things below an object that clips move, and the pose that several clips make together. A part that no
// clip moves any more goes back once to how it stood; then it is left to others.
class Puppet {
public:
    // Which of the clip's channels moves which part, -1 for none. Parts outside the mask are left alone.
    using Strings = std::vector<int>;
    Strings Bind(SceneObject& root, const AnimationClip& clip, const std::vector<std::string>& mask = {});

    void Begin();  // everything as it stood at first
    // Clips that are added before a Merge share one layer; `weight` is a clip's part in it.
    void Add(const AnimationClip& clip, const Strings& strings, float time, float weight,
             bool additive = false);
    void Merge(float weight, bool additive = false);
    void Write(bool restore);
    // After Write: turns a joint, whose front is +z, from its pose towards a point in the world, as far as
    // necks go.
    void Look(Transform& joint, const Vector3& point, float weight);

private:
    struct Part {
        ClipChannel::Kind kind;
        Ref<Object> owner;  // the scene object, or the component with the field
        Transform* transform = nullptr;
        float* field = nullptr;
        int floats = 0;
        Vector4 rest, pose, sum;
        float weight = 0;
        bool moved = false, away = false;  // in this pose; from how it stood
    };
    int Find(SceneObject& root, const AnimationClip& clip, const ClipChannel& channel);
    int Add(Part part);
    static Vector4 Read(const Part& part);
    static void Write(Part& part, const Vector4& value);

    std::vector<Part> parts;
};

}  // namespace Engine
