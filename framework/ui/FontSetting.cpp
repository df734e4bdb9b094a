#include "framework/ui/FontSetting.h"

#include "framework/core/Async.h"
#include "framework/core/Config.h"

namespace Module {

void FontSetting::OnCreated() {
    if (!text) text = sceneObject().GetComponent<Text>();
    if (Language::isLoaded()) OnLanguageChanged(Language::currentLanguage());
    else FollowLater();
}

Method FontSetting::FollowLater() {
    co_await Async::WaitUntil(Language::isLoaded, this);
    if (!IsDestroyed()) OnLanguageChanged(Language::currentLanguage());
}

void FontSetting::OnEnabled() {
    Language::onLanguageChanged.Add({this, &FontSetting::OnLanguageChanged});
    if (Language::isLoaded() && Language::currentLanguage() != textLanguage) OnLanguageChanged(Language::currentLanguage());
}

void FontSetting::OnDisabled() { Language::onLanguageChanged.Remove({this, &FontSetting::OnLanguageChanged}); }

void FontSetting::OnLanguageChanged(int language) {
    auto& fonts = Config::globleConfig().font;
    if (fonts.empty()) return;
    auto row = std::find_if(fonts.begin(), fonts.end(), [&](auto& font) { return font.lan == language; });
    if (row != fonts.end() && row->font && text) text->font = row->font;
    textLanguage = language;
}

void Label::SetKey(const std::string& key, LabelFlag wanted) {
    Key = key;
    flag = wanted;
    OnLanguageChanged(Language::currentLanguage());
}

void Label::OnLanguageChanged(int lang) {
    FontSetting::OnLanguageChanged(lang);
    if (!text) return;
    if (chineseSize == 0) chineseSize = text->size;
    text->size = lang == Language::English && englishSize > 0 ? englishSize : chineseSize;
    if (!Key.empty()) text->text = Language::GetContent(Key, flag);
}

}  // namespace Module
