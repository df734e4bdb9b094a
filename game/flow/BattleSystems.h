#pragma once

#include <map>
#include <string>

#include "game/flow/BattleSystem.h"

// The battle systems by the names of their classes. Each room adds its own once, at the start of the game:
//     BattleSystems::Add<PlayerCtrl>();
// A test may do without some rooms: who asks for a system that nobody added gets none and goes on without it.
class BattleSystems {
public:
    template <class T>
    static void Add() {
        Entry entry;
        entry.create = [] { return Pin<BattleSystem>(New<T>()); };
        ForEachField<T>([&](const char* name, auto field) {
            if constexpr (std::is_same_v<decltype(field), Pin<RunTimeAction> T::*>)
                entry.steps[name] = [field](BattleSystem& system) {
                    return &(static_cast<T&>(system).*field);
                };
        });
        known()[T::className] = std::move(entry);
    }
    template <class First, class Second, class... Others>
    static void Add() {
        Add<First>();
        Add<Second, Others...>();
    }
    static bool Has(const std::string& name, const std::string& step = "");
    static Pin<BattleSystem> Create(const std::string& name);  // none for an unknown one
    static Pin<RunTimeAction> Step(BattleSystem& system, const std::string& name);
    static void DropSteps(BattleSystem& system);  // they hold on to it

private:
    struct Entry {
        Pin<BattleSystem> (*create)() = nullptr;
        std::map<std::string, std::function<Pin<RunTimeAction>*(BattleSystem&)>> steps;
    };
    static std::map<std::string, Entry>& known();
};
