#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/PartTween.h"
#include "engine/ui/Text.h"
#include "game/monsters/AttackMonster.h"

// The gauge of a guard: it closes from both ends, and when they meet the guard is broken.
class BreakGauge : public Component {
    LAMPLIT_OBJECT(BreakGauge, (Component), fromLeft, fromRight)

public:
    static constexpr bool bindsByName = true;
    Ref<Image> fromLeft, fromRight;

    float value() const { return fromLeft->fillAmount; }
    void value(float part) { fromLeft->fillAmount = fromRight->fillAmount = part; }
};

// A state that builds up on a monster: a ring fills with it, and while it holds, another one runs out.
class Debuff : public Component {
    LAMPLIT_OBJECT(Debuff, (Component), type, debuffValue, maxDebuffValue, MaxValueDown)

public:
    static constexpr bool bindsByName = true;
    int type = -1;  // 0 thunder, 1 frost, 2 fire; any other stays empty
    Ref<Image> debuffValue, maxDebuffValue;
    Ref<SceneObject> MaxValueDown;  // seen while it holds

    float value = 0;
    bool isDebuff = false;

    bool SetDebuffValue(const AttackMonster& monster);  // true when it has just taken hold
    void Clear();
};

// The life of a monster on a scroll, its guard and its states below it. What the last hits took stays lit for
// a moment and drains.
class MonsterBloodConfig : public Component {
    LAMPLIT_OBJECT(MonsterBloodConfig, (Component), monsterBloodCanvasGroup, monsterName, monsterBlood,
                   attackBlood, monsterBlock, blockEffects, Debuffs, front, tween)

public:
    static constexpr bool bindsByName = true;
    Ref<CanvasGroup> monsterBloodCanvasGroup;
    Ref<Text> monsterName;
    Ref<Image> monsterBlood, attackBlood;
    Ref<BreakGauge> monsterBlock;
    Ref<SceneObject> blockEffects;  // seen when the guard breaks
    std::vector<Ref<Debuff>> Debuffs;
    Ref<Transform> front;  // where it lies over the world
    Ref<PartTween> tween;  // rises
    Ref<Transform> damageTipParent;

    Ref<AttackMonster> attackMonster;  // absent while it shows nobody
    bool isSquatDown = false;          // the break of its guard has been shown

    void Show(const Ref<AttackMonster>& monster);  // all there is to know of it
    // It was hit. Its guard's break shows for so many seconds; 0: for as long as it lasts.
    void Hit(const Ref<AttackMonster>& monster, const Ref<MonsterPart>& part, const Damage& damage,
             float breakSeconds);
    void ShowBreak(float seconds);
    void Step();  // each frame
    bool HidesEyes() const;
    void Copy(const MonsterBloodConfig& other);
    void Fade(float from, float to, float seconds);  // out of sight it ends
    void Reset();
    void OnEnabled() override { ShowName(); }  // the player may have chosen another language meanwhile

private:
    void ShowName();
    void SetDebuffValue(Debuff& state);
    Ref<MonsterPart> monsterPart;  // of the last hit
    Damage damage;
    float velocity = 0, breakTime = 0;
};
