/*
 * Lets a key press through to a button, or drops it, by comparing its place, page and time with
 * those of the last press that went through, which all callers share.
 */
#include "framework/ui/KeyPress.h"

#include "engine/time/Time.h"

namespace Module {

constexpr double hurry = 0.5, longestWait = 2;  // for a page, on a slow machine

static void Press(UIBtnBase& button, const Component& one, const Component& page, double shown) {
    static Ref<const Component> last, lastPage;
    static double pressed = -longestWait;
    double now = Time::unscaledSinceStart();
    if (pressed > now) pressed = -longestWait;  // in another run
    auto isSoonAfter = [=](double moment) { return now >= moment && now < moment + hurry; };
    Ref<const Component> here(one), onPage(page);
    bool isAnswer = !(lastPage == onPage) && shown < pressed + longestWait;
    // After a press at 10.0, one elsewhere at 10.3 is dropped. A new page shown at 10.2 takes none
    // until 10.7. A dropped press leaves the record as it was.
    bool isMeant = (last == here || !isSoonAfter(pressed)) && !(isAnswer && isSoonAfter(shown));
    if (!button.atPress && !isMeant) return;
    last = here, lastPage = onPage, pressed = now;
    button.OnClickAction();
}

void KeyPress::On(UIBtnBase& button, double shown) {
    const Component* page = button.window.Get();
    Press(button, button, page ? *page : button, shown);
}

void KeyPress::InWorld(UIBtnBase& button, const UIViewBase& screen) {
    Press(button, screen, screen, -hurry);
}

}  // namespace Module
