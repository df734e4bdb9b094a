#pragma once

#include "engine/navigation/NavAgent.h"
#include "engine/physics/Collider.h"
#include "framework/kit/AgentHear.h"
#include "framework/kit/AgentSee.h"
#include "framework/kit/AnimatedAgent.h"
#include "framework/kit/AnimatorCtrl.h"
#include "framework/kit/BuffCtrl.h"
#include "framework/kit/NavMoveCtrl.h"
#include "framework/kit/SimpleBehavior.h"
#include "framework/kit/SkillCtrl.h"
#include "game/flow/BattleTypes.h"
#include "game/flow/MonsterTypes.h"
#include "game/monsters/IdleStyle.h"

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

// The puppet of a monster: its joints, its eye and ear, its animations, and the controllers
// that move it. Why it moves is the business of Monster.
//
// Fields of its template may stay empty: it finds its eye, ear, points and parts by the names that all
// puppets share (docs/content.md).
class MonsterBody : public Component,
                    public IPatrolObject,
                    public IAnimatorObject,
                    public AnimatedAgent,
                    public ISkillObject,
                    public IBuffObject,
                    public ISimpleBehaviorObject,
                    public ISee,
                    public ISensorTarget {
    LAMPLIT_OBJECT(MonsterBody, (Component), eye, ear, centerPoint, idleStyle, skinRender, collider, points,
                   animationKey)

public:
    using CompleteCall = std::function<void()>;

    Ref<AgentSee> eye;
    Ref<AgentHear> ear;
    Ref<Transform> centerPoint;  // what others aim at
    Ref<IdleStyle> idleStyle;
    std::vector<SkinMeshInfo> skinRender;
    Ref<Collider> collider;                       // what the player can't walk through; off while it sleeps
    std::vector<Ref<Transform>> points;           // where skills begin
    std::vector<AnimationKeyValue> animationKey;  // only those that are called otherwise
    bool isLetDown() const { return !StateOf("Born").empty(); }  // onto the stage, when it comes
    Event<const AnimationEvent&, int> onAnimationCallback;

    // Its controllers, and what they are at
    const AgentCtrls& agentCtrls() const override { return ctrlList; }
    Ref<SkillCtrl> skillCtrl() const { return GetAgentCtrl<SkillCtrl>(); }
    Ref<SimpleBehaviorCtrl> simpleBtCtrl() const { return GetAgentCtrl<SimpleBehaviorCtrl>(); }
    Ref<BuffCtrl> buffCtrl() const { return GetAgentCtrl<BuffCtrl>(); }
    Ref<AnimatorCtrl> animatorCtrl() const { return GetAgentCtrl<AnimatorCtrl>(); }
    Ref<NavMoveCtrl> navMoveCtrl() const { return GetAgentCtrl<NavMoveCtrl>(); }
    template <class T>
    Ref<T> behavior() const {  // the present one, if it is this
        auto ctrl = simpleBtCtrl();
        return ctrl && ctrl->currBehavior() ? Ref<T>(dynamic_cast<T*>(ctrl->currBehavior().Get())) : Ref<T>();
    }
    template <class T>
    Ref<T> activeSkill() const {  // the one that runs, if it is this
        auto ctrl = skillCtrl();
        return ctrl && ctrl->currActive() ? ctrl->currActive().template As<T>() : Ref<T>();
    }

    // Its animations, by the game's names; none when the puppet has no such state.
    Pin<AnimationPlay> PlayAnimation(const std::string& key, int layer = 0,
                                     AnimationFlag flag = AnimationFlag::None);
    // The call comes once, when it is over or broken. False, and no call, when it can't be played.
    bool PlayAnimation(const std::string& key, int layer, AnimationFlag flag, CompleteCall over);
    Animator& animator() const override { return *_animator; }
    Ref<AnimationCallback> animationCallback() const override { return _animationCallback; }
    float GetTranslateTime(const std::string& name) const override { return 0.1f; }
    float GetLayerFadeTime(int type, const std::string& name) const override { return 0.1f; }
    float getBreakTranslation(int layer, const std::string& name) const override { return 0; }
    std::string GetLayerDefaultAnimation(int layer) const override { return layer ? "Idle" : "Normal"; }
    void OnBreakAnamition(int layer, const std::string& name, bool sendEvent) override {}

    // Where it stands, and how it gets there
    Transform& transform() const override { return Component::transform(); }
    Vector3 targetPoint() const override { return (centerPoint ? *centerPoint : transform()).position(); }
    bool isVisiable() const override { return true; }
    Transform& GetPoint(int index) const;
    void SetLayer(bool dead);
    NavAgent& navmesh() const override { return *_navmesh; }
    bool hasNavmesh() const { return bool(_navmesh); }
    bool isOnMesh() const { return _navmesh && _navmesh->isOnMesh(); }
    void FlashToPoint(const Vector3& point);
    void SetNavmeshDefaultStatus(bool active);
    Vector3 faceDirection() const override;
    Vector3 terrainNormal() const override { return transform().up(); }
    bool autoBraking() const override { return false; }
    float rotateToMove() const override { return 90; }

    bool isLog() const override { return _isLog; }
    void isLog(bool value) override;
    void LogFormat(const std::string& format, const Args& args) override;

    void OnCreated() override;

protected:
    void FindBody();
    virtual void OnAnimationCallback(const AnimationEvent& event, int index) {
        onAnimationCallback(event, index);
    }

    AgentCtrls ctrlList;

private:
    std::string StateOf(const std::string& key) const;

    Ref<Animator> _animator;
    Ref<NavAgent> _navmesh;
    Ref<AnimationCallback> _animationCallback;
    bool _isLog = false;
};
