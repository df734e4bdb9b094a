#pragma once

#include <map>
#include <string>
#include <vector>

// What a level changes of the whole game has to end with it. "traces" in the menu writes down how everything
// is that outlives levels; each further one names what the levels played since have left behind.
class Traces {
public:
    static void AddStep();

private:
    using Look = std::map<std::string, std::string>;
    static Look Now();
    static std::vector<std::string> Differences(const Look& before, const Look& now);
};
