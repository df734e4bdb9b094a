/*
 * Finds writing that is too big for its place, cut off, or in conflict with other writing or
 * pictures. Proofreader judges one state of the screen from the list of seen elements: it first
 * collects pictures and writings, then trims each writing to what is seen, then compares them.
 * TextCheck repeats this over several screen sizes, clicking controls and scrolling lists in
 * between, and logs each fault once with the sizes at which it showed. It works in steps over many
 * frames, because the layout needs time to settle after each change.
 */
#include "engine/ui/CrowdedTexts.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/object/Log.h"
#include "engine/platform/Screen.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Text.h"

namespace Engine {

namespace {

constexpr float tolerance = 3;  // pixels that nobody sees

// All places are in pixels from the top left.
Rect PlaceOf(const RectTransform& at, const Rect& local) {
    Vector3 a = at.TransformPoint({local.x, local.y, 0}),
            b = at.TransformPoint({local.x + local.width, local.y + local.height, 0});
    return {std::min(a.x, b.x), float(Screen::height()) - std::max(a.y, b.y), std::abs(a.x - b.x),
            std::abs(a.y - b.y)};
}

// Where the two do not meet, width or height comes out zero or negative; IsSeen turns such a
// result down.
Rect Overlap(const Rect& a, const Rect& b) {
    float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::min(a.x + a.width, b.x + b.width) - x, std::min(a.y + a.height, b.y + b.height) - y};
}

bool IsSeen(const Rect& place) {
    return place.width > tolerance && place.height > tolerance;
}

// The inner rectangle may stick out by the tolerance: for an outer left edge at 10, an inner one
// at 8 is still held, one at 6 is not.
bool Holds(const Rect& outer, const Rect& inner) {
    return inner.x >= outer.x - tolerance && inner.y >= outer.y - tolerance &&
           inner.x + inner.width <= outer.x + outer.width + tolerance &&
           inner.y + inner.height <= outer.y + outer.height + tolerance;
}

struct Picture {
    size_t order;  // of drawing
    Image* image;
    Rect place;
    float alpha;

    // Tests only the middle of the area, so a hole elsewhere in the picture goes unnoticed.
    bool IsOpaque(const Rect& where, float least) const {
        auto& at = image->rectTransform();
        // The area counts from the top, ScreenToLocal from the bottom.
        Vector2 middle{where.x + where.width / 2, float(Screen::height()) - where.y - where.height / 2};
        // Asked as a touch asks.
        float kept = std::exchange(image->touchOpacity, least / alpha);
        // A picture fainter than least cannot reach it anywhere, so the image is not asked.
        bool isHit = least <= alpha && image->IsHit(at.ScreenToLocal(middle), at.rect());
        image->touchOpacity = kept;
        return isHit;
    }
};

struct Writing {
    size_t order;
    const Text* text;
    Rect place, letters;  // as far as they are seen: what scrolls is cut off

    std::string Name() const {
        // Cut to 77 bytes and three dots. The name becomes part of the fault, which is the key in
        // TextCheck, so it must come out the same at each size.
        std::string words = text->text.size() > 80 ? text->text.substr(0, 77) + "..." : text->text;
        std::replace(words.begin(), words.end(), '\n', '/');
        return text->sceneObject().Path() + " \"" + words + "\"";
    }
};

// Without the room between lines.
Rect LettersOf(const Text& text) {
    Rect place = text.rectTransform().rect();
    Vector2 size = text.preferredSize(place.width);
    // With size 30 and lineHeight 1.2, 6 units of room come off the height.
    size.y -= text.size * (text.lineHeight - 1);
    Vector2 free{place.width - size.x, place.height - size.y};
    int align = int(text.align);
    // Read as a number, align counts three columns by three rows from the top left. For 4 both
    // shares are one half, which centres the text; row 0 gets all the free height, as y grows
    // upward. Text that is too big has negative free room and sticks out: -20 in the middle column
    // gives 10 on either side.
    return PlaceOf(text.rectTransform(), {place.x + free.x * float(align % 3) / 2,
                                          place.y + free.y * float(2 - align / 3) / 2, size.x, size.y});
}

bool IsBlank(std::string text) {
    // A no-break space is two bytes in UTF-8, so both must go; one left over would count as a
    // letter.
    for (size_t at; (at = text.find("\u00A0")) != text.npos;) text.erase(at, 2);
    return text.find_first_not_of(" \n\t") == text.npos;
}

class Proofreader {
public:
    std::vector<std::string> faults;

