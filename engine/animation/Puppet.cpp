#include "engine/animation/Puppet.h"

#include <algorithm>

#include "engine/animation/Mixing.h"
#include "engine/object/Log.h"

namespace Engine {

using Kind = ClipChannel::Kind;

namespace {

const Vector4 noTurn{0, 0, 0, 1}, ones{1, 1, 1, 1};

bool IsBelow(const std::string& path, const std::string& above) {
    return path.rfind(above, 0) == 0 &&
           (above.empty() || path.size() == above.size() || path[above.size()] == '/');
}

// Puts one movement on top of another.
Vector4 Onto(Kind kind, const Vector4& base, const Vector4& more) {
    if (kind == Kind::Rotation) return ToVector(ToQuaternion(base) * ToQuaternion(more));
    if (kind == Kind::Scale) return {base.x * more.x, base.y * more.y, base.z * more.z, 0};
    return base + more;
}

// What brings `from` to `to`.
Vector4 Way(Kind kind, const Vector4& from, const Vector4& to) {
    if (kind == Kind::Rotation) return ToVector(ToQuaternion(from).Inverse() * ToQuaternion(to));
    auto part = [](float a, float b) { return a != 0 ? b / a : 1; };
    if (kind == Kind::Scale) return {part(from.x, to.x), part(from.y, to.y), part(from.z, to.z), 0};
    return to - from;
}

Vector4 Nothing(Kind kind) {
    return kind == Kind::Rotation ? noTurn : kind == Kind::Scale ? ones : Vector4{};
}

Vector4 Mix(Kind kind, const Vector4& a, const Vector4& b, float t) {
    if (kind != Kind::Rotation) return a + (b - a) * t;
    return ToVector(ToQuaternion(a + (NearTo(b, a) - a) * t).Normalized());
}

bool Same(const Vector4& a, const Vector4& b) {
    return a.x == b.x && a.y == b.y && a.z == b.z && a.w == b.w;
}

}  // namespace

Vector4 Puppet::Read(const Part& part) {
    switch (part.kind) {
        case Kind::Rotation:
            return ToVector(part.transform->localRotation());
        case Kind::Position:
            return {part.transform->localPosition(), 0};
        case Kind::Scale:
            return {part.transform->localScale(), 0};
        case Kind::Active:
            return {part.transform->sceneObject().activeSelf() ? 1.0f : 0.0f, 0, 0, 0};
        case Kind::Field:
            break;
    }
    Vector4 value;
    std::copy_n(part.field, part.floats, &value.x);
    return value;
}

void Puppet::Write(Part& part, const Vector4& value) {
    if (!part.owner || Same(Read(part), value)) return;  // what stands still needs no new placement
    switch (part.kind) {
        case Kind::Rotation:
            return part.transform->localRotation(ToQuaternion(value));
        case Kind::Position:
            return part.transform->localPosition({value.x, value.y, value.z});
        case Kind::Scale:
            return part.transform->localScale({value.x, value.y, value.z});
        case Kind::Active:
            return part.transform->sceneObject().SetActive(value.x > 0.5f);
        case Kind::Field:
            std::copy_n(&value.x, part.floats, part.field);
    }
}

int Puppet::Find(SceneObject& root, const AnimationClip& clip, const ClipChannel& channel) {
    auto missing = [&](const std::string& what) {
        Log::Warning(root.Path(), " has no ", what, " for ", clip.address.empty() ? clip.name : clip.address);
        return -1;
    };
    Transform* transform = root.transform().Find(channel.path);
    if (!transform) return missing("\"" + channel.path + "\"");
    Part part;
    part.kind = channel.kind;
    part.owner = transform->sceneObject();
    part.transform = transform;
    if (channel.kind == Kind::Field) {
        Object* owner = nullptr;
        for (auto& component : transform->sceneObject().components())
            if (channel.component == component->ClassName() && !component->IsDestroyed())
                owner = component.Get();
        const ClassInfo* info = owner ? Classes::Of(*owner) : nullptr;
        auto field = info ? info->floats.find(channel.field) : decltype(info->floats.end()){};
        if (!info || field == info->floats.end())
            return missing(channel.path + ":" + channel.component + "." + channel.field);
        part.owner = owner;
        part.field = field->second.at(*owner);
        part.floats = field->second.count;
    }
    return Add(part);
}

int Puppet::Add(Part part) {
    for (size_t i = 0; i < parts.size(); i++)
        if (parts[i].kind == part.kind && parts[i].owner == part.owner && parts[i].field == part.field)
            return int(i);
    part.rest = part.pose = Read(part);
    parts.push_back(part);
    return int(parts.size()) - 1;
}

Puppet::Strings Puppet::Bind(SceneObject& root, const AnimationClip& clip,
                             const std::vector<std::string>& mask) {
    Strings strings;
    strings.reserve(clip.channels.size());
    for (auto& channel : clip.channels) {
        bool wanted = mask.empty() || std::any_of(mask.begin(), mask.end(),
                                                  [&](auto& above) { return IsBelow(channel.path, above); });
        strings.push_back(wanted ? Find(root, clip, channel) : -1);
    }
    return strings;
}

void Puppet::Begin() {
    for (auto& part : parts) part.pose = part.rest, part.moved = false;
}

void Puppet::Add(const AnimationClip& clip, const Strings& strings, float time, float weight, bool additive) {
    for (size_t i = 0; i < strings.size(); i++) {
        if (strings[i] < 0) continue;
        const ClipChannel& channel = clip.channels[i];
        Part& part = parts[size_t(strings[i])];
        Vector4 value = channel.At(time);
        if (additive && !channel.relative) value = Way(part.kind, channel.keys.front().value, value);
        if (!additive && channel.relative) value = Onto(part.kind, part.rest, value);
        if (part.kind == Kind::Rotation)
            value = NearTo(value, part.weight > 0 ? part.sum : additive ? noTurn : part.rest);
        part.sum = part.sum + value * weight;
        part.weight += weight;
    }
}

void Puppet::Merge(float weight, bool additive) {
    for (auto& part : parts) {
        if (part.weight <= 0) continue;
        Vector4 value = part.sum * (1 / part.weight);
        if (part.kind == Kind::Rotation) value = ToVector(ToQuaternion(value).Normalized());
        float amount = std::min(part.weight, 1.0f) * weight;
        if (additive)
            part.pose = Onto(part.kind, part.pose, Mix(part.kind, Nothing(part.kind), value, amount));
        else
            part.pose = Mix(part.kind, part.pose, value, amount);
        part.moved = true;
        part.sum = {};
        part.weight = 0;
    }
}

void Puppet::Look(Transform& joint, const Vector3& point, float weight) {
    constexpr float farthest = 75;  // degrees
    Part like;
    like.kind = Kind::Rotation;
    like.owner = joint.sceneObject();
    like.transform = &joint;
    Part& part = parts[size_t(Add(like))];
    Quaternion above = joint.parent() ? joint.parent()->rotation() : Quaternion();
    Quaternion straight = above * ToQuaternion(part.pose),
               wanted = Quaternion::LookRotation(point - joint.position());
    Quaternion turned = Quaternion::RotateTowards(straight, wanted, farthest);
    Write(part, ToVector(above.Inverse() * Quaternion::Slerp(straight, turned, weight)));
    part.away = true;
}

void Puppet::Write(bool restore) {
    for (size_t i = 0; i < parts.size();
         i++) {  // by index: switching things on and off calls their components
        Part& part = parts[i];
        if (part.moved) {
            part.away = true;
            Write(part, Vector4(part.pose));
        } else if (part.away && restore) {
            part.away = false;
            Write(part, Vector4(part.rest));
        }
    }
}

}  // namespace Engine
