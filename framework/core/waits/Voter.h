#pragma once

#include <functional>
#include <string>

#include "framework/core/values/Identity.h"

namespace Module {

// Waits for several things that go on side by side: each votes once when it is done, and the last vote runs
// the call.
//     auto voter = New<Voter>(3, [] { … });  load([voter] { voter->Add(); });
class Voter : public Object, public Identify<> {
public:
    // With nothing to wait for, the call runs at once.
    explicit Voter(int count, std::function<void()> callback = nullptr);
    Voter& OnComplete(std::function<void()> callback);
    void Add(int votes = 1);

    bool isActive = true;  // else votes don't count
    int count() const { return votes; }
    int maxCount() const { return expected; }
    Identity ID() const override { return id; }
    void ID(Identity value) { id = std::move(value); }
    std::string ToString() const;

private:
    int votes = 0;
    const int expected;
    std::function<void()> onComplete;
    Identity id;
};

}  // namespace Module
