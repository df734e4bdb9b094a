#pragma once

#include <string>

#include "engine/math/Vector.h"

// Whether the player sees the golden thread that leads him on.
namespace Autoplay {

class ThreadSight {
public:
    // Why he doesn't where he stands and looks now; empty when he does.
    static std::string Ahead();
    // The same for each step of the way to it, once he turns round there.
    static std::string OnTheWay();
    // Where nobody gets on who knows nothing but where it hangs, and goes wherever some steps bring him
    // nearer to it; from here, and from each place on the way to it.
    static std::string DeadEnd();
};

}  // namespace Autoplay
