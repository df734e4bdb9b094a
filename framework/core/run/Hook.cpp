/*
 * Keeps a list of the living hooks: each enters itself when built and leaves when destroyed, so
 * the unfilled ones can be named.
 */
#include "framework/core/run/Hook.h"

#include <algorithm>

namespace Module {

// A local static, so it is ready even for hooks that are built during static initialization.
std::vector<Hooks*>& Hooks::all() {
    static std::vector<Hooks*> hooks;
    return hooks;
}

Hooks::Hooks(const char* name) : name(name) {
    all().push_back(this);
}

Hooks::~Hooks() {
    std::erase(all(), this);
}

std::vector<std::string> Hooks::Missing() {
    std::vector<std::string> names;
    for (auto* hook : all())
        if (!hook->isFilled) names.push_back(hook->name);
    return names;
}

}  // namespace Module
