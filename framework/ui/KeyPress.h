#pragma once

#include "framework/ui/UIBtnBase.h"

namespace Module {

// What a key presses. The second press of a hurry does nothing elsewhere than the first one, nor on the page
// that the first one has only just brought: nobody can have read what it would do. But what acts at the press
// must not wait.
class KeyPress {
public:
    static void On(UIBtnBase& button, double shown);  // on a page, since that moment
    // Over a thing in the world. They are all one place: who gathers herbs may be quick.
    static void InWorld(UIBtnBase& button, const UIViewBase& screen);
};

}  // namespace Module
