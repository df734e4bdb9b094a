#pragma once

#include "engine/time/Routines.h"
#include "game/flow/IHurtObject.h"
#include "game/flow/IMonster.h"
#include "game/monsters/MonsterAudio.h"
#include "game/monsters/MonsterBody.h"
#include "game/monsters/MonsterCreator.h"
#include "game/monsters/MonsterLevel.h"
#include "game/monsters/MonsterSkills.h"

class Drop;
class MonsterPart;

LAMPLIT_DEFINE_ENUM(MoveStyle, None, Walk, Run)

enum class ResetFlag { None = 0, Hp = 1, Position = 2, IsBorn = 4 };
LAMPLIT_FLAGS(ResetFlag)

// Every creature of the game: a body with flags for what it is in the middle of, and what it knows of the
// player. It lives from its spawner's hands (MonsterCreator), who also steps it.
//   MonsterBody       the puppet, and the controllers that move it
//   MonsterAudioCtrl  its sounds
//   Monster           life, numbers, flags, hurts
//   MonsterActions    walking, going home, roaring, looking around, waiting
// Fighting ones have a class of their own, and more controllers.
class Monster : public MonsterBody,
                public IMonster,
                public IStationObject<MonsterStation>,
                public ISwitchStation<MonsterStation>,
                public IHurtObject,
                public IAimObject {
    LAMPLIT_OBJECT(Monster, (MonsterBody), audios, _monsterType, defaultLevel, _canExc, _canAss, deadDestroy,
                   rongjieWaitSecond, isRed, checkDistance, fightAlerm)

public:
    using MoveCall = std::function<void(bool arrived)>;  // false at once, when the move has begun

    static inline Event<const Ref<Monster>&, const Ref<MonsterPart>&, DeadType, const Damage&> OnMonsterDead;

    std::vector<AudioTransform> audios;
    MonsterType _monsterType = MonsterType::Normal;
    std::vector<MonsterLeveEditor> defaultLevel;  // where the spawner gives none
    bool _canExc = true, _canAss = true;
    bool deadDestroy = true;
    float rongjieWaitSecond = 30;  // until the dead body dissolves
    bool isRed = false;
    float checkDistance = 2;  // to a closed door on its way
    bool fightAlerm = true;   // it may cry out when it begins to fight

    MonsterEditorData editorData;
    std::vector<Pin<ISkillGroup>> skillGroup;  // made by the skills
    Pin<Drop> drop;                            // what it leaves
    float tili = 0;                            // stamina: missed blows cost it
    bool isTired = false;                      // has just given up

    // Life
    virtual void OnCreat(const MonsterEditorData& data);
    virtual void Born();
    virtual void Born(float hp, const std::string& behavior);  // in place of one that changed its form
    virtual void BackToBornState();
    void ResetValue(ResetFlag flags);
    virtual bool OnUpdate();  // by its spawner; false ends its frame
    void MeasurePlayer();     // how far away he is, and where he looks
    void initStation(InitStation value);
    InitStation initStation() const override { return _initStation; }
    bool isAlive() const override { return _initStation == InitStation::Born; }
    bool isProgressComplete() const { return !isAlive(); }

    // Numbers
    float hp() const override { return isAlive() ? _hp : 0; }
    float maxHp() const override;
    const Pin<MonsterLevel>& currentLevel() const { return _currentLevel; }
    const MonsterData& data() const;  // of its level; all zero before its birth
    const std::vector<MonsterLeveEditor>& levelEditor() const;
    float leastHp() const;  // that no blow takes, as another body lives on it
    bool CanDead(const Damage& damage) const;
    std::string nameKey() const override;
    int creatorId() const override { return editorData.id; }
    int dataId() const override { return data().ID; }
    MonsterModelName modelName() const override { return editorData.modeName; }
    MonsterType monsterType() const override { return _monsterType; }

    // Flags. Adding those that are all set, and removing those that aren't all, does nothing and gives false.
    bool ContainStation(MonsterStation flags) const override { return (_station & flags) == flags; }
    bool AnyStation(MonsterStation flags) const { return Has(_station, flags); }
    bool AddStation(MonsterStation flags) override;
    bool RemoveStation(MonsterStation flags) override;
    bool SwitchStation(MonsterStation value) override;
    MonsterStation station() const { return _station; }
    bool isFrozen() const;
    virtual bool isParalysis() const;
    bool canReleaseSkill() const override;
    bool canNotMove() const;
    virtual bool canHear() const;
    bool canSee() const override;
    virtual bool canHurt() const;
    virtual bool canAddParalysis() const;

    // What it knows of the player
    FightState fightState() const override { return _fightState; }
    FightState showUiState() const { return _fightState; }
    virtual bool SwitchFightState(FightState state, bool fightAlerm);
    bool isRealSeePlayer() const;
    bool isSeePlayer() const override;
    float toPlayerDistance() const override { return _toPlayerDistance; }
    float toPlayerAnger() const { return _toPlayerAnger; }  // degrees between how both look
    const Ref<ITarget>& target() const { return _target; }
    bool SwitchTarget(const Ref<ITarget>& value);
    const std::vector<Ref<ISensorTarget>>& seeTargetList() const override;
    virtual void OnHearTarget(const Vector3& point, const Args& args) {}

    // Blows
    Damage& OnHurt(const Ref<ITarget>& part, Damage& damage) override;
    virtual void OnHurt(Damage damage) {}  // everywhere: fire, what bursts near it
    virtual bool OnDead(const Ref<ITarget>& part, DeadType type, const Damage& damage) { return false; }
    Hurtmaterial hurtMaterial() const override { return Hurtmaterial::Meat; }

    // Behaviour and skills
    void SwitchBehaviorTree(const std::string& name, const Args& args = {});  // "Idle", "Parallel", "Chase"
    void SwitchBehaviorTree(const Pin<SimpleBehavior>& behavior, const Args& args = {});
    Ref<IActiveSkill> RefreshReadySkill() override;
    void OnReleasingSkill(IActiveSkill&) override {}
    bool IsOnAttackRange() const;
    Ref<IMonsterActiveSkill> BreakAction();  // gives the skill that ran
    virtual void StopAttack() {}

    // Actions. Each has its flag for as long as it lasts and doesn't begin anew meanwhile.
    virtual bool MoveTo(MoveStyle type, const Vector3& point, MoveCall callback = nullptr);
    bool MoveTo(const Vector3& point, MoveCall callback = nullptr);  // as it walks just now
    virtual void Idle(int type);
    virtual void ResetToBorn(bool addTired, CompleteCall callback = nullptr);  // walks home
    void RoarAndReset();
    virtual bool Alarm();
    virtual bool Roar(CompleteCall callback = nullptr);
    void Check(CompleteCall callback = nullptr);  // looks around
    bool StopCheck();
    virtual void WaitWhile(float time, bool startIdleStyle, CompleteCall callback = nullptr);
    void StopWait(bool removeStation);
    virtual MonsterIdleStatus WakeUpFromSleep(CompleteCall callback);
    void LookAtPoint(const Vector3& point, CompleteCall callback = nullptr);
    void FaceTarget();  // while it stands
    void FacePlayer();  // at once
    void CheckOpenDoor(float distance);
    // Whatever it does to the player asks one of these, or strikes by AttackMonster::HurtPlayer, which does.
    // Blows go over what is lower than a chest, what is sent or cried over what is lower than his eyes. What
    // hides only a half of him keeps nothing off.
    static constexpr float chest = 1.25f, eyeLevel = 1.7f;  // metres
    bool HasWayToPlayer(float height = chest) const;
    static bool IsOpenToBlows(const Vector3& from, const Vector3& to);  // also by its height
    Vector3 GetPatrolPoint(int& index) override;
    MoveStyle moveStyle() const { return _moveStyle; }
    virtual bool SwitchMoveStyle(MoveStyle style);
    MonsterIdleStatus idleStatus() const override { return _idleStatus; }
    virtual void idleStatus(MonsterIdleStatus value);
    Method WaitRemoveHit();  // ends HitParalysis after a while, whatever happens
    void StopRemoveHit();

    // Layer -1: whatever it does. Otherwise it sounds only while that layer is what is seen of it.
    Ref<AudioSourceProxy> PlayAudio(const std::string& key, int animatorLayer, MonsterAudioType part,
                                    AudioFlag flag = AudioFlag::None);

    // What its controllers ask
    std::string logName() const override;
    bool canReceiveEvent() const override { return isAlive(); }
    float stopMoveDistance() const override;
    float rotateSpeed() const override;
    float moveSpeed() const override;
    void OnAddBuff(Buff&) override { onSwitchStation(); }
    void OnRemoveBuff(Buff&) override { onSwitchStation(); }
    template <class T>
    Ref<T> AddBuff(const BuffOption& option, const Args& args = {}) {
        auto added = buffCtrl()->template AddBuff<T>(BuffType::Restart, option, args);
        OnBuffAdded();
        return added;
    }
    bool isSenserable() const override { return isAlive(); }
    bool canAss() const override { return false; }
    bool canExc() const override { return false; }
    Ref<Transform> assPoint() const override { return {}; }
    Ref<Transform> excPoint() const override { return {}; }
    bool Ass(const Damage&) override { return false; }
    void AssEnd(const Damage&, int) override {}
    bool Exc(const Damage&) override { return false; }
    void ExcEnd(const Damage&) override {}
    SceneObject& sceneObject() const override { return MonsterBody::sceneObject(); }
    Transform& transform() const override { return MonsterBody::transform(); }
    Animator& animator() const override { return MonsterBody::animator(); }

    void OnCreated() override;
    void OnEnabled() override;
    void OnDestroyed() override;

protected:
    virtual void AddCtrl() {}
    virtual void OnBorn() {}      // and whenever it begins anew
    virtual void OnRealHurt() {}  // by anything that it feels
    virtual void OnBuffAdded() {}
    virtual void Wound(const Ref<ITarget>& part, const Damage& damage);  // it outlives this
    virtual void OnMosterTimeLine(Ref<IMonster> subject, TimeLineType type);
    virtual void OnMosterEndTimeLine(Ref<IMonster> subject, TimeLineType type);
    virtual void OnEyeFousTarget(const Ref<ISensorTarget>& seen);
    virtual void OnEyeLoseTarget(const Ref<ISensorTarget>& lost);
    virtual void OnEyeSenserTarget(const Ref<ISensorTarget>&) {}
    void ClearBuffs();
    static bool IsWallBetween(const Vector3& one, const Vector3& other, float height = chest);
    void FinishWhatItIsAbout();
    void StepBackOnGround();

    float _hp = 0;

private:
    bool MakeLevel();
    void Arrive(bool wholeWay);
    void GoHome();
    void SettleDown(const Vector3& ahead);
    bool IsHeldUp();
    void ComeHome();
    Method StartBehavior(MonsterBornStation born);
    Method Tire();
    Method EndWait(float time, bool startIdleStyle, CompleteCall callback);
    Method LookAround(CompleteCall callback);
    void OnPlayerDeath();
    void MeasureTurn();

    InitStation _initStation = InitStation::Unload;
    MonsterStation _station{};
    MonsterIdleStatus _idleStatus = MonsterIdleStatus::Normal;
    MoveStyle _moveStyle = MoveStyle::None;
    FightState _fightState = FightState::Normal;
    int seePlayerPointCount = 0;
    Vector3 heldUpAt;
    float heldUp = 0;  // seconds
    float _toPlayerDistance = 1e30f, _toPlayerAnger = 0;
    bool patrolforward = true;
    Pin<MonsterLevel> _currentLevel;
    Ref<ITarget> _target;
    Ref<Tween> lookTweener;
    float heading = 0, turning = 0;  // degrees, and degrees a second, to the right
    Pin<AnimationPlay> checkPlay;
    NavPath sensorPath;
    float wayLacks = 0;  // metres, from where it leads to where it should
    CompleteCall whenHome;
    mutable std::vector<Ref<ISensorTarget>> _canSeeTarget;
    bool waits = false;  // a wait runs, and not only its flag
    // The addresses are the keys of its routines.
    char tiredKey = 0, waitKey = 0, checkKey = 0, hitKey = 0, bornKey = 0;
};
