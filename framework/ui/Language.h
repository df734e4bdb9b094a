#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Describe.h"
#include "framework/core/waits/AsyncLoadProcess.h"

namespace Module {

LAMPLIT_DEFINE_ENUM(LabelFlag, None, AllUper, AllLower)

// All that the player reads, by key: Language::GetContent("1802"). The texts stand in content/texts.
class Language {
public:
    static constexpr int Chinese = 6, English = 10, ChineseSimplified = 40, Unknown = 42;

    static Pin<AsyncLoadProcess> Init(Pin<AsyncLoadProcess> process);
    static std::string GetContent(const std::string& ID, LabelFlag flag = LabelFlag::None);
    static bool HasContent(const std::string& ID);  // in Chinese and in English
    static float SecondsToRead(const std::string& text);
    static void ChangeLanguage(int lang);  // what is shown follows at once
    static int currentLanguage() { return current; }
    static bool isLoaded();
    static void InitAction(std::function<void()> callback);  // once the texts are there
    static void Clear();

    static inline Event<int> onLanguageChanged;

private:
    static inline int current = Unknown;
};

}  // namespace Module
