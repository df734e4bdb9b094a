#include "game/player/weapons/SkinEntity.h"

#include "framework/core/loading/MatLoader.h"
#include "framework/core/loading/SpriteLoader.h"
#include "framework/core/run/GameDebug.h"
#include "framework/ui/Language.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveTables.h"

using Project::Data::SkinSaveData;

void SkinEntity::Init(const Project::Data::SkinData& row) {
    dbData = row;
    auto saved = DataMgr::Instance().GetSqlService<SkinSaveData>().Where(
        [&](auto& one) { return one.skinID == row.ID; });
    if (saved) {
        collectionStation = SkinStation(saved->station);
    } else if (row.lockDes == 0) {
        Acquire();
        collectionStation = SkinStation::Equip;
    }
}

void SkinEntity::Acquire() {
    if (collectionStation != SkinStation::UnGet) return;
    Store(SkinStation::NewGet);
}

void SkinEntity::Store(SkinStation station) {
    collectionStation = station;
    auto& rows = DataMgr::Instance().GetSqlService<SkinSaveData>();
    auto isOwn = [this](auto& one) { return one.skinID == dbData.ID; };
    if (rows.Where(isOwn)) return rows.Update(isOwn, "station", int(station));
    SkinSaveData row;
    row.skinID = dbData.ID;
    row.station = int(station);
    rows.Insert(row);
}

void SkinEntity::PreloadMat() {
    MatLoader::LoadMaterial(dbData.matPath, [self = Ref<SkinEntity>(this)](const Pin<Material>& material) {
        if (!self) return;
        if (!material) return GameDebug::LogError("不能找到武器皮肤 ID=" + std::to_string(self->dbData.ID));
        self->skinMat = material;
    });
}

void SkinEntity::Dress(const std::vector<Ref<MeshRenderer>>& renderers) const {
    for (auto& renderer : renderers) {
        if (!renderer || !skinMat) continue;
        renderer->material = skinMat;
        renderer->Rebuild();
    }
}

void SkinEntity::GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) {
    std::string lit = LitEnding(type), kind = type.substr(0, type.size() - lit.size());
    if (kind == "Normal") SpriteLoader::LoadIcon(dbData.icon + lit, std::move(callback), true);
    if (kind == "Achievement" || kind == "High")
        SpriteLoader::LoadIcon(dbData.AchievementIcon + lit, std::move(callback), true);
}

std::string SkinEntity::GetText(const std::string& type) {
    if (type == "Title") return Language::GetContent(std::to_string(dbData.title));
    if (type == "GetDes") return Language::GetContent(std::to_string(dbData.getDes));
    return "";
}
