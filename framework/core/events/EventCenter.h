#pragma once

#include <string>

#include "engine/object/Callback.h"

namespace Module {
using namespace Engine;

// How an argument travels: numbers and enumerations by value, everything else by constant reference.
template <class T>
using Passed = std::conditional_t<std::is_scalar_v<T> || std::is_reference_v<T>, T, const T&>;

// One named event with its handlers.
class GameEventBase {
public:
    explicit GameEventBase(std::string id) : ID(std::move(id)) {}
    virtual ~GameEventBase() = default;
    virtual size_t Count() const = 0;
    virtual void Clear() = 0;
    virtual const std::type_info& Arguments() const = 0;

    const std::string ID;
};

template <class... Args>
class GameEvent final : public GameEventBase {
public:
    using Handler = Callback<Passed<Args>...>;
    using GameEventBase::GameEventBase;

    // One that is there already moves to the end.
    void Register(Handler handler) {
        handlers.Remove(handler);
        handlers.Add(std::move(handler));
    }
    void UnRegister(const Handler& handler) { handlers.Remove(handler); }
    void Invoke(Passed<Args>... args) const { handlers.Raise(ID, args...); }

    size_t Count() const override { return handlers.Count(); }
    void Clear() override { handlers.Clear(); }
    const std::type_info& Arguments() const override { return typeid(void (*)(Args...)); }

private:
    Event<Passed<Args>...> handlers;
};

// A key whose argument types are known when the game is compiled. All of them are in EventKeys.h.
template <class... Args>
class EventKey {
public:
    constexpr explicit EventKey(const char* name) : name(name) {}
    const char* const name;
    GameEvent<Args...>& Event() const;

private:
    mutable GameEvent<Args...>* event = nullptr;
};

// Lets rooms that don't know each other tell each other what happens. Every handler has run when Dispatch
// returns: in the order in which they were last registered, and as they were when it began. One that fails
// ends the raise, and its failure reaches whoever raised the event. Who is destroyed hears nothing any more
// and needn't unregister.
//     EventCenter::Register(Events::onMonsterFight, {this, &RedEyeMonTeaching::OnMonsterFight});
//     EventCenter::Dispatch(Events::onMonsterFight, *this);
// Keys made at run time name their types at each use; the first use of a key settles them, and
// std::logic_error is raised for others:  EventCenter::Dispatch<int>("Door" + id, 3);
class EventCenter {
public:
    template <class... Args>
    static void Dispatch(const EventKey<Args...>& key, std::type_identity_t<Passed<Args>>... args) {
        key.Event().Invoke(args...);
    }
    template <class... Args>
    static void Register(const EventKey<Args...>& key,
                         std::type_identity_t<Callback<Passed<Args>...>> handler) {
        key.Event().Register(std::move(handler));
    }
    template <class... Args>
    static void UnRegister(const EventKey<Args...>& key,
                           const std::type_identity_t<Callback<Passed<Args>...>>& handler) {
        key.Event().UnRegister(handler);
    }

    template <class... Args>
    static void Dispatch(const std::string& key, std::type_identity_t<Passed<Args>>... args) {
        AddDispatcher<Args...>(key).Invoke(args...);
    }
    template <class... Args>
    static void Register(const std::string& key, std::type_identity_t<Callback<Passed<Args>...>> handler) {
        AddDispatcher<Args...>(key).Register(std::move(handler));
    }
    template <class... Args>
    static void UnRegister(const std::string& key,
                           const std::type_identity_t<Callback<Passed<Args>...>>& handler) {
        AddDispatcher<Args...>(key).UnRegister(handler);
    }

    // The key's event, made at its first use.
    template <class... Args>
    static GameEvent<Args...>& AddDispatcher(const std::string& key) {
        GameEventBase* known = Find(key);
        if (!known) known = &Add(std::make_unique<GameEvent<Args...>>(key));
        auto* event = dynamic_cast<GameEvent<Args...>*>(known);
        if (!event) WrongTypes(*known, typeid(void (*)(Args...)));
        return *event;
    }

    static size_t listeners();  // of all keys
    static void Clear();        // no handlers any more; the keys keep their types

private:
    static GameEventBase* Find(const std::string& key);
    static GameEventBase& Add(std::unique_ptr<GameEventBase> event);
    [[noreturn]] static void WrongTypes(const GameEventBase& event, const std::type_info& asked);
};

template <class... Args>
GameEvent<Args...>& EventKey<Args...>::Event() const {
    if (!event) event = &EventCenter::AddDispatcher<Args...>(name);
    return *event;
}

}  // namespace Module
