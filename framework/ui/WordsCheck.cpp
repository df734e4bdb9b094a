#include "framework/ui/WordsCheck.h"

#include <optional>

#include "framework/core/AssetLoad.h"
#include "framework/core/ExtendUtil.h"
#include "framework/core/GameDebug.h"

namespace Module {

static std::optional<std::vector<std::string>> known;
static std::vector<std::function<void(const std::vector<std::string>&)>> cache;

void WordsCheck::Init(std::function<void(const std::vector<std::string>&)> callback) {
    if (known) return callback(*known);
    cache.push_back(std::move(callback));
    if (cache.size() > 1) return;
    std::string path =
        ConstKey::GetFolder(AssetFolderType::Config) + "/" + ConstKey::GetFolder(AssetFolderType::WordsCheck);
    AssetLoad::PreloadAsset(path, [](const AssetHandle& handle) {
        known.emplace();
        if (auto asset = handle->Result<TextAsset>()) {
            for (auto& line : ExtendUtil::Split(asset->text, '\n')) {
                if (!line.empty() && line.back() == '\r') line.pop_back();
                if (!line.empty()) known->push_back(std::move(line));  // an empty word would be in every text
            }
        } else {
            GameDebug::LogError(handle->address, " is missing: every word is allowed");
        }
        handle->Release();
        for (auto& answer : std::exchange(cache, {})) Guarded("banned words", [&] { answer(*known); });
    });
}

void WordsCheck::CheckWord(const std::string& words, std::function<void(bool)> callback) {
    Init([=](const std::vector<std::string>& content) {
        callback(std::none_of(content.begin(), content.end(),
                              [&](auto& word) { return words.find(word) != words.npos; }));
    });
}

void WordsCheck::Clear() {
    known.reset();
    cache.clear();
}

}  // namespace Module
