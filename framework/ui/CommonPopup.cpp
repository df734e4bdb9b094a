#include "framework/ui/CommonPopup.h"

#include "engine/ui/Pointer.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/settings/Config.h"
#include "framework/ui/AboveUI.h"
#include "framework/ui/Language.h"
#include "framework/ui/UICommpont.h"

namespace Module {

static constexpr float messageWidth = 843, messageHeight = 300, heightBelowIcon = 170;
static constexpr float aroundText = 396;  // title, buttons and the air between them
static constexpr float textMiddle = 8;    // above that of the card
static constexpr float belowIcon = 24, largestIcon = 96;
static Ref<CommonPopup> known;

Ref<CommonPopup> CommonPopup::instance() {
    if (!known)
        if (auto canvas = UICommpont::UICanvas())
            if (Transform* found = canvas->transform().Find("CommonPopup"))
                known = found->sceneObject().GetComponent<CommonPopup>();
    return known;
}

static void Dress(const PopupCollect& first, const PopupLook& look, bool isAlone) {
    if (auto image = first.button->sceneObject().GetComponent<Image>()) {
        image->color = look.color;
        if (look.plate) image->sprite = look.plate;
    }
    if (Transform* mark = first.button->transform().Find("Alone")) mark->sceneObject().SetActive(isAlone);
    if (look.pressed) first.button->pressedSprite = look.pressed;
    if (look.caption) first.noIconContent->color = first.content->color = *look.caption;
}

void CommonPopup::Show(const std::string& title, const std::string& content, const Pin<Sprite>& icon,
                       Options option, bool closes) {
    auto popup = instance();
    if (!popup) return GameDebug::LogError("There is no CommonPopup for: ", content);
    auto lost = std::exchange(onLost, nullptr);
    openButton = 0;
    if (option.empty()) option.push_back({nullptr, Language::GetContent(ok)});
    if (onPopup) onPopup(true);
    popup->sceneObject().SetActive(true);
    popup->title->text = title;
    if (closes && popup->titleUnder) popup->titleUnder->SetActive(!title.empty());

    popup->ForgetListeners();
    for (size_t i = 0; i < popup->buttons.size(); i++) {
        auto& slot = popup->buttons[i];
        slot.button->sceneObject().SetActive(i < option.size());
        if (i < option.size()) popup->ShowButton(slot, option[i], closes);
    }
    bool isAlone = option.size() == 1;
    if (!popup->buttons.empty()) Dress(popup->buttons[0], isAlone ? popup->single : popup->refusal, isAlone);

    popup->icon->sceneObject().SetActive(bool(icon));
    if (icon) {
        // Icons are masks that take the colour of the text. What is larger is a painting, with its own.
        static const Color ink = popup->icon->color;
        bool isPainting = icon->nativeSize().x > largestIcon;
        popup->icon->color = isPainting ? Color() : ink;
        popup->icon->sprite = icon;
        popup->icon->SetNativeSize();
    }
    popup->content->align = icon ? Align::Top : Align::Center;
    popup->content->rectTransform().sizeDelta({messageWidth, icon ? heightBelowIcon : messageHeight});
    popup->ShowContent(content);
    isPopup = true;
    if (lost) lost();
}

void CommonPopup::Ask(const std::string& question, Options answers) {
    for (auto& answer : answers) answer.title = Language::GetContent(answer.title);
    Popup(Language::GetContent(notice), question.empty() ? "" : Language::GetContent(question), {}, answers);
}

void CommonPopup::Confirm(const std::string& question, std::function<void()> action) {
    Ask(question, {{nullptr, cancel}, {std::move(action), ok}});
}

void CommonPopup::ShowButton(const PopupCollect& slot, const PupupOption& option, bool closes) {
    openButton++;
    bool hasIcon = bool(option.subIcon);
    slot.content->sceneObject().parent()->SetActive(hasIcon);
    slot.noIconContent->sceneObject().SetActive(!hasIcon);
    (hasIcon ? slot.content : slot.noIconContent)->text = option.title;
    slot.button->clicked.Add([action = option.action, closes] {
        if (closes) {
            AboveUI::playSound("tongyong2");
            onLost = nullptr;
            Close();
        }
        if (action) Guarded("dialog", action);
        if (!closes) AboveUI::playSound(Config::globleConfig().commonButtonAudio);
    });
}

void CommonPopup::ShowContent(const std::string& text) {
    content->text = text;
    if (!card) return;
    float height = content->preferredSize(messageWidth).y, above = 0;
    if (icon->sceneObject().activeSelf()) above = icon->rectTransform().sizeDelta().y + belowIcon;
    card->sizeDelta({card->sizeDelta().x, height + above + aroundText});
    float middle = textMiddle;
    if (above > 0) middle += (height - above - heightBelowIcon) / 2;
    content->rectTransform().anchoredPosition({0, middle});
}

void CommonPopup::ForgetListeners() {
    for (auto& slot : buttons) slot.button->clicked.Clear();
}

void CommonPopup::Close() {
    if (onPopup) onPopup(false);
    if (auto popup = instance()) {
        popup->sceneObject().SetActive(false);
        popup->ForgetListeners();
    }
    isPopup = false;
    if (auto lost = std::exchange(onLost, nullptr)) lost();
}

void CommonPopup::PhysicsBtnBack() {
    if (openButton > 0) Pointers::Click(instance()->buttons[0].button->sceneObject());
}

void CommonPopup::UpdateContent(const std::string& c) {
    if (auto popup = instance(); popup && popup->sceneObject().activeInHierarchy()) popup->ShowContent(c);
}

void CommonPopup::RefreshContent(const std::string& s) {
    if (auto popup = instance()) popup->ShowContent(s);
}

void CommonPopup::Clear() {
    isPopup = false;
    openButton = 0;
    onPopup = nullptr;
    onLost = nullptr;
}

}  // namespace Module
