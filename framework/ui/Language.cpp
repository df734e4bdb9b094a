/*
 * Loads lang.txt, a scrambled JSON table, and looks texts up by key and current language. Init
 * takes the stored language, or else Chinese, and announces it. It does so again when the table is
 * there, since listeners such as FontSetting pass over a change that comes before.
 */
#include "framework/ui/Language.h"

#include <unordered_map>

#include "BuildSettings.h"
#include "framework/core/loading/ConfigText.h"
#include "framework/data/EncryptionHelper.h"
#include "framework/data/LocalFileMgr.h"

namespace Module {

namespace {

struct LangInfo {
    int l;  // language
    std::string c;
};
using Table = std::unordered_map<std::string, std::vector<LangInfo>>;

// Unscrambled, {"1802": [{"l": 10, "c": "Bag"}]} puts one LangInfo under "1802". An entry without
// "l" or "c" throws.
Table Read(const std::string& scrambled) {
    Table table;
    Json keys = Json::parse(EncryptionHelper::Xor(scrambled, BuildSettings::textKey));
    for (auto& [key, texts] : keys.items())
        for (auto& text : texts)
            table[key].push_back({text.at("l").get<int>(), text.at("c").get<std::string>()});
    return table;
}

ConfigText<Table> info("lang.txt", Read);

// Chinese (6) and ChineseSimplified (40) count as one on both sides, so a text kept under either
// serves both. The result points into the table, hence GetContent copies it before it changes
// letters.
const std::string* Find(const std::string& key, int language) {
    auto plain = [](int one) { return one == Language::ChineseSimplified ? Language::Chinese : one; };
    auto* table = info.Known();
    auto found = table ? table->find(key) : Table::const_iterator();
    if (table && found != table->end())
        for (auto& text : found->second)
            if (plain(text.l) == plain(language)) return &text.c;
    return nullptr;
}

}  // namespace

Pin<AsyncLoadProcess> Language::Init(Pin<AsyncLoadProcess> process) {
    process->Reset();
    bool chosen = LocalFileMgr::ContainKey(ConstKey::languageLocalKey);
    ChangeLanguage(chosen ? LocalFileMgr::GetInt(ConstKey::languageLocalKey) : Chinese);
    InitAction([process] {
        onLanguageChanged(current);  // what is shown already gets its texts
        process->SetComplete();
    });
    return process;
}

void Language::ChangeLanguage(int lang) {
    current = lang;
    LocalFileMgr::SetInt(ConstKey::languageLocalKey, lang);
    onLanguageChanged(lang);
}

void Language::InitAction(std::function<void()> callback) {
    info.Get([callback = std::move(callback)](auto&) { callback(); });
}

bool Language::isLoaded() {
    return info.Known();
}

std::string Language::GetContent(const std::string& ID, LabelFlag flag) {
    if (!isLoaded()) InitAction([] {});
    if (ID.empty()) return "文本缺失";
    auto* text = Find(ID, current);
    if (!text) return "文本缺失 ID:" + ID;
    std::string content = *text;
    // Only ASCII letters move, by 32: 'a' (97) to 'A' (65). The bytes of a Chinese character lie
    // outside both ranges.
    for (char& c : content) {
        if (flag == LabelFlag::AllUper && c >= 'a' && c <= 'z') c = char(c - 32);
        if (flag == LabelFlag::AllLower && c >= 'A' && c <= 'Z') c = char(c + 32);
    }
    return content;
}

float Language::SecondsToRead(const std::string& text) {
    // Six Chinese characters are 18 bytes: 1.2 + 18 * 0.045 = 2.01 seconds.
    constexpr float glance = 1.2f, perByte = 0.045f;  // a Chinese character has three bytes
    return glance + perByte * float(text.size());
}

bool Language::HasContent(const std::string& ID) {
    return Find(ID, Chinese) && Find(ID, English);
}

void Language::Clear() {
    info.Clear();
    current = Unknown;
    onLanguageChanged.Clear();
}

}  // namespace Module
