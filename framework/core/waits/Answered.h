#pragma once

#include <memory>

#include "framework/core/waits/Async.h"

namespace Module {

// For whoever answers by a callback without arguments:
//     Answered isThere;
//     scenes->ChangeScene({"*Scenes_04_Night"}, {}, isThere);
//     co_await isThere.Wait(this);
class Answered {
public:
    void operator()() const { *came = true; }
    explicit operator bool() const { return *came; }
    AsyncTask Wait(Identity key = {}) const {
        return Async::WaitUntil([came = came] { return *came; }, std::move(key));
    }

private:
    std::shared_ptr<bool> came = std::make_shared<bool>(false);
};

}  // namespace Module
