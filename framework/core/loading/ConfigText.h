#pragma once

#include <optional>

#include "framework/core/loading/AssetLoad.h"

namespace Module {

// What a file among the build's configuration says, read when it is first asked for. Who asks meanwhile
// waits; a missing or broken file says nothing.
template <class Content>
class ConfigText {
public:
    ConfigText(const char* file, Content (*read)(const std::string& text)) : file(file), read(read) {}

    void Get(std::function<void(const Content&)> callback) {
        if (content) return callback(*content);
        waiting.push_back(std::move(callback));
        if (waiting.size() > 1) return;
        AssetLoad::PreloadAsset(AssetLoad::GetFolderFilePath(file, AssetFolderType::Config),
                                [this](const AssetHandle& handle) { Arrived(handle); });
    }
    const Content* Known() const { return content ? &*content : nullptr; }
    void Clear() {
        content.reset();
        waiting.clear();
    }

private:
    void Arrived(const AssetHandle& handle) {
        content.emplace();
        if (auto asset = handle->Result<TextAsset>()) Guarded(file, [&] { *content = read(asset->text); });
        AssetLoad::Release(handle);
        for (auto& answer : std::exchange(waiting, {})) Guarded(file, [&] { answer(*content); });
    }

    const char* const file;
    Content (*const read)(const std::string& text);
    std::optional<Content> content;
    std::vector<std::function<void(const Content&)>> waiting;
};

}  // namespace Module
