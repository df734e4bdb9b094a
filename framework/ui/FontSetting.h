#pragma once

#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"
#include "framework/ui/Language.h"

namespace Module {

// Writes its text in the font that the build has for the player's language.
class FontSetting : public Component {
    LAMPLIT_OBJECT(FontSetting, (Component), text)

public:
    Ref<Text> text;  // absent: on the same object

    virtual void OnLanguageChanged(int language);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    int textLanguage = Language::Unknown;
};

// A text by its key, in the player's language: {"Label": {"Key": "1802"}}.
class Label : public FontSetting {
    LAMPLIT_OBJECT(Label, (FontSetting), Key, flag, englishSize)

public:
    std::string Key;
    LabelFlag flag = LabelFlag::None;
    float englishSize = 0;  // English letters look larger than characters of one size; 0: the text's own size

    void SetKey(const std::string& key, LabelFlag flag = LabelFlag::None);
    void OnLanguageChanged(int lang) override;

private:
    float chineseSize = 0;
};

}  // namespace Module
