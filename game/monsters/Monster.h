#pragma once

#include "engine/navigation/NavAgent.h"
#include "engine/physics/Collider.h"
#include "engine/time/Routines.h"
#include "framework/kit/AgentHear.h"
#include "framework/kit/AgentSee.h"
#include "framework/kit/AnimatorCtrl.h"
#include "framework/kit/BuffCtrl.h"
#include "framework/kit/NavMoveCtrl.h"
#include "framework/kit/SimpleBehavior.h"
#include "framework/kit/SkillCtrl.h"
#include "game/flow/IHurtObject.h"
#include "game/flow/IMonster.h"
#include "game/monsters/MonsterAudio.h"
#include "game/monsters/MonsterCreator.h"
#include "game/monsters/MonsterLevel.h"
#include "game/monsters/MonsterSkills.h"

class AttackMonster;
class Drop;
class IdleStyle;
class MonsterPart;

LAMPLIT_DEFINE_ENUM(MoveStyle, None, Walk, Run)

enum class ResetFlag { None = 0, Hp = 1, Position = 2, IsBorn = 4 };
LAMPLIT_FLAGS(ResetFlag)

// An animation by the name that the game has for it, where the animator's state is called otherwise.
struct AnimationKeyValue {
    LAMPLIT_DESCRIBE(AnimationKeyValue, (), key, animation)
    std::string key, animation;
};

// What is seen of one part of a body, and is hidden when the part breaks off.
struct SkinMeshInfo {
    LAMPLIT_DESCRIBE(SkinMeshInfo, (), type, partDir, skinRender, redSkin)
    MonsterPartType type{};
    MonsterDir partDir{};
    Ref<SceneObject> skinRender;
    bool redSkin = false;
};

