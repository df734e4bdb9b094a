/*
 * Finds icons through an index from key to atlas and answers each request with the sprite cut from
 * its atlas. Init must have read the index before LoadIcon can find anything beyond the cache.
 * Requests gather in callbackCache under their atlas; the first starts the load, and AnswerAll
 * serves them together when it ends.
 */
#include "framework/core/loading/SpriteLoader.h"

#include <deque>
#include <unordered_map>

#include "framework/core/loading/ConfigText.h"
#include "framework/core/run/Above.h"

namespace Module {

namespace {

struct IconInfo {
    LAMPLIT_DESCRIBE(IconInfo, (), k, a)
    std::string k, a;  // the icon's key, and the atlas that has it
};

struct Request {
    std::string key;
    SpriteLoader::Answer callback;
};

std::unordered_map<std::string, Pin<Sprite>> cache;
std::unordered_map<std::string, std::deque<Request>> callbackCache;
std::unordered_map<std::string, AssetHandle> sharedAtlases;

// The atlas of each icon; of equal keys the first counts.
using Index = std::unordered_map<std::string, std::string>;

Index ReadIndex(const std::string& stored) {
    Index index;
    if (stored.empty()) return index;
    std::vector<IconInfo> icons;
    Reader reader("Icon.txt");
    ReadValue(reader, Json::parse(Above::readIconIndex(stored)), icons);
    for (auto& icon : icons) index.emplace(icon.k, icon.a);
    return index;
}

ConfigText<Index> loader("Icon.txt", ReadIndex);

// A match anywhere in the name is enough: "UICommon2" is shared too.
bool IsShared(const std::string& atlas) {
    return atlas.find("Common") != atlas.npos || atlas.find("Dynamic") != atlas.npos;
}

// If the atlas failed to load, each request is logged and answered with an empty sprite. keepFirst
// carries the isCache of the request that started the load, and the exchange below switches it off
// after that first one.
void AnswerAll(const std::string& name, const AssetHandle& handle, bool keepFirst) {
    auto requests = std::exchange(callbackCache[name], {});  // new ones start a load of their own
    auto atlas = handle->Result<Asset>();
    for (auto& request : requests) {
        auto sprite = atlas ? atlas->Part(request.key).As<Sprite>() : Pin<Sprite>();
        if (!sprite) Log::Error("无法获取图片文件", request.key);
        if (request.callback) Guarded(request.key.c_str(), [&] { request.callback(sprite); });
        if (std::exchange(keepFirst, false) && sprite) cache.emplace(request.key, sprite);
    }
    if (IsShared(name))
        sharedAtlases[name] = handle;
    else
        AssetLoad::Release(handle);
}

}  // namespace

void SpriteLoader::Init(Pin<AsyncLoadProcess> process) {
    process->Reset();
    // A missing or broken index file also completes the step, since ConfigText then answers with
    // an empty index.
    loader.Get([process](auto&) { process->SetComplete(); });
}

void SpriteLoader::LoadIcon(const std::string& key, Answer callback, bool isCache) {
    if (auto kept = cache.find(key); kept != cache.end()) {
        if (callback) callback(kept->second);
        return;
    }
    auto* index = loader.Known();
    auto atlas = index ? index->find(key) : Index::const_iterator();
    // Without an index the iterator is only a placeholder, so the null test has to come first.
    if (!index || atlas == index->end()) {
        Log::Error("无法找到图片", key);
        if (callback) callback(nullptr);
        return;
    }
    auto& waiting = callbackCache[atlas->second];
    waiting.push_back({key, std::move(callback)});
    // Three requests for one atlas give sizes 1, 2 and 3, and only the first goes on to load.
    if (waiting.size() > 1) return;  // the atlas is on its way
    AssetLoad::PreloadAsset(
        AssetLoad::GetFolderFilePath(atlas->second + ".asset", AssetFolderType::Altas),
        [name = atlas->second, isCache](const AssetHandle& handle) { AnswerAll(name, handle, isCache); });
}

void SpriteLoader::Clear() {
    loader.Clear();
    cache.clear();
    callbackCache.clear();
    sharedAtlases.clear();
}

}  // namespace Module
