#pragma once

#include <cstddef>
#include <functional>
#include <stdexcept>
#include <type_traits>
#include <utility>

namespace Engine {

class Object;

// Raised by using a reference whose target is absent. The frame catches and logs it.
struct AbsentObject : std::logic_error {
    using std::logic_error::logic_error;
};

// What outlives an object so that its references can tell it is gone.
struct ObjectHandle {
    Object* object = nullptr;  // null once the memory is freed
    bool destroyed = false;
    unsigned pins = 0;
    unsigned refs = 0;
};

// Base of everything that is pointed at: scene objects, components, assets. Lives on the heap, made by New,
// and is freed with its last Pin. Main thread only.
class Object {
public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    bool IsDestroyed() const { return handle->destroyed; }
    ObjectHandle* Handle() const { return handle; }
    virtual const char* ClassName() const { return "Object"; }

protected:
    Object();
    void MarkDestroyed() { handle->destroyed = true; }

private:
    ObjectHandle* handle;
};

void AddPin(ObjectHandle* handle);
void DropPin(ObjectHandle* handle);
void AddRef(ObjectHandle* handle);
void DropRef(ObjectHandle* handle);
[[noreturn]] void RaiseAbsent(const char* type);

template <class T>
ObjectHandle* HandleOf(T* target) {
    if (!target) return nullptr;
    if constexpr (std::is_convertible_v<T*, const Object*>) {
        return static_cast<const Object*>(target)->Handle();
    } else {  // an interface: the object behind it is found at run time
        auto* object = dynamic_cast<const Object*>(target);
        return object ? object->Handle() : nullptr;
    }
}

// How one object points at another. Counts as absent from the moment its target is destroyed, yet can still
// be compared and used as a key. Using an absent one raises AbsentObject.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : pointer(target), handle(HandleOf(target)) { Hold(); }
    Ref(T& target) : Ref(&target) {}
    template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
    Ref(const Ref<U>& other) : pointer(other.Raw()), handle(other.Handle()) {
        Hold();
    }
    Ref(const Ref& other) : pointer(other.pointer), handle(other.handle) { Hold(); }
    Ref(Ref&& other) noexcept
        : pointer(std::exchange(other.pointer, nullptr)), handle(std::exchange(other.handle, nullptr)) {}
    Ref& operator=(Ref other) noexcept {
        std::swap(pointer, other.pointer);
        std::swap(handle, other.handle);
        return *this;
    }
    ~Ref() {
        if (handle) DropRef(handle);
    }

    explicit operator bool() const { return handle && !handle->destroyed && handle->object; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!*this) RaiseAbsent(typeid(T).name());
        return *pointer;
    }
    // The target, or null when absent.
    T* Get() const { return *this ? pointer : nullptr; }
    // The target as long as its memory stands, destroyed or not.
    T* Raw() const { return handle && handle->object ? pointer : nullptr; }
    ObjectHandle* Handle() const { return handle; }

    template <class U>
    Ref<U> As() const {
        return Ref<U>(dynamic_cast<U*>(Get()));
    }

    template <class U>
    bool operator==(const Ref<U>& other) const {
        return handle == other.Handle();
    }
    bool operator==(std::nullptr_t) const { return !*this; }
    bool operator<(const Ref& other) const { return std::less<>()(handle, other.handle); }

private:
    void Hold() {
        if (handle) AddRef(handle);
    }

    T* pointer = nullptr;
    ObjectHandle* handle = nullptr;
};

// Keeps the memory of its target, destroyed or not: for owners, stored callables and suspended methods, and
// for assets, which stay loaded while something uses them.
template <class T>
class Pin {
public:
    Pin() = default;
    Pin(std::nullptr_t) {}
    explicit Pin(T* target) : pointer(target), handle(HandleOf(target)) { Hold(); }
    Pin(const Ref<T>& ref) : Pin(ref.Raw()) {}
    template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
    Pin(const Pin<U>& other) : pointer(other.Get()), handle(other.Handle()) {
        Hold();
    }
    Pin(const Pin& other) : pointer(other.pointer), handle(other.handle) { Hold(); }
    Pin(Pin&& other) noexcept
        : pointer(std::exchange(other.pointer, nullptr)), handle(std::exchange(other.handle, nullptr)) {}
    Pin& operator=(Pin other) noexcept {
        std::swap(pointer, other.pointer);
        std::swap(handle, other.handle);
        return *this;
    }
    ~Pin() {
        if (handle) DropPin(handle);
    }

    explicit operator bool() const { return pointer != nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!pointer) RaiseAbsent(typeid(T).name());
        return *pointer;
    }
    T* Get() const { return pointer; }
    ObjectHandle* Handle() const { return handle; }
    operator Ref<T>() const { return Ref<T>(pointer); }

    template <class U>
    Pin<U> As() const {
        return Pin<U>(dynamic_cast<U*>(pointer));
    }

    bool operator==(const Pin& other) const { return handle == other.handle; }
    bool operator==(std::nullptr_t) const { return !pointer; }

private:
    void Hold() {
        if (handle) AddPin(handle);
    }

    T* pointer = nullptr;
    ObjectHandle* handle = nullptr;
};

// Until it returns nobody keeps the object: a constructor must not let a pin of it come and go, as a Method
// does.
template <class T, class... Args>
Pin<T> New(Args&&... args) {
    return Pin<T>(new T(std::forward<Args>(args)...));
}

}  // namespace Engine

template <class T>
struct std::hash<Engine::Ref<T>> {
    size_t operator()(const Engine::Ref<T>& ref) const { return std::hash<const void*>()(ref.Handle()); }
};
