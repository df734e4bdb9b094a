#pragma once

#include <map>
#include <string>

// Sees what is missing in a level, and what a screen says that isn't so: monsters and things that should have
// come, an errand on the way, texts that nobody has written or filled in.
class Witness {
public:
    // What is wrong, once it has been so for some seconds; empty when all is well.
    std::string Look(double now);
    static int KeysForThings();  // that are seen: one at most

private:
    void LookAtMonsters();
    void LookAtThings();
    void LookAtErrand();
    void LookAtTexts();
    void Doubt(const std::string& what);

    double now = 0;
    std::map<std::string, double> since;  // of each doubt
    std::map<std::string, double> still;  // those that hold now
};
