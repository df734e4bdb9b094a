#include "engine/asset/Assets.h"
#include "engine/asset/Authored.h"

#include <chrono>
#include <deque>
#include <fstream>
#include <unordered_map>

#include "engine/asset/Template.h"
#include "engine/object/Log.h"

namespace Engine {

namespace {

struct Waiting {
    AssetHandle handle;
    std::function<void(const AssetHandle&)> answer;
};

std::vector<std::filesystem::path> roots;
std::unordered_map<std::string, Assets::Loader> kinds;
std::unordered_map<std::string, Pin<Asset>> cache;
std::deque<Waiting> queue;

Pin<Asset> LoadDescribed(const std::string& address, const std::filesystem::path& file) {
    auto text = std::make_shared<const std::string>(Assets::ReadText(file));
    Json json = ParseAuthored(*text);
    std::string name = json.value("class", "");
    json.erase("class");
    const ClassInfo* info = Classes::Find(name);
    auto asset = info && info->create ? info->create().As<Asset>() : Pin<Asset>();
    if (!asset) {
        Log::Error(address, ": there is no asset class \"", name, "\"");
        return {};
    }
    Reader reader(address, text);
    info->Read(reader, json, *asset);
    return asset;
}

Pin<Asset> LoadText(const std::string&, const std::filesystem::path& file) {
    auto asset = New<TextAsset>();
    asset->text = Assets::ReadText(file);
    return asset;
}

}  // namespace

void AddAssetClasses() {
    Classes::Add<TextAsset>();
    Assets::AddKind(".asset", LoadDescribed);
    Assets::AddKind(".txt", LoadText);
    Assets::AddKind(".json", LoadText);
    Assets::AddKind(".prefab", Template::Load);
    Assets::AddKind(".scene", Template::Load);
    Reader::findAsset = [](const std::string& address) -> Object* {
        return address.empty() ? nullptr : Assets::GetAny(address).Get();
    };
}

void Assets::AddRoot(std::filesystem::path folder) {
    roots.push_back(std::move(folder));
}

std::filesystem::path Assets::Find(const std::string& address) {
    for (auto root = roots.rbegin(); root != roots.rend(); ++root)
        if (std::filesystem::is_regular_file(*root / address)) return *root / address;
    return {};
}

std::string Assets::ReadText(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    if (!in) throw std::runtime_error("cannot read " + file.string());
    return {std::istreambuf_iterator<char>(in), {}};
}

std::vector<std::string> Assets::List(const std::string& folder) {
    std::vector<std::string> found;
    for (auto& root : roots) {
        std::error_code none;
        for (auto& entry : std::filesystem::recursive_directory_iterator(root / folder, none))
            if (entry.is_regular_file())
                found.push_back(entry.path().lexically_relative(root).generic_string());
    }
    std::sort(found.begin(), found.end());
    found.erase(std::unique(found.begin(), found.end()), found.end());
    return found;
}

void Assets::AddKind(const std::string& ending, Loader loader) {
    kinds[ending] = std::move(loader);
}

bool Assets::Loads(const std::string& address) {
    return kinds.count(std::filesystem::path(address).extension().string()) > 0;
}

Pin<Asset> Assets::GetAny(const std::string& address) {
    if (auto found = cache.find(address); found != cache.end()) return found->second;
    if (size_t hash = address.find('#'); hash != address.npos) {
        auto whole = GetAny(address.substr(0, hash));
        Pin<Asset> part;
        auto find = [&] { part = whole->Part(address.substr(hash + 1)); };
        if (whole && Guarded(address.c_str(), find) && !part) Log::Error("there is no part ", address);
        return part;
    }
    auto file = Find(address);
    if (file.empty()) {
        Log::Error("there is no asset ", address);
        return {};
    }
    auto kind = kinds.find(file.extension().string());
    if (kind == kinds.end()) {
        Log::Error(address, ": no room loads files of this kind");
        return {};
    }
    Pin<Asset> asset;
    Guarded(address.c_str(), [&] { asset = kind->second(address, file); });
    if (asset) {
        asset->address = address;
        cache[address] = asset;
    }
    return asset;
}

void Assets::Add(const std::string& address, Pin<Asset> asset) {
    asset->address = address;
    cache[address] = std::move(asset);
}

AssetHandle Assets::Load(const std::string& address, std::function<void(const AssetHandle&)> answer) {
    auto handle = std::make_shared<AssetRequest>(address);
    queue.push_back({handle, std::move(answer)});
    return handle;
}

void Assets::FinishLoads(bool all) {
    // What is asked for by an answer waits for the next frame.
    auto start = std::chrono::steady_clock::now();
    for (size_t count = queue.size(); count > 0 && !queue.empty(); count--) {
        Waiting next = std::move(queue.front());
        queue.pop_front();
        if (next.handle->isValid()) next.handle->result = GetAny(next.handle->address);
        next.handle->done = true;
        if (next.answer) Guarded(next.handle->address.c_str(), [&] { next.answer(next.handle); });
        if (!all && std::chrono::steady_clock::now() - start > std::chrono::milliseconds(10)) break;
    }
}

void Assets::ReleaseUnused() {
    // Releasing one may release the last use of another.
    while (std::erase_if(cache, [](auto& entry) { return entry.second.Handle()->pins == 1; })) {
    }
}

int Assets::loaded() {
    return int(cache.size());
}

void Assets::Clear() {
    queue.clear();
    cache.clear();
}

}  // namespace Engine
