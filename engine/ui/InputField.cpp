/*
 * Edits one line of UTF-8 text while it has the focus. The caret is a byte offset into the text,
 * so it moves by whole characters through Utf8. OnFrame first checks whether the focus is lost,
 * then takes typed text, Backspace, the arrows and Return in this order; its edits go through
 * text(), which keeps the limit, shows the result and tells the listeners.
 */
#include "engine/ui/InputField.h"

#include <cmath>

#include "engine/input/Input.h"
#include "engine/object/Utf8.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvases.h"

namespace Engine {

void InputField::text(std::string value) {
    while (limit > 0 && Utf8::Length(value) > size_t(limit)) value.resize(Utf8::Before(value, value.size()));
    // Setting the same text again tells nobody.
    if (value == written) return;
    written = std::move(value);
    caret = std::min(caret, written.size());
    Show();
    changed(written);
}

void InputField::Focus(bool value) {
    // Without this, disabling a field that has no focus would end the listening for another one.
    if (focused == value) return;
    focused = value;
    isSelected(value);
    Input::Listen(value);
    caret = written.size();
    Show();
}

void InputField::OnDisabled() {
    Focus(false);
    Selectable::OnDisabled();
}

void InputField::OnFrame() {
    if (!focused) return;
    if (!Canvases::IsTouchable(sceneObject())) return Focus(false);  // what lies over it has the keys now
    for (auto& touch : Input::touches())
        if (touch.phase == Touch::Phase::Began &&
            !RectTransform::Get(transform()).ContainsScreenPoint(touch.position))
            return Focus(false);
    if (std::string typed = Input::typedText(); !typed.empty()) {
        // Drops control characters such as tabs. The cast matters: where char is signed, the bytes
        // of characters beyond ASCII would be negative and dropped too.
        std::erase_if(typed, [](char c) { return uint8_t(c) < 32; });
        size_t length = Utf8::Length(written);
        // Shortens what was typed, so that text() doesn't cut the end of the line instead: with 9
        // of 10 characters used, "ab" in the middle adds just "a".
        while (limit > 0 && !typed.empty() && length + Utf8::Length(typed) > size_t(limit))
            typed.resize(Utf8::Before(typed, typed.size()));
        std::string next = written.substr(0, caret) + typed + written.substr(caret);
        // Moved before text(), which already shows the caret.
        caret += typed.size();
        text(next);
    }
    if (Input::wentDown("Backspace") && caret > 0) {
        size_t from = Utf8::Before(written, caret);
        std::string next = written.substr(0, from) + written.substr(caret);
        caret = from;
        text(next);
    }
    if (Input::wentDown("Left")) caret = Utf8::Before(written, caret);
    if (Input::wentDown("Right") && caret < written.size()) Utf8::Next(written, caret);
    if (Input::wentDown("Return") || Input::wentDown("Keypad Enter")) {
        // Comes before the event, so that a listener can give the focus back.
        Focus(false);
        submitted(written);
    }
    Show();
}

void InputField::Show() {
    if (!label) return;
    label->text = written;
    if (hint) hint->SetActive(written.empty());
    if (!mark) {
        if (!focused) return;
        mark = SceneObject::Create<RectTransform>("Caret", &label->sceneObject()).AddComponent<Image>();
        mark->touchable = false;
        mark->rectTransform().pivot({0, 1});
        mark->rectTransform().Anchors({0, 1}, {0, 1});
    }
    mark->sceneObject().SetActive(focused && std::fmod(Time::unscaledSinceStart(), 1.0) < 0.6);
    mark->color = label->color;
    Vector2 pen = label->PenAt(caret, label->rectTransform().rect());
    mark->rectTransform().sizeDelta({2, label->size * 1.2f});
    // Centres the caret in its line: at size 20 and line height 1.5 it is 24 high and starts 3
    // below the top.
    mark->rectTransform().anchoredPosition(
        {pen.x + 1, -pen.y - label->size * (label->lineHeight - 1.2f) / 2});
}

}  // namespace Engine
