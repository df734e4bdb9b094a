#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "framework/core/values/Value.h"

namespace Module {

// One requested button of the dialog.
struct PupupOption {
    PupupOption(std::function<void()> action, std::string title, Pin<Sprite> subIcon = {})
        : title(std::move(title)), action(std::move(action)), subIcon(std::move(subIcon)) {}
    std::string title;
    std::function<void()> action;
    Pin<Sprite> subIcon;  // any one asks for the layout with an icon, which has its own
};

// One button of the template. The icon layout is the parent of `content`.
struct PopupCollect {
    LAMPLIT_DESCRIBE(PopupCollect, (), button, noIconContent, content, subIcon)
    Ref<Button> button;
    Ref<Text> noIconContent, content;
    Ref<Image> subIcon;
};

// How the first button looks: the only one is the next step, among several it is the refusal.
struct PopupLook {
    LAMPLIT_DESCRIBE(PopupLook, (), plate, pressed, color, caption)
    Pin<Sprite> plate, pressed;  // absent: those of the template
    Color color;
    std::optional<Color> caption;
};

// The one dialog over all screens. A press on a button closes it and then runs the option's action:
//     CommonPopup::Confirm("1806", Quit);
// Without options there is one button, for who has read it.
class CommonPopup : public Component {
    LAMPLIT_OBJECT(CommonPopup, (Component), buttons, titleUnder, title, icon, content, card, single, refusal)

public:
    using Options = std::vector<PupupOption>;
    // Keys of the texts that many dialogs have: the title, and answers.
    static constexpr const char *notice = "1801", *ok = "1802", *cancel = "1803", *notNow = "1812";

    static void Popup(const std::string& title, const std::string& content, const Pin<Sprite>& icon = {},
                      const Options& option = {}) {
        Show(title, content, icon, option, true);
    }
    // Question and answers by the keys of their texts, under the usual title.
    static void Ask(const std::string& question, Options answers = {});
    static void Confirm(const std::string& question, std::function<void()> action);  // or nothing happens
    // Stays until it is closed; a press only runs the action.
    static void PopupNoClose(const std::string& title, const std::string& content,
                             const Pin<Sprite>& icon = {}, const Options& option = {}) {
        Show(title, content, icon, option, false);
    }
    static void Close();
    static void PhysicsBtnBack();                     // as a tap on the first button
    static void UpdateContent(const std::string& c);  // only while it is shown
    static void RefreshContent(const std::string& s);

    static inline bool isPopup = false;
    static inline std::function<void(bool shown)> onPopup;
    // Set after the showing of a question that needs its answer: called when something else closes or
    // replaces it.
    static inline std::function<void()> onLost;
    static inline int openButton = 0;  // buttons of the last showing
    static void Clear();

    std::vector<PopupCollect> buttons;
    Ref<SceneObject> titleUnder;
    Ref<Text> title;
    Ref<Image> icon;
    Ref<Text> content;
    Ref<RectTransform> card;  // grows with the text
    PopupLook single{{}, {}, {0.44313f, 0.1294f, 0.1137f, 1}, {}},
        refusal{{}, {}, {0.4353f, 0.4353f, 0.4353f, 1}, {}};

private:
    static Ref<CommonPopup> instance();
    static void Show(const std::string& title, const std::string& content, const Pin<Sprite>& icon,
                     Options option, bool closes);
    void ShowButton(const PopupCollect& slot, const PupupOption& option, bool closes);
    void ShowContent(const std::string& text);
    void ForgetListeners();
};

}  // namespace Module
