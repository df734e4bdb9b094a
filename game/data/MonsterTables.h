#pragma once

#include <string>

#include "engine/object/Describe.h"

// Monsters. Seconds, metres and degrees.
namespace Project::Data {

struct MonsterData {
    int ID = 0;
    std::string prefab, MonsterName, MonsterIcon;
    float hp = 0, att = 0, MonsterStrength = 0, moveSpeed = 0, rotateSpeed = 0;
    int assKill = 0;  // 1: an assassination always kills
    float visualRange1 = 0, visualDistance1 = 0, alertTime1 = 0, visualRange2 = 0, visualDistance2 = 0,
          alertTime2 = 0, roarRange = 0;
    int headStiff = 0, bodyStiff = 0, kneelStiff = 0, dropId = 0;
    float xunTime = 0, standMin = 0, standMax = 0, standMoveK = 0, standTime = 0, runMoveK = 0, skillCD = 0,
          HearingRange = 0, lostplayerTime = 0, lostPlayerDelayTime = 0, FindRecallTime = 0, DRoar = 0;
    float Flaw = 0, ThunderResistance = 0, FireResistance = 0, IceResistance = 0, FlawDown = 0,
          SFireDebuff = 0, SThunderDebuff = 0, SIceDebuff = 0, DownFireDebuff = 0, DownThunderDebuff = 0,
          DownIceDebuff = 0;
    float assKillHear = 0, standTurnTime = 0, standBackK = 0, standOpenK = 0;
    LAMPLIT_DESCRIBE(MonsterData, (), ID, prefab, MonsterName, MonsterIcon, hp, att, MonsterStrength,
                     moveSpeed, rotateSpeed, assKill, visualRange1, visualDistance1, alertTime1, visualRange2,
                     visualDistance2, alertTime2, roarRange, headStiff, bodyStiff, kneelStiff, dropId,
                     xunTime, standMin, standMax, standMoveK, standTime, runMoveK, skillCD, HearingRange,
                     lostplayerTime, lostPlayerDelayTime, FindRecallTime, DRoar, Flaw, ThunderResistance,
                     FireResistance, IceResistance, FlawDown, SFireDebuff, SThunderDebuff, SIceDebuff,
                     DownFireDebuff, DownThunderDebuff, DownIceDebuff, assKillHear, standTurnTime, standBackK,
                     standOpenK)
};

struct MonsterSkillData {
    int ID = 0;
    int weight = 0;
    float strengthConsume = 0, cd = 0;
    std::string damage;  // for each hit, as a factor of the monster's attack
    int iconHurt = 0;
    std::string mosterArg1, mosterArg2, mosterArg3;
    int outAnim = 0, excuteAnim = 0;
    float Pmostercd0 = 0;
    LAMPLIT_DESCRIBE(MonsterSkillData, (), ID, weight, strengthConsume, cd, damage, iconHurt, mosterArg1,
                     mosterArg2, mosterArg3, outAnim, excuteAnim, Pmostercd0)
};

// A page of the monster atlas.
struct AtlasData {
    int ID = 0;
    std::string MosterPicture;
    std::string MosterModel;
    int AtlasTitle = 0, AtlasText = 0;
    std::string MosterID1;  // the monsters it covers, separated by "|"
    int AtlasRelock = 0;
    std::string CharacteristicText;
    int ResistantRelock = 0;
    std::string ResistantText;
    int StyleRelock = 0;
    std::string StyleText;
    LAMPLIT_DESCRIBE(AtlasData, (), ID, MosterPicture, MosterModel, AtlasTitle, AtlasText, MosterID1,
                     AtlasRelock, CharacteristicText, ResistantRelock, ResistantText, StyleRelock, StyleText)
};

struct BuffData {
    int ID = 0;
    std::string name;
    int maxCount = 0;
    float totalTime = 0, interval = 0;
    std::string buffArg1, buffArg2, buffArg3;
    LAMPLIT_DESCRIBE(BuffData, (), ID, name, maxCount, totalTime, interval, buffArg1, buffArg2, buffArg3)
};

}  // namespace Project::Data
