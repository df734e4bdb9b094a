#include "engine/platform/Cores.h"

#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

namespace Engine {

void OnAllCores(int count, const std::function<void(int)>& work) {
    std::atomic<int> next = 0;
    auto share = [&] {
        for (int i; (i = next++) < count;) work(i);
    };
    int hands = std::clamp(int(std::thread::hardware_concurrency()), 1, std::min(count, 16));
    std::vector<std::thread> others;
    for (int hand = 1; hand < hands; hand++) others.emplace_back(share);
    share();
    for (auto& other : others) other.join();
}

}  // namespace Engine
