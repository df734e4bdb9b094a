/*
 * Keeps suspended methods in one list, each with its host and the condition it waits for. Awaiting
 * a Wait moves the coroutine frame into that list; Update asks the conditions and resumes the
 * methods whose wait is over. Stop only marks entries, and Update takes the marked ones out after
 * its walk.
 */
#include "engine/time/Routines.h"

#include <list>

#include "engine/object/Log.h"
#include "engine/object/SceneObject.h"
#include "engine/object/TypeName.h"
#include "engine/time/Time.h"

namespace Engine {

void LogMethodFailure(const char* signature) {
    LogFailure(PlaceName(signature));
}

namespace {

struct Hosted {
    Ref<Component> host;
    const void* key;
    std::function<bool()> over;
    uint64_t madeInFrame;
    Suspended method;
    bool stopped = false;
};

// Only Update removes entries, so methods may add and stop waits while it walks.
std::list<Hosted> waits;

}  // namespace

void Routines::Wait::await_suspend(std::coroutine_handle<> frame) {
    // Owned from here on, so the early return below frees the frame and the method does not go on.
    Suspended method(frame);
    if (!host || !host->sceneObject().activeInHierarchy()) {
        Log::Error("a routine cannot wait on an inactive object");
        return;
    }
    waits.push_back({host, key, std::move(over), Time::frame(), std::move(method), false});
}

Routines::Wait Routines::Until(Component& host, std::function<bool()> over, const void* key) {
    Wait wait;
    wait.host = Ref<Component>(&host);
    wait.key = key;
    wait.over = std::move(over);
    return wait;
}

Routines::Wait Routines::NextFrame(Component& host, const void* key) {
    return Until(
        host, [] { return true; }, key);
}

Routines::Wait Routines::Seconds(Component& host, float seconds, const void* key) {
    // Counts scaled time, so it stands while the time scale is 0. With frames of 0.02, a wait of
    // 0.05 is over at the third look: 0.03, 0.01, -0.01.
    return Until(
        host, [left = seconds]() mutable { return (left -= Time::deltaTime()) <= 0; }, key);
}

void Routines::Stop(const Component& host) {
    for (auto& wait : waits) wait.stopped |= wait.host.Raw() == &host;
}

void Routines::Stop(const Component& host, const void* key) {
    for (auto& wait : waits) wait.stopped |= wait.host.Raw() == &host && wait.key == key;
}

void Routines::Update() {
    for (auto& wait : waits) {
        // A resumed method may append its next wait, which this walk still reaches. Without the
        // frame check, a loop over NextFrame would never leave this Update.
        if (wait.madeInFrame == Time::frame() || wait.stopped) continue;
        if (!wait.host || !wait.host->sceneObject().activeInHierarchy()) {
            wait.stopped = true;
            continue;
        }
        bool over = false;
        auto where = [&] { return "wait in " + PlaceName(TypeName(wait.over.target_type())); };
        // A condition that fails leaves over false, so its method is freed without being resumed.
        if (!Guarded(where, [&] { over = wait.over(); })) wait.stopped = true;
        if (!over) continue;
        wait.stopped = true;
        wait.method.Resume();
    }
    std::list<Hosted> ended;  // freed after the walk: the end of a method's locals may stop other waits
    for (auto wait = waits.begin(); wait != waits.end();) {
        // Taken before the splice, after which the entry's successor would be in the other list.
        auto next = std::next(wait);
        if (wait->stopped) ended.splice(ended.end(), waits, wait);
        wait = next;
    }
}

void Routines::Clear() {
    std::list<Hosted> ended = std::move(waits);  // what it frees may stop other waits, here too
    // A moved-from list isn't promised to be empty.
    waits.clear();
}

int Routines::waiting() {
    return int(waits.size());
}

}  // namespace Engine
