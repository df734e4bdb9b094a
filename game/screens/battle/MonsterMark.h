#pragma once

#include "engine/render/Camera.h"
#include "engine/ui/Text.h"
#include "framework/core/loading/AssetLoad.h"
#include "game/monsters/MonsterPart.h"

// Sticks for a while to the place where a monster was hit, and goes for good when the player looks away. Each
// has its template in UI/GameUI.
class MonsterMark : public Component, public IPoolObject {
    LAMPLIT_OBJECT(MonsterMark, (Component), disTime)

public:
    static constexpr int stepOrder = 10;  // lies where the eyes have come to see the place
    float disTime = 1;                    // seconds

    static void Show(const std::string& name, const Ref<Transform>& parent, const Ref<MonsterPart>& part,
                     const Damage& damage);
    virtual void SetDamageTip(const Ref<MonsterPart>& part, const Damage& damage);
    void Shift(Vector2 units) { shift = units; }  // beside its place
    void ResetDamageTip() { ObjectPool::ReturnToPool(this); }
    void OnAfterFrame() override;

private:
    bool IsInView(const Camera& eye) const;

    Ref<AttackMonster> monster;
    Vector3 offset, hitPoint;  // from the place to the monster; where the place was at the hit
    Vector2 shift;
    float nowTime = 0;
};

// What a hit did to it: beside the place, or it would lie over the face.
class StateMark : public MonsterMark {
    LAMPLIT_OBJECT(StateMark, (MonsterMark))

public:
    void SetDamageTip(const Ref<MonsterPart>& part, const Damage& damage) override;
};
class PoZhanEffect : public StateMark {  // its guard is broken
    LAMPLIT_OBJECT(PoZhanEffect, (StateMark))
};
class CuiRuoEffect : public StateMark {  // thunder has taken hold
    LAMPLIT_OBJECT(CuiRuoEffect, (StateMark))
};
class DongJieEffect : public StateMark {  // frost
    LAMPLIT_OBJECT(DongJieEffect, (StateMark))
};
class RanShaoEffect : public StateMark {  // fire
    LAMPLIT_OBJECT(RanShaoEffect, (StateMark))
};

// How much a hit took.
class DamageTip : public MonsterMark {
    LAMPLIT_OBJECT(DamageTip, (MonsterMark), valueText)

public:
    static constexpr bool bindsByName = true;
    std::vector<Ref<Text>> valueText;  // plain, critical, on the head, both

    void SetDamageTip(const Ref<MonsterPart>& part, const Damage& damage) override;
};
