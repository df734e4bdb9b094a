#pragma once

#include <optional>

#include "engine/animation/AnimatorController.h"
#include "engine/asset/Asset.h"
#include "framework/kit/Skill.h"
#include "game/data/MonsterTables.h"
#include "game/flow/BattleTypes.h"
#include "game/flow/MonsterTypes.h"

class Monster;
class MonsterCtrl;

using Project::Data::MonsterData;

// How strong a monster is: its row, and the skills that it has with it.
struct MonsterLeveEditor {
    LAMPLIT_DESCRIBE(MonsterLeveEditor, (), dataId, animatorController, skills)
    int dataId = 0;                              // row of MonsterData
    Pin<AnimatorController> animatorController;  // in place of the model's own
    std::vector<Pin<Skill>> skills;              // each monster has its own copies
};

// What a kind is in one mission, where its spawner says nothing else.
struct MonsterMissionConfigInfo {
    LAMPLIT_DESCRIBE(MonsterMissionConfigInfo, (), missionId, targetId)
    int missionId = 0, targetId = 0;
};
struct MonsterConfigInfo {
    LAMPLIT_DESCRIBE(MonsterConfigInfo, (), name, missionConfig)
    MonsterModelName name;
    std::vector<MonsterMissionConfigInfo> missionConfig;
};
class MonsterConfig : public Asset {
    LAMPLIT_OBJECT(MonsterConfig, (Asset), config)

public:
    std::vector<MonsterConfigInfo> config;
    // The row that this kind has there; the given one when nothing is said.
    int RowFor(const MonsterModelName& name, int missionId, int otherwise) const;
};

struct MonsterAttribute {
    float hp = 0, att = 0, moveSpeed = 0, rotateSpeed = 0;

    MonsterAttribute() = default;
    explicit MonsterAttribute(float value) : hp(value), att(value), moveSpeed(value), rotateSpeed(value) {}
    explicit MonsterAttribute(const MonsterData& row)
        : hp(row.hp), att(row.att), moveSpeed(row.moveSpeed), rotateSpeed(row.rotateSpeed) {}
};

// The numbers of one monster, from its birth on.
class MonsterLevel : public Object {
public:
    MonsterLevel(int index, const MonsterLeveEditor& editorData, bool isdefault, Monster& monster);

    const int index;
    MonsterLeveEditor editorData;
    std::optional<MonsterData> dbData;  // none for an unknown id
    MonsterAttribute attribute;
};
