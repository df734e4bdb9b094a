#include "framework/data/SaveFileInfo.h"

#include "engine/object/Json.h"
#include "framework/data/EncryptionHelper.h"

namespace Module {
using Engine::Json;

std::string WriteSaveFile(const std::vector<SaveFileInfo>& entries, const std::string& key) {
    auto text = [](const OptionalText& held) { return held ? Json(*held) : Json(); };
    Json list = Json::array();
    for (auto& entry : entries)
        list.push_back(
            {{"group", text(entry.group)}, {"key", text(entry.key)}, {"value", text(entry.value)}});
    std::string json = list.dump(-1, ' ', true, Json::error_handler_t::replace);
    for (size_t i = 0; i < json.size(); i++) {  // the format has capitals in \u00E4
        if (json[i] != '\\' || json[++i] != 'u') continue;
        for (int k = 0; k < 4; k++) json[i + 1 + size_t(k)] = char(std::toupper(json[i + 1 + size_t(k)]));
    }
    return *EncryptionHelper::AesEncrypt(json, key);
}

std::vector<SaveFileInfo> ReadSaveFile(std::string content, const std::string& key) {
    if (content.starts_with("\xEF\xBB\xBF")) content.erase(0, 3);
    auto text = EncryptionHelper::AesDecrypt(content, key);
    if (!text) throw std::runtime_error("it is empty");
    Json list = Json::parse(*text, nullptr, false);  // its own faults quote what stands in the file
    if (!list.is_array()) throw std::runtime_error("it holds no list");
    std::vector<SaveFileInfo> entries;
    for (auto& item : list) {
        if (!item.is_object()) throw std::runtime_error("it holds something else than entries");
        auto member = [&](const char* name) -> OptionalText {
            auto found = item.find(name);
            if (found == item.end() || found->is_null()) return {};
            return found->get<std::string>();
        };
        entries.push_back({member("group"), member("key"), member("value")});
    }
    return entries;
}

}  // namespace Module
