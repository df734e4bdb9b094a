/*
 * Finds the configuration in force: that of the object named GamePlay, or a plain one with the
 * default values.
 */
#include "framework/core/settings/Config.h"

#include "engine/object/World.h"

namespace Module {

const Config& Config::globleConfig() {
    static const Pin<Config> plain = New<Config>();
    static Ref<IConfig> entry;
    // The search repeats on each call until it succeeds, so an early caller may get the plain one
    // and a later caller the entry's.
    if (!entry)
        if (auto object = World::Find("GamePlay")) entry = object->GetComponent<IConfig>();
    return entry && entry->config() ? *entry->config() : *plain;
}

}  // namespace Module
