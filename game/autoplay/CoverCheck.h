#pragma once

// The step "covered": another screen opens over the one in front, and goes again. Whatever was open on it, a
// card, a tab, what was chosen, is there as before; what isn't, the log tells as an error.
namespace Autoplay {

struct CoverCheck {
    static void AddStep();
};

}  // namespace Autoplay
