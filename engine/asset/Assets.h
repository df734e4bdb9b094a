#pragma once

#include <filesystem>
#include <functional>
#include <vector>

#include "engine/asset/Asset.h"

namespace Engine {

// Finds, loads and shares assets. Rooms add the kinds they know by file ending; ".asset" files hold a
// described class as JSON, {"class": "Config", …}.
class Assets {
public:
    // Folders that addresses are looked up in, the latest first.
    static void AddRoot(std::filesystem::path folder);
    static std::filesystem::path Find(const std::string& address);  // empty when there is none
    static std::string ReadText(const std::filesystem::path& file);
    // All addresses that begin so, sorted; for tools and tests.
    static std::vector<std::string> List(const std::string& folder = "");

    // Gives null after naming the fault in the log; the caller then puts something plain in its place.
    using Loader = std::function<Pin<Asset>(const std::string& address, const std::filesystem::path& file)>;
    static void AddKind(const std::string& ending, Loader loader);
    static bool Loads(const std::string& address);  // whether a room knows files of this kind

    // Answers in a later frame, in the order of asking, also on failure (then without a result).
    static AssetHandle Load(const std::string& address,
                            std::function<void(const AssetHandle&)> answer = nullptr);

    // At once: for the stage's own rooms and for what content refers to. Absent, and a line in the log, on
    // failure.
    template <class T>
    static Pin<T> Get(const std::string& address) {
        return GetAny(address).As<T>();
    }
    static Pin<Asset> GetAny(const std::string& address);
    // An asset made at run time, under an address of its own.
    static void Add(const std::string& address, Pin<Asset> asset);

    // By the frame. One that has loaded for long enough leaves the rest to the next, if not all are asked
    // for.
    static void FinishLoads(bool all = false);
    static void ReleaseUnused();
    static int loaded();
    static void Clear();
};

void AddAssetClasses();  // the classes and kinds of this room

}  // namespace Engine
