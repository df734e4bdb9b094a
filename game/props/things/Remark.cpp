#include "game/props/things/Remark.h"

bool Remark::IsSeenFrom(const Transform& eye) const {
    constexpr float aside = 45;  // degrees
    Vector3 way = Flat(transform().position() - eye.position());
    return way.Length() < reach && Vector3::Dot(way, transform().forward()) < 0 &&
           Vector3::Angle(way, Flat(eye.forward())) < aside;
}

std::string Remark::Before(const Transform& eye) {
    auto found = std::find_if(all.begin(), all.end(), [&](auto& one) { return one->IsSeenFrom(eye); });
    return found == all.end() ? "" : (*found)->line;
}