// Every creature of the game: a body with an eye and an ear, controllers that move it, flags for what it is
// in the middle of, and what it knows of the player. It lives from its spawner's hands (MonsterCreator), who
// also steps it. What it can do stands in two files:
//   Monster          life, numbers, flags, hurts
//   MonsterActions   walking, going home, roaring, looking around, waiting, sounds
// Fighting ones are AttackMonsters.
//
// Fields of its template may stay empty: it finds its eye, ear, points and parts by the names that all
// puppets share (docs/content.md).
class Monster : public Component,
                public IMonster,
                public IPatrolObject,
                public IAnimatorObject,
                public ISkillObject,
                public IBuffObject,
                public ISimpleBehaviorObject,
                public ISee,
                public ISensorTarget,
                public IStationObject<MonsterStation>,
                public ISwitchStation<MonsterStation>,
                public IHurtObject,
                public IAimObject {
    LAMPLIT_OBJECT(Monster, (Component), eye, ear, centerPoint, idleStyle, skinRender, collider, audios,
                   points, _monsterType, defaultLevel, animationKey, _canExc, _canAss, deadDestroy,
                   rongjieWaitSecond, isRed, checkDistance, fightAlerm)

public:
    using CompleteCall = std::function<void()>;
    using MoveCall = std::function<void(bool arrived)>;  // false at once, when the move has begun

    static inline Event<const Ref<Monster>&, const Ref<MonsterPart>&, DeadType, const Damage&> OnMonsterDead;

    Ref<AgentSee> eye;
    Ref<AgentHear> ear;
    Ref<Transform> centerPoint;  // what others aim at
    Ref<IdleStyle> idleStyle;
    std::vector<SkinMeshInfo> skinRender;
    Ref<Collider> collider;  // what the player can't walk through; off while it sleeps
    std::vector<AudioTransform> audios;
    std::vector<Ref<Transform>> points;  // where skills begin
    MonsterType _monsterType = MonsterType::Normal;
    std::vector<MonsterLeveEditor> defaultLevel;  // where the spawner gives none
    std::vector<AnimationKeyValue> animationKey;  // only those that are called otherwise
    bool _canExc = true, _canAss = true;
    bool deadDestroy = true;
    float rongjieWaitSecond = 30;  // until the dead body dissolves
    bool isRed = false;
    float checkDistance = 2;  // to a closed door on its way
    bool fightAlerm = true;   // it may cry out when it begins to fight

    MonsterEditorData editorData;
    std::vector<Pin<ISkillGroup>> skillGroup;  // made by the skills
    Pin<Drop> drop;                            // what it leaves
    Vector3 memeryPosition;                    // where it last knew the player
    float tili = 0;                            // stamina: missed blows cost it
    bool isTired = false;                      // has just given up
    Event<const AnimationEvent&, int> onAnimationCallback;

    // Life
    virtual void OnCreat(const MonsterEditorData& data);
    virtual void Born();
    virtual void Born(float hp, const std::string& behavior);  // in place of one that changed its form
    virtual void BackToBornState();
    void ResetValue(ResetFlag flags);
    virtual bool OnUpdate();  // by its spawner; false ends its frame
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
    bool CanDead(float damage) const { return hp() <= damage; }
    std::string nameKey() const;  // of its name, in the texts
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
    bool hurtDestroy() const override { return true; }
    Hurtmaterial hurtMaterial() const override { return Hurtmaterial::Meat; }

    // Behaviour and skills
    void SwitchBehaviorTree(const std::string& name, const Args& args = {});  // "Idle", "Parallel", "Chase"
    void SwitchBehaviorTree(const Pin<SimpleBehavior>& behavior, const Args& args = {});
    template <class T>
    Ref<T> behavior() const {  // the present one, if it is this
        auto ctrl = simpleBtCtrl();
        return ctrl && ctrl->currBehavior() ? Ref<T>(dynamic_cast<T*>(ctrl->currBehavior().Get())) : Ref<T>();
    }
    Ref<SkillCtrl> skillCtrl() const { return GetAgentCtrl<SkillCtrl>(); }
    Ref<SimpleBehaviorCtrl> simpleBtCtrl() const { return GetAgentCtrl<SimpleBehaviorCtrl>(); }
    Ref<BuffCtrl> buffCtrl() const { return GetAgentCtrl<BuffCtrl>(); }
    Ref<AnimatorCtrl> animatorCtrl() const { return GetAgentCtrl<AnimatorCtrl>(); }
    Ref<NavMoveCtrl> navMoveCtrl() const { return GetAgentCtrl<NavMoveCtrl>(); }
    template <class T>
    Ref<T> activeSkill() const {  // the one that runs, if it is this
        auto ctrl = skillCtrl();
        return ctrl && ctrl->currActive() ? ctrl->currActive().template As<T>() : Ref<T>();
    }
    Ref<IActiveSkill> RefreshReadySkill() override;
    void OnReleasingSkill(IActiveSkill&) override {}
    bool IsOnAttackRange() const;
    Ref<IMonsterActiveSkill> BreakAction();  // gives the skill that ran
    virtual void StopAttack() {}
    void AimMonster();  // something is thrown at it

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
    void CheckOpenDoor(float distance);
    Vector3 GetPatrolPoint(int& index) override;
    void FlashToPoint(const Vector3& point);
    void SetNavmeshDefaultStatus(bool active);
    void SetLayer(bool dead);
    Transform& GetPoint(int index) const;
    MoveStyle moveStyle() const { return _moveStyle; }
    virtual bool SwitchMoveStyle(MoveStyle style);
    MonsterIdleStatus idleStatus() const override { return _idleStatus; }
    virtual void idleStatus(MonsterIdleStatus value);
    Method WaitRemoveHit();  // ends HitParalysis after a while, whatever happens
    void StopRemoveHit();

    // Animations by the game's names; none when the puppet has no such state.
    Pin<AnimationPlay> PlayAnimation(const std::string& key, int layer = 0,
                                     AnimationFlag flag = AnimationFlag::None);
    // The call comes once, when it is over or broken. False, and no call, when it can't be played.
    bool PlayAnimation(const std::string& key, int layer, AnimationFlag flag, CompleteCall over);

    // Layer -1: whatever it does. Otherwise it sounds only while that layer is what is seen of it.
    Ref<AudioSourceProxy> PlayAudio(const std::string& key, int animatorLayer, MonsterAudioType part,
                                    AudioFlag flag = AudioFlag::None);
    void PauseAudio();
    void ResumeAudio();
    void StopAllAudio();
    void StopPlayAudio(int index);

    // What its controllers ask
    const AgentCtrls& agentCtrls() const override { return ctrlList; }
    std::string logName() const override;
    bool isLog() const override { return _isLog; }
    void isLog(bool value) override;
    void LogFormat(const std::string& format, const Args& args) override;
    float timeScale() const override;
    float GetUnscaleDelatime(bool ignorePause = false) const override;
    float GetDelatime(bool ignorePause = false) const override;  // its own: none while it is frozen
    void SetTimescale(float scale) override;
    Tween& SetTimescale(float scale, float time) override;
    Animator& animator() const override { return *_animator; }
    Ref<AnimationCallback> animationCallback() const override { return _animationCallback; }
    bool canReceiveEvent() const override { return isAlive(); }
    float GetTranslateTime(const std::string& name) const override { return 0.1f; }
    float GetLayerFadeTime(int type, const std::string& name) const override { return 0.1f; }
    float getBreakTranslation(int layer, const std::string& name) const override { return 0; }
    std::string GetLayerDefaultAnimation(int layer) const override { return layer ? "Idle" : "Normal"; }
    void OnBreakAnamition(int layer, const std::string& name, bool sendEvent) override {}
    NavAgent& navmesh() const override { return *_navmesh; }
    bool hasNavmesh() const { return bool(_navmesh); }
    bool isOnMesh() const { return _navmesh && _navmesh->isOnMesh(); }
    Vector3 faceDirection() const override;
    Vector3 terrainNormal() const override { return transform().up(); }
    bool autoBraking() const override { return false; }
    float rotateToMove() const override { return 90; }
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

    SceneObject& sceneObject() const override { return Component::sceneObject(); }
    Transform& transform() const override { return Component::transform(); }
    Vector3 targetPoint() const override { return (centerPoint ? *centerPoint : transform()).position(); }
    bool isVisiable() const override { return true; }
    bool isSenserable() const override { return isAlive(); }
    bool canAss() const override { return false; }
    bool canExc() const override { return false; }
    Ref<Transform> assPoint() const override { return {}; }
    Ref<Transform> excPoint() const override { return {}; }
    bool Ass(const Damage&) override { return false; }
    void AssEnd(const Damage&, int) override {}
    bool Exc(const Damage&) override { return false; }
    void ExcEnd(const Damage&) override {}

    void OnCreated() override;
    void OnEnabled() override;
    void OnDestroyed() override;

protected:
    virtual void AddCtrl() {}
    virtual void OnBorn() {}
    virtual void OnRealHurt() {}  // by anything that it feels
    virtual void OnBuffAdded() {}
    virtual void OnAnimationCallback(const AnimationEvent& event, int index) {
        onAnimationCallback(event, index);
    }
    virtual void OnMosterTimeLine(Ref<IMonster> subject, TimeLineType type);
    virtual void OnMosterEndTimeLine(Ref<IMonster> subject, TimeLineType type);
    virtual void OnEyeFousTarget(const Ref<ISensorTarget>& seen);
    virtual void OnEyeLoseTarget(const Ref<ISensorTarget>& lost);
    virtual void OnEyeSenserTarget(const Ref<ISensorTarget>&) {}
    void ClearBuffs();
    virtual void ClearGauges() {}  // of all states
    void FinishWhatItIsAbout();
    void StepBackOnGround();

    AgentCtrls ctrlList;
    float _hp = 0;

private:
    void FindBody();
    bool MakeLevel();
    void Arrive(bool wholeWay);
    void GoHome();
    void ComeHome();
    Method StartBehavior(MonsterBornStation born);
    Method Tire();
    Method EndWait(float time, bool startIdleStyle, CompleteCall callback);
    Method LookAround(CompleteCall callback);
    void OnPlayerDeath();
    std::string StateOf(const std::string& key) const;

    InitStation _initStation = InitStation::Unload;
    MonsterStation _station{};
    MonsterIdleStatus _idleStatus = MonsterIdleStatus::Normal;
    MoveStyle _moveStyle = MoveStyle::None;
    FightState _fightState = FightState::Normal;
    int seePlayerPointCount = 0;
    float _toPlayerDistance = 1e30f, _toPlayerAnger = 0;
    bool _isLog = false, patrolforward = true;
    Pin<MonsterLevel> _currentLevel;
    Ref<ITarget> _target;
    Ref<Animator> _animator;
    Ref<NavAgent> _navmesh;
    Ref<AnimationCallback> _animationCallback;
    Ref<Tween> lookTweener;
    Pin<AnimationPlay> checkPlay;
    NavPath sensorPath;
    CompleteCall whenHome;
    mutable std::vector<Ref<ISensorTarget>> _canSeeTarget;
    bool waits = false;  // a wait runs, and not only its flag
    // The addresses are the keys of its routines.
    char tiredKey = 0, waitKey = 0, checkKey = 0, hitKey = 0, bornKey = 0;
};
