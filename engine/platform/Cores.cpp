/*
 * Hands out the numbers below a count one at a time from a shared counter, so that a slow item
 * holds back only the thread that has it.
 */
#include "engine/platform/Cores.h"

#include <algorithm>
#include <atomic>
#include <future>
#include <thread>
#include <vector>

namespace Engine {

void OnAllCores(int count, const std::function<void(int)>& work) {
    std::atomic<int> next = 0;
    auto share = [&] {
        for (int i; (i = next++) < count;) work(i);
    };
    // Where the machine gives 0 for its cores, no thread is started and the caller does everything
    // itself.
    int hands = std::min({int(std::thread::hardware_concurrency()), count, 16});
    std::vector<std::future<void>> others;  // waited for, also where this one fails
    for (int hand = 1; hand < hands; hand++) others.push_back(std::async(std::launch::async, share));
    share();
    for (auto& other : others) other.get();
}

}  // namespace Engine