    Proofreader() {
        auto& seen = Canvases::AllSeen();
        // The index in the list is the order of drawing, so a larger one lies on top.
        for (size_t i = 0; i < seen.size(); i++) {
            float alpha = seen[i].graphic ? seen[i].alpha * seen[i].graphic->shownColor().a : 0;
            if (alpha < 0.1f) continue;
            auto& at = seen[i].graphic->rectTransform();
            // A clip without size means everything, which leaves the whole screen as the window.
            Rect window = seen[i].clip.width > 0 ? Overlap(seen[i].clip, screen) : screen;
            if (auto* image = dynamic_cast<Image*>(seen[i].graphic.Get()); image && !image->additive)
                pictures.push_back({i, image, Overlap(PlaceOf(at, at.rect()), window), alpha});
            if (auto* text = dynamic_cast<const Text*>(seen[i].graphic.Get()); text && !IsBlank(text->text))
                writings.push_back({i, text, PlaceOf(at, at.rect()), LettersOf(*text)}),
                    windows.push_back(window);
        }
        // All pictures must be known before Look asks what is covered, and all letters trimmed
        // before Compare sets them against each other.
        for (size_t i = 0; i < writings.size(); i++) Look(writings[i], windows[i]);
        for (auto& one : writings) Compare(one);
    }

private:
    void Look(Writing& one, const Rect& window) {
        Rect whole = one.letters;
        one.letters = Overlap(whole, window);
        if (!IsSeen(one.letters) || IsCovered(one.letters, one.order)) {
            // Empty letters fail IsSeen, so Compare passes over this writing without a further
            // test.
            one.letters = {};
            return;
        }
        if (whole.width > one.place.width + tolerance) Say(one, " is broader than its place");
        if (whole.height > one.place.height + tolerance) Say(one, " is higher than its place");
        // Only the width is compared with what is seen; lines hidden above or below, as in a
        // scrolled list, are not reported.
        if (whole.width > one.letters.width + tolerance) Say(one, " is cut off");
    }
    void Compare(const Writing& one) {
        for (auto& other : writings) {
            Rect both = Overlap(one.letters, other.letters);
            // Asking for the later one of two reports each pair once and keeps a writing from
            // being compared with itself.
            if (other.order > one.order && IsSeen(both) && !IsCovered(both, other.order))
                Say(one, " lies on " + other.Name());
        }
        for (auto& picture : pictures) {
            // A landscape behind it is no plate.
            bool isLarge = picture.place.width * picture.place.height > screen.width * screen.height / 4;
            if (isLarge && !one.text->sceneObject().IsPartOf(picture.image->sceneObject())) continue;
            Rect both = Overlap(one.letters, picture.place);
            // No fault if they do not meet, if the letters lie wholly on the picture, or if it is
            // too clear where they meet.
            if (!IsSeen(both) || Holds(picture.place, one.letters) || !picture.IsOpaque(both, 0.4f)) continue;
            if (!HasPlate(one, picture.order) && !IsCovered(both, std::max(one.order, picture.order)))
                Say(one, " runs over the edge of " + picture.image->sceneObject().Path());
        }
    }
    void Say(const Writing& one, const std::string& what) { faults.push_back(one.Name() + what); }

    // One picture alone must hold the whole place; several that cover it together do not count.
    bool IsCovered(const Rect& place, size_t after) const {
        return std::any_of(pictures.begin(), pictures.end(), [&](auto& one) {
            return one.order > after && Holds(one.place, place) && one.IsOpaque(place, 0.6f);
        });
    }
    // A badge may stand over the edge of its card: it has a plate of its own.
    bool HasPlate(const Writing& writing, size_t over) const {
        return std::any_of(pictures.begin(), pictures.end(), [&](auto& one) {
            return one.order > over && one.order < writing.order && Holds(one.place, writing.letters) &&
                   writing.text->sceneObject().IsPartOf(one.image->sceneObject());
        });
    }

