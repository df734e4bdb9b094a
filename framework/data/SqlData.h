#pragma once

#include <memory>
#include <string>
#include <typeindex>
#include <unordered_map>

#include "framework/data/SqlService.h"

namespace Module {

// The table services of the run, by row class.
class SqlData {
public:
    // A database that is only read is opened in the package itself. One that is written lies in the data
    // folder and comes from the package once; when it is damaged, its last sound state takes its place, and
    // only without that the packaged copy.
    static std::shared_ptr<Database> GetSqlConnection(const std::string& dbName, const std::string& password,
                                                      int flag);
    // Keeps a copy of its present state, which takes its place should it be damaged. Made at each start, once
    // the player's first rows stand, and at each proper end; the journal continues it.
    static void KeepState(Database& database);
    // The same for its journal, which holds all that came since: made with each save, on the saving thread.
    static void KeepJournal(const std::filesystem::path& file);
    // All that came since is safe from a power cut then. Who notes elsewhere that something was taken calls
    // this before.
    static void SyncJournal(const std::filesystem::path& file);
    static void Close(Database& database);
    // The files of a database that is closed, with all that belongs to them.
    static void DeleteFiles(const std::string& dbName);

    // Registering a class again replaces its service.
    template <class T>
    static SqlService<T>& InitSqlData(const std::string& dbName, int flag,
                                      std::shared_ptr<Database> connection) {
        auto service = std::make_shared<SqlService<T>>(dbName, flag, std::move(connection));
        tableDic[typeid(T)] = service;
        return *service;
    }
    template <class T>
    static SqlService<T>* TryGetValue() {
        auto found = tableDic.find(typeid(T));
        return found == tableDic.end() ? nullptr : static_cast<SqlService<T>*>(found->second.get());
    }
    template <class T>
    static SqlService<T>& GetSqlService() {
        if (auto* service = TryGetValue<T>()) return *service;
        throw std::out_of_range(std::string("no table service for ") + T::className);
    }

    static inline std::unordered_map<std::type_index, std::shared_ptr<SqlTable>> tableDic;
};

}  // namespace Module
