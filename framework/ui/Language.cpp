#include "framework/ui/Language.h"

#include "BuildSettings.h"
#include "framework/core/AssetLoad.h"
#include "framework/core/GameDebug.h"
#include "framework/data/EncryptionHelper.h"
#include "framework/data/LocalFileMgr.h"

namespace Module {

Pin<AsyncLoadProcess> Language::Init(Pin<AsyncLoadProcess> process) {
    process->Reset();
    bool chosen = LocalFileMgr::ContainKey(ConstKey::languageLocalKey);
    ChangeLanguage(chosen ? LocalFileMgr::GetInt(ConstKey::languageLocalKey) : Chinese);
    InitAction([process] { process->SetComplete(); });
    return process;
}

void Language::ChangeLanguage(int lang) {
    current = lang;
    LocalFileMgr::SetInt(ConstKey::languageLocalKey, lang);
    onLanguageChanged(lang);
}

void Language::InitAction(std::function<void()> callback) {
    if (info) return callback();
    waiting.push_back(std::move(callback));
    if (waiting.size() > 1) return;
    AssetLoad::PreloadAsset(ConstKey::GetFolder(AssetFolderType::Config) + "/lang.txt",
                            [](const AssetHandle& handle) {
                                info = std::make_unique<Table>();
                                if (auto asset = handle->Result<TextAsset>())
                                    Guarded("lang.txt", [&] { *info = Read(asset->text); });
                                else
                                    GameDebug::LogError(handle->address, " is missing: there are no texts");
                                handle->Release();
                                onLanguageChanged(current);
                                for (auto& ready : std::exchange(waiting, {})) Guarded("texts", ready);
                            });
}

Language::Table Language::Read(const std::string& scrambled) {
    Table table;
    Json keys = Json::parse(EncryptionHelper::Xor(scrambled, BuildSettings::textKey));
    for (auto& [key, texts] : keys.items())
        for (auto& text : texts)
            table[key].push_back({text.at("l").get<int>(), text.at("c").get<std::string>()});
    return table;
}

static int Plain(int language) {
    return language == Language::ChineseSimplified ? Language::Chinese : language;
}

std::string Language::GetContent(const std::string& ID, LabelFlag flag) {
    if (!info) InitAction([] {});
    if (ID.empty()) return "文本缺失";
    if (info)
        if (auto found = info->find(ID); found != info->end())
            for (auto& text : found->second) {
                if (Plain(text.l) != Plain(current)) continue;
                std::string content = text.c;
                for (char& c : content) {
                    if (flag == LabelFlag::AllUper && c >= 'a' && c <= 'z') c = char(c - 32);
                    if (flag == LabelFlag::AllLower && c >= 'A' && c <= 'Z') c = char(c + 32);
                }
                return content;
            }
    return "文本缺失 ID:" + ID;
}

bool Language::HasContent(const std::string& ID) {
    auto found = info ? info->find(ID) : Table::iterator();
    auto has = [&](int language) {
        return std::any_of(found->second.begin(), found->second.end(),
                           [&](auto& text) { return Plain(text.l) == language; });
    };
    return info && found != info->end() && has(Chinese) && has(English);
}

void Language::Clear() {
    info = nullptr;
    waiting.clear();
    current = Unknown;
    onLanguageChanged.Clear();
}

}  // namespace Module
