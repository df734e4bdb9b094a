#include "engine/object/Object.h"

#include <cxxabi.h>

#include <cstdlib>
#include <string>

namespace Engine {

static void FreeUnused(ObjectHandle* handle) {
    if (!handle->object && !handle->refs && !handle->pins) delete handle;
}

Object::Object() : handle(new ObjectHandle) { handle->object = this; }

Object::~Object() {
    handle->destroyed = true;
    handle->object = nullptr;
    FreeUnused(handle);
}

void AddPin(ObjectHandle* handle) { handle->pins++; }

void DropPin(ObjectHandle* handle) {
    if (handle->pins > 1 || !handle->object) {
        handle->pins--;
        FreeUnused(handle);
        return;
    }
    // The last pin stays counted while the destructor runs: references made and dropped in there must not free again.
    delete handle->object;
    handle->pins--;
    FreeUnused(handle);
}

void AddRef(ObjectHandle* handle) { handle->refs++; }

void DropRef(ObjectHandle* handle) {
    handle->refs--;
    FreeUnused(handle);
}

void RaiseAbsent(const char* type) {
    int status = 0;
    char* readable = abi::__cxa_demangle(type, nullptr, nullptr, &status);
    std::string name = readable ? readable : type;
    std::free(readable);
    throw AbsentObject("used an absent " + name);
}

}  // namespace Engine
