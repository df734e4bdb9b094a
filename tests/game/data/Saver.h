#pragma once

#include <filesystem>
#include <string>

#include "Checkout.h"
#include "engine/asset/Assets.h"
#include "engine/platform/Storage.h"
#include "engine/time/Time.h"
#include "framework/core/run/EndOfRun.h"
#include "framework/core/waits/Async.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/data/PlayerInfo.h"
#include "framework/data/SaveThread.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveStore.h"
#include "game/data/SaveTables.h"

using namespace Module;
using namespace Project::Data;
namespace fs = std::filesystem;

// One run of the game as far as its progress goes: from the start-up steps to the end.
struct GameRun {
    struct End {
        ~End() { EndOfRun::Run(); }
    } end;  // also of a run that fails to start

    explicit GameRun(const fs::path& folder) {
        static bool found = (Assets::AddRoot(InBuild("bundles")), true);
        (void)found;
        Storage::SetFolder(fs::temp_directory_path() / "lamplit-nobody");
        LocalFileMgr::ContainKey("");  // lets go of the preferences of the run before
        Storage::SetFolder(folder);
        auto process = New<AsyncLoadProcess>();
        DataMgr::Instance().Init(process);
        PlayerInfo::Init(process);
        SaveStore::Init(process);
        auto& table = DataMgr::Instance().GetSqlService<PlayerSaveData>();
        if (table.tableList().empty()) table.Insert({});
    }

    static void Frame() {
        Time::Advance(0.02f);
        Async::Update();
    }

    // Progress number so-and-so: every entry of both files, and a column, hold it.
    static void Write(int number) {
        std::string text = std::to_string(number);
        for (int i = 0; i < 40; i++) {
            SaveStore::Write("Props_" + std::to_string(i), text, "Props");
            SaveStore::Write(SaveStore::save2Path, "Bag_" + std::to_string(i), text, "BagItem");
        }
        SaveFileStore::Flush();
        Frame();
        Frame();
        SaveThread::Finish();
        Column(number);
    }
    static void Column(int number) {
        DataMgr::Instance().GetSqlService<PlayerSaveData>().Update([](auto&) { return true; }, "totalSoul",
                                                                   number);
    }

    // -1 when the entries do not belong to one and the same save.
    static int Read() {
        auto first = SaveStore::ReadGroup(SaveStore::savePath, "Props"),
             second = SaveStore::ReadGroup(SaveStore::save2Path, "BagItem");
        if (!first && !second) return 0;
        if (!first || !second || first->size() != 40 || *first != *second) return -1;
        for (auto& value : *first)
            if (value != first->front()) return -1;
        return std::stoi(first->front());
    }
    static int Column() {
        return DataMgr::Instance().GetSqlService<PlayerSaveData>().tableList().front().totalSoul;
    }
};
