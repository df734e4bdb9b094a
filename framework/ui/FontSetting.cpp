/*
 * Keeps a text component in step with the current language. Enabling subscribes to the change
 * event and catches up on a change missed while disabled; disabling unsubscribes. Label extends
 * the same handler, so font, size and wording are set in one pass.
 */
#include "framework/ui/FontSetting.h"

#include "framework/core/settings/Config.h"

namespace Module {

void FontSetting::OnEnabled() {
    Language::onLanguageChanged.Add({this, &FontSetting::OnLanguageChanged});
    if (Language::isLoaded() && Language::currentLanguage() != textLanguage)
        OnLanguageChanged(Language::currentLanguage());
}

void FontSetting::OnDisabled() {
    Language::onLanguageChanged.Remove({this, &FontSetting::OnLanguageChanged});
}

void FontSetting::OnLanguageChanged(int language) {
    if (!Language::isLoaded()) return;  // it tells once it is
    textLanguage = language;
    if (!text) text = sceneObject().GetComponent<Text>();
    auto& fonts = Config::globleConfig().font;
    auto row = std::find_if(fonts.begin(), fonts.end(), [&](auto& font) { return font.lan == language; });
    if (row != fonts.end() && row->font && text) text->font = row->font;
}

void Label::SetKey(const std::string& key, LabelFlag wanted) {
    Key = key;
    flag = wanted;
    OnLanguageChanged(Language::currentLanguage());
}

void Label::OnLanguageChanged(int lang) {
    FontSetting::OnLanguageChanged(lang);
    if (!text || !Language::isLoaded()) return;
    // Zero means not yet taken. The size that the text came with is saved before English may
    // overwrite it, so that switching back restores it.
    if (chineseSize == 0) chineseSize = text->size;
    text->size = lang == Language::English && englishSize > 0 ? englishSize : chineseSize;
    if (!Key.empty()) text->text = Language::GetContent(Key, flag);
}

}  // namespace Module