    Rect screen{0, 0, float(Screen::width()), float(Screen::height())};
    std::vector<Picture> pictures;
    std::vector<Writing> writings;
    std::vector<Rect> windows;
};

// Goes through the sizes, and at each through the controls of a name and through all lists.
class TextCheck {
public:
    explicit TextCheck(std::string name) : name(std::move(name)) {
        // Taken from the back: 1280x720 comes first, and the size found at the start is the last.
        sizes = {{Screen::width(), Screen::height()}, {1440, 1080}, {1920, 1080}, {1600, 720}, {1280, 720}};
    }

    // Call it once a frame until it returns true. Every third call does one step: look at the
    // settled screen, then click or scroll on, and only when nothing is left go to the next size.
    // After the last size has been put back, one more round logs the result.
    bool IsDone() {
        constexpr int settling = 3;  // frames until all has found its place
        if (frame++ % settling) return false;
        if (isSized) Look();
        if (TurnsOn()) return false;
        if (sizes.empty()) return Tell(), true;
        Screen::SetSize(sizes.back().first, sizes.back().second);
        sizes.pop_back();
        isSized = !sizes.empty();  // the last one is only put back
        if (isSized) FindOut();
        return false;
    }

private:
    void Look() {
        std::string where = " " + std::to_string(Screen::width()) + "x" + std::to_string(Screen::height());
        // Several looks at one size may find the same fault; the test of the ending adds that size
        // just once.
        for (auto& fault : CrowdedTexts())
            if (auto& places = found[fault]; !places.ends_with(where)) places += where;
    }
    void FindOut() {
        // Many elements share the same parents, so each control and list would otherwise be kept
        // again and again.
        auto keep = [](auto& all, auto one) {
            if (one && std::find(all.begin(), all.end(), one) == all.end()) all.push_back(one);
        };
        for (auto& one : Canvases::AllSeen())
            for (SceneObject* at = one.graphic ? &one.graphic->sceneObject() : nullptr; at;
                 at = at->parent()) {
                if (!name.empty() &&
                    (at->name.starts_with(name) || (at->parent() && at->parent()->name == name)))
                    keep(choices, Ref<SceneObject>(at));
                keep(lists, at->GetComponent<ScrollRect>());
            }
    }
    // To what else there is at this size.
    bool TurnsOn() {
        if (!choices.empty()) {
            // An earlier click may have removed the control, so it is checked before use and
            // dropped either way.
            if (auto one = choices.back()) Pointers::Click(*one);
            return choices.pop_back(), true;
        }
        for (; !lists.empty(); lists.pop_back()) {
            auto list = lists.back();
            if (!list || !list->content) continue;
            Rect window = RectTransform::Get(list->transform()).rect(), all = list->content->rect();
            // Steps of 0.8 windows let neighbouring views overlap. A window of 500 over 1200 stops
            // at 0, 400 and 700; the next step would stay at 700, so the list goes back to its
            // start and is done.
            Vector2 before = list->scrolled(),
                    next{std::min(before.x + window.width * 0.8f, all.width - window.width),
                         std::min(before.y + window.height * 0.8f, all.height - window.height)};
            if ((list->across && next.x > before.x + 1) || (list->down && next.y > before.y + 1))
                return list->scrolled(next), true;
            list->ToStart();
        }
        return false;
    }
    void Tell() const {
        for (auto& [fault, where] : found) Log::Error(fault, ", at", where);
    }

    std::string name;
    std::vector<std::pair<int, int>> sizes;
    std::vector<Ref<SceneObject>> choices;
    std::vector<Ref<ScrollRect>> lists;
    std::map<std::string, std::string> found;  // and where
    int frame = 0;
    bool isSized = false;
};

}  // namespace

std::vector<std::string> CrowdedTexts() {
    // All the work happens in the constructor, so the faults are complete here.
    return Proofreader().faults;
}

std::function<bool()> CheckTexts(const std::string& name) {
    // The closure owns the check and its progress; mutable lets each call move it on.
    return [check = TextCheck(name)]() mutable { return check.IsDone(); };
}

}  // namespace Engine
