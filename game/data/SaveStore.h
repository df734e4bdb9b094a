#pragma once

#include "framework/core/waits/AsyncLoadProcess.h"
#include "framework/data/ISaveStore.h"
#include "framework/data/SaveFileStore.h"

// The game's two save files: the level under way, and what outlives it.
class SaveStore {
public:
    static constexpr const char* savePath = "SaveData";
    static constexpr const char* save2Path = "SaveData2";

    static bool hasSave() { return Module::SaveFileStore::Exists(savePath); }
    // Start-up step, after the player is known.
    static void Init(Module::Pin<Module::AsyncLoadProcess> process);

    static Module::OptionalText Read(const Module::ISaveStore& save);
    static Module::OptionalText Read(const std::string& key) { return Read(savePath, key); }
    static Module::OptionalText Read(const std::string& path, const std::string& key);
    static std::optional<std::vector<std::string>> ReadGroup(const std::string& fileName,
                                                             const std::string& group);

    static void Write(Module::ISaveStore& save);
    static void Write(const std::string& fileName, const std::string& key, const std::string& writeData,
                      const Module::OptionalText& group);
    static void Write(const std::string& key, const std::string& writeData,
                      const Module::OptionalText& group);

    static void Delete(const std::string& fileName, const std::string& key);
    static void DeleteGroup(const std::string& fileName, const std::string& group);
    static void DeleteFile(bool allDelete);  // else only that of the level
};
