#pragma once

#include "game/monsters/AttackMonster.h"
#include "game/player/PlayerDamage.h"

namespace MT {
class EliteMonster;
}

// One life of an elite: whether the player was hurt meanwhile. Who kills it without a scratch is told so.
class BossBattle : public Object {
public:
    explicit BossBattle(MT::EliteMonster& boss);

    Ref<MT::EliteMonster> boss;
    int hurtCount = 0;  // of the player, by whomever

    void OnPlayerHurt(int, const PlayerDamage&) { hurtCount++; }
    void TrySend();  // it has died
    void UnRegister();

    // The fewest blows with which an elite of a level was ever killed; set for the present one.
    static int MinKillBossAttackCount(int missionId);
    static void minKillBossAttackCount(int count);
};

namespace MT {

// It has a fight of its own: to its own music, and the others of the level go home for it.
class EliteMonster : public AttackMonster {
    LAMPLIT_OBJECT(EliteMonster, (AttackMonster))

public:
    static inline Event<const Ref<Monster>&> onBossDead;

    int hurtCount = 0;  // blows that it took, in all its lives
    Pin<BossBattle> bossBattle;

    void GoOn(EliteMonster& former);  // the same fight in another body

    bool isSeePlayer() const override;
    bool SwitchFightState(FightState state, bool fightAlerm) override;
    void Chase(bool fightAlerm, MoveCall success = nullptr) override;
    bool OnDead(const Ref<ITarget>& part, DeadType type, const Damage& damage) override;
    void OnDestroyed() override;

    // How many were killed in a level; set for the present one.
    static int KillEliteCount(int missionId);
    static void killEliteCount(int count);

protected:
    void OnBorn() override;
    void OnRealHurt() override { hurtCount++; }
};

// Nobody hides from a boss, and between its strikes it comes nearer.
class Boss : public EliteMonster {
    LAMPLIT_OBJECT(Boss, (EliteMonster), _seePlayerFightTime, comesTo)

public:
    static inline std::vector<Ref<Boss>> bosses;  // all there are

    float _seePlayerFightTime = 0;  // seconds that it looks at him before it fights
    float comesTo = 2.6f;           // metres from him, and no nearer, until it strikes again

    bool isSeePlayer() const override;
    bool OnDead(const Ref<ITarget>& part, DeadType type, const Damage& damage) override;
    float seePlayerFightTime() const override { return _seePlayerFightTime; }
    static bool isDead(const MonsterModelName& name);  // or there is none

    void AwaitStrike(float waited) override;  // comes nearer

    void OnCreated() override;
    void OnDestroyed() override;
};

}  // namespace MT
