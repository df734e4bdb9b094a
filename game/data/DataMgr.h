#pragma once

#include "framework/core/run/Singleton.h"
#include "framework/core/waits/AsyncLoadProcess.h"
#include "framework/data/SqlData.h"
#include "game/data/ItemTables.h"

// The two databases: the game's configuration, made from content/tables, and the player's progress.
// Everything that reads or writes rows asks here:
// DataMgr::Instance().GetSqlService<PropData>().WhereID(20001).
class DataMgr final : public Module::Singleton<DataMgr> {
public:
    void Init(Module::Pin<Module::AsyncLoadProcess> process);  // start-up step

    template <class T>
    Module::SqlService<T>& GetSqlService() {
        if (!config || !player) InitData();
        return Module::SqlData::GetSqlService<T>();
    }

    // Changes of the player's progress that belong together: whatever happens meanwhile, all of them are kept
    // or none.
    void Together(const std::function<void()>& changes);

    // Which table an id belongs to: 20 items, 23 weapons, …
    static int GetDbType(int id) { return id / 1000 % 100; }
    static std::string CommonData(int id) { return CommonData2(id).lockID; }
    static Project::Data::TongYong CommonData2(int id);

    // The player's progress is gone for good. All that is left to do then is to quit.
    void DeleteData();
    // Closes the databases and waits for saves under way. Requests after it fail.
    void Dispose() override;
    ~DataMgr() override;

private:
    void InitData();

    std::shared_ptr<Module::Database> config, player;
};
