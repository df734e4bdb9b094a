/*
 * Checks that a crowd of animated figures takes no memory from the heap once it has been through
 * its movements. The global operator new is replaced by one that counts, and the same sequence of
 * fades is played twice. The first round may allocate what it needs, and the second must leave the
 * count as it was.
 */
#include <cstdlib>
#include <new>

#include "AnimationTest.h"

static size_t allocations = 0;

// The throwing form calls this one, so each request is counted once. Memory comes from malloc, so
// the matching deletes must use free.
[[gnu::noinline]] void* operator new(size_t size, const std::nothrow_t&) noexcept {
    allocations++;
    return std::malloc(size);
}
[[gnu::noinline]] void* operator new(size_t size) {
    if (void* memory = operator new(size, std::nothrow)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept {
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

TEST_F(AnimationTest, ACrowdMovesWithoutAllocating) {
    std::string tracks;
    // Twenty joints with the same tracks, named as the children of each puppet are, so that every
    // track finds its object.
    for (int i = 0; i < 20; i++)
        tracks +=
            (i ? ", \"Joint" : "\"Joint") + std::to_string(i) +
            R"(": {"turn": [[0, [0, 0, 0]], [0.3, [20, 10, 0]], [0.6, [-20, 0, 5]]], "move": [[0, [0, 0, 0]], [0.5, [0, 0.1, 0]]]})";
    Write("Walk.clip", (R"({"length": 1, "loop": true, "tracks": {)" + tracks + "}}").c_str());
    Write("Run.clip", (R"({"length": 0.7, "loop": true, "tracks": {)" + tracks + "}}").c_str());
    Write("Crowd.animator", R"({"parameters": {"Speed": 0.5, "Turn": "trigger"}, "layers": [
        {"states": {"Walk": {"blend": "Speed", "clips": [[0, "Walk.clip"], [1, "Run.clip"]]}, "Run": "Run.clip"}},
        {"weight": 0.5, "mask": ["Joint3"], "states": {"Run": "Run.clip"}}]})");
    std::vector<Animator*> crowd;
    for (int i = 0; i < 25; i++) {
        SceneObject& puppet = SceneObject::Create("Puppet");
        for (int joint = 0; joint < 20; joint++)
            SceneObject::Create("Joint" + std::to_string(joint), &puppet);
        crowd.push_back(&puppet.AddComponent<Animator>());
        crowd.back()->controller = Assets::Get<AnimatorController>("Crowd.animator");
    }
    auto fight = [&] {
        for (Animator* one : crowd) one->CrossFade("Run", 0.5f);
        // Sixty frames make one second, which is longer than the fades, so each fade also comes to
        // its end within a round.
        for (int i = 0; i < 60; i++) Frame(1 / 60.0f);
        for (Animator* one : crowd) one->CrossFade("Walk", 0.5f);
        for (int i = 0; i < 60; i++) Frame(1 / 60.0f);
    };
    fight();
    size_t before = allocations;
    fight();
    EXPECT_EQ(allocations, before);
}
