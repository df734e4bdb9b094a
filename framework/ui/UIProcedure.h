#pragma once

#include "framework/ui/UICommpont.h"

namespace Module {

// One opening or closing, from its first step to the moment when the next request may begin. Whoever says
// first that it is over ends it: its last vote, a failure, or the clearing of the stack.
class UIProcedure : public Object {
public:
    UIProcedure(std::string name, std::function<void()> release)
        : name(std::move(name)), release(std::move(release)) {
        UICommpont::FreezeUI(this->name);
    }
    bool isOver() const { return !release; }
    void End() {
        if (auto free = std::exchange(release, nullptr)) {
            free();
            UICommpont::UnFreezeUI(name);
        }
    }

private:
    const std::string name;
    std::function<void()> release;
};

}  // namespace Module
