#include "engine/object/Object.h"

#include "engine/object/TypeName.h"

namespace Engine {

static void FreeUnused(ObjectHandle* handle) {
    if (!handle->object && !handle->refs && !handle->pins) delete handle;
}

Object::Object() : handle(new ObjectHandle) {
    handle->object = this;
}

Object::~Object() {
    handle->destroyed = true;
    handle->object = nullptr;
    FreeUnused(handle);
}

void AddPin(ObjectHandle* handle) {
    handle->pins++;
}

void DropPin(ObjectHandle* handle) {
    if (handle->pins > 1 || !handle->object) {
        handle->pins--;
        FreeUnused(handle);
        return;
    }
    // The last pin stays counted while the destructor runs: references made and dropped in there must not
    // free again.
    delete handle->object;
    handle->pins--;
    FreeUnused(handle);
}

void AddRef(ObjectHandle* handle) {
    handle->refs++;
}

void DropRef(ObjectHandle* handle) {
    handle->refs--;
    FreeUnused(handle);
}

void RaiseAbsent(const char* type) {
    throw AbsentObject("used an absent " + TypeName(type));
}

}  // namespace Engine
