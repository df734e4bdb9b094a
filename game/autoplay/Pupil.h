#pragma once

// Somebody who is disturbed while he learns. The step "learns" has every lesson begin by its own occasion,
// and each time something comes between: a death, other screens, the way out to the menu and in again, a
// scene, a walk away. "learns RunTeaching" does so with one of them. The step fails, and names all of these,
// where one that wasn't finished is lost, or comes again without its occasion or as soon as he wakes; where
// one that he has learnt comes again; and where two speak at once. What their cards hide, these tell by
// themselves.
namespace Autoplay {

struct Pupil {
    static void AddStep();
};

}  // namespace Autoplay
