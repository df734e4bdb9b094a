#include "engine/platform/Cores.h"

#include <gtest/gtest.h>

#include <atomic>
#include <stdexcept>

namespace Engine {

TEST(CoresTest, EachNumberIsDoneOnceAndAFailureReachesTheCaller) {
    std::atomic<int> sum = 0;
    OnAllCores(100, [&](int i) { sum += i; });
    EXPECT_EQ(sum, 4950);
    OnAllCores(0, [](int) { FAIL(); });
    for (int failing : {0, 99})
        EXPECT_THROW(OnAllCores(100,
                                [&](int i) {
                                    if (i == failing) throw std::runtime_error("no");
                                }),
                     std::runtime_error);
}

}  // namespace Engine
