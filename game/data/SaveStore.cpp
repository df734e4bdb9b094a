#include "game/data/SaveStore.h"

using namespace Module;

void SaveStore::Init(Pin<AsyncLoadProcess>) {
    SaveFileStore::InitLocalFile(savePath);
    SaveFileStore::InitLocalFile(save2Path);
}

OptionalText SaveStore::Read(const ISaveStore& save) {
    return SaveFileStore::GetString(save.localFileName(), save.localUid());
}
OptionalText SaveStore::Read(const std::string& path, const std::string& key) {
    return SaveFileStore::GetString(path, key);
}
std::optional<std::vector<std::string>> SaveStore::ReadGroup(const std::string& fileName,
                                                             const std::string& group) {
    return SaveFileStore::GetGroup(fileName, group);
}

void SaveStore::Write(ISaveStore& save) {
    auto file = save.localFileName();
    auto key = save.localUid();
    auto text = save.GetWriteDate();
    SaveFileStore::SetString(file, key, text, save.localGroup());
}
void SaveStore::Write(const std::string& fileName, const std::string& key, const std::string& writeData,
                      const OptionalText& group) {
    SaveFileStore::SetString(fileName, key, writeData, group);
}
void SaveStore::Write(const std::string& key, const std::string& writeData, const OptionalText& group) {
    Write(savePath, key, writeData, group);
}

void SaveStore::Delete(const std::string& fileName, const std::string& key) {
    SaveFileStore::DeleteKey(fileName, key);
}
void SaveStore::DeleteGroup(const std::string& fileName, const std::string& group) {
    SaveFileStore::DeleteGroup(fileName, group);
}

void SaveStore::DeleteFile(bool allDelete) {
    SaveFileStore::DeleteFile(savePath);
    if (allDelete) SaveFileStore::DeleteFile(save2Path);
}
