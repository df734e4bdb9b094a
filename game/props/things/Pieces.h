#pragma once

#include "engine/physics/RigidBody.h"
#include "engine/time/Method.h"
#include "game/flow/BattleTypes.h"

// What is left of things that break: pieces that fly apart, lie about for a while, and go.
class Pieces {
public:
    // A piece that belonged to something whole becomes a body of its own.
    static void Push(const Ref<RigidBody>& piece, const Vector3& from, float force, float radius);
    // The last of the list is the whole that they make: it goes at once, the others after 5 seconds.
    static Method CleanUp(std::vector<Ref<RigidBody>> pieces, Ref<Object> owner);
    static void Hide(const std::vector<Ref<RigidBody>>& pieces);
};
