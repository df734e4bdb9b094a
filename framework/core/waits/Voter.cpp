#include "framework/core/waits/Voter.h"

#include "engine/object/Log.h"

namespace Module {

Voter::Voter(int count, std::function<void()> callback) : expected(count) {
    OnComplete(std::move(callback));
}

Voter& Voter::OnComplete(std::function<void()> callback) {
    if (expected > 0)
        onComplete = std::move(callback);
    else if (callback)
        callback();
    return *this;
}

void Voter::Add(int count) {
    if (!isActive) return;
    votes += count;
    if (votes == expected) {
        if (auto done = std::exchange(onComplete, nullptr)) done();
    } else if (votes > expected) {
        Log::Error("voter 越界");
    }
}

std::string Voter::ToString() const {
    return "Current:" + std::to_string(votes) + " Max:" + std::to_string(expected);
}

}  // namespace Module
