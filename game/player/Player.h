#pragma once

#include "engine/physics/CharacterController.h"
#include "engine/render/Camera.h"
#include "engine/time/Method.h"
#include "engine/time/Tween.h"
#include "framework/core/events/EventReceiver.h"
#include "game/player/Gait.h"
#include "game/player/IAttributeSource.h"
#include "game/player/PlayerArgConfig.h"
#include "game/player/PlayerPart.h"
#include "game/player/artifacts/FaqiCtrl.h"
#include "game/player/scenes/PlayerTimelineModel.h"
#include "game/player/weapons/GameWeaponManager.h"

class GameCameraCtrl;
class PlayerScene;
namespace GameGift {
class Gift;
}

LAMPLIT_DEFINE_ENUM(PlayerFightState, Normal, Fight)

// What can have the player's body or hands in his place. Each holds a key of its own; when the last one is
// given back, they are his again.
enum class Keeper { Pill = 1, Scene = 2, Fall = 4, Rise = 8, Drag = 16 };
LAMPLIT_FLAGS(Keeper)

// The player of a level: a body that walks, runs, crouches and dodges, eyes, and what it has in its hands.
// The battle screen drives it, and it decides what takes effect. What it can do stands in several files:
//   Player           numbers, states, coming into a level, saving
//   PlayerActions    what the battle screen asks for
//   PlayerFrame      what the body does by itself, each frame
//   PlayerRoutines   what takes it over for a while: dodges, pills, flashes
//   PlayerScenes     scenes that it takes part in; PlayerScene says how they take the body and give it back
//   PlayerHurt       blows
//   PlayerDeath      death and revival
class Player : public Component, public IBattlePlayer, public ITarget {
    LAMPLIT_OBJECT(Player, (Component), evCamera, effectCamera, cameraRoot, argConfig, weaponManager, gait,
                   timelineModel, standSensors, crouchSensors, dodgeTime, dodgeSpeed, dodgeGodTime,
                   perfectDodgeTime, moveSmoothTime, rotateSmoothTime, AddStealth, RemoveStealth, AnimTest)

public:
    using Station = PlayerStation;
    static constexpr int stepOrder = 1;  // after the battle screen, before the cameras
    static inline Ref<Player> player;    // absent outside levels

    Ref<Camera> evCamera, effectCamera;  // of the world, and of what is close before the eyes
    Ref<GameCameraCtrl> cameraCtrl;      // carries them
    Ref<Transform> cameraFllowTrans;     // and follows this: a point of the weapon, or of the body in scenes
    Ref<Transform> cameraRoot;           // the height of the eyes, and their turn up and down
    Pin<PlayerArgConfig> argConfig = New<PlayerArgConfig>();
    Ref<GameWeaponManager> weaponManager;
    Ref<Weapon> currentWeapon;
    Ref<Gait> gait;
    Ref<PlayerTimelineModel> timelineModel;
    Ref<CharacterController> characterController;
    Ref<SceneObject> standSensors, crouchSensors;  // what monsters see of it: one is active
    std::vector<Ref<PlayerSensorPoint>> standSensorPoints, crouchSensorPoints;  // below them
    std::vector<Ref<PlayerPart>> PlayerParts;  // what they hit: the body, then decoys
    // What artifacts do. In a level without them it is there, too, and changes nothing.
    Pin<FaqiCtrl> faqiCtrl = New<FaqiCtrl>();

    float hp = 0, maxHp = 0, strength = 0, maxStrength = 0, energy = 0, maxEnergy = 0;
    IntField maxHpUp, maxStrengthUp;  // bought for good
    int pillCount = 2;
    GameAttribute playerBaseAtt, playerAtt;  // without and with all that adds to them
    float excDamageK = 0;                    // executions: of the monster's most health
    float moveSpeed = 5, moveMul = 1;
    int hurtCount = 0;
    float hurtDamage = 0;
    PlayerFightState fightState = PlayerFightState::Normal;
    Event<float> onHpChange, onStrengthChange, onEnerggrChange;  // with the change that was asked for
    Event<Station> onAddStation, onRemoveStation;

    // Given by talents
    bool canCharge = false;  // weapons may charge
    int faqiCount = 0;       // more places for artifacts
    float dodgeGodTimeAdd = 0;
    float crouchAlarmTime = 0;     // seconds by which monsters notice it later while it crouches
    float MSRang = 0, RSRang = 0;  // by how much less walking and running are heard

    // The button by which it attacks. What a press asked for stays until the hand has answered.
    struct AttackButton {
        bool isDown = false, asks = false;
        float since = 0;
    };
    AttackButton attackButton;

    // What it is doing
    bool isMoving = false, isRotate = false;
    bool isSquat = false, IsRun = false, canStand = true;
    bool isAim = false;
    bool inTimeline = false;        // a scene has it: nothing else takes effect
    bool waitTimelinePlay = false;  // stories wait for something to be shown first
    bool forceStopRotate = false;   // by a lesson
    bool inPrisonFog = false;
    bool isAtPoPo = false;  // has been put before the old woman's lantern

    float dodgeTime = 0.2f, dodgeSpeed = 50;  // seconds, metres a second
    float dodgeGodTime = 0.2f;                // seconds in which no blow counts
    float perfectDodgeTime = 0.1f;            // and those in which it makes the dodge perfect
    float moveSmoothTime = 0.1f, rotateSmoothTime = 0.2f;

    void Init();                               // once, by the level
    void ShowPlayer(EnterNodeType enterType);  // at its place
    void Save();

    void RefeshAttribute();
    GameAttribute GetPlayerAttribute(const AttributeHelper::Split& more = {}) const;
    GameAttribute GetGrowAtt(const Weapon& weapon, const Ref<IMonsterPart>& part) const;  // of one blow
    // Health, energy and stamina when full; an artifact may leave just so much health, or less energy.
    GameAttribute MostOf(GameAttribute all, int onlyHealth, int lessEnergy) const;
    void AddSource(const Ref<IAttributeSource>& source);
    void RemoveSource(const Ref<IAttributeSource>& source);
    float ChangeHp(float change);       // gives what is left
    void ChangeStrength(float change);  // only a fight takes any
    void ChangeEnergy(float change);
    void DebuffChangeEnergy(float change) { ChangeEnergy(change); }  // by a roar
    void EnterPrisonFog(bool inside) { inPrisonFog = inside; }
    void FillUp();  // with everything
    void AddMaxHp(int more);
    void AddMaxStrength(int more);
    int MaxPillCount() const { return argConfig->pillCount + faqiCtrl->faqiHealCount; }
    bool IsAlive() const { return hp > 0; }
    float AlarmTimeAdd() const { return isSquat ? crouchAlarmTime : 0; }

    // False when nothing changed. The tuning says which states end others.
    bool AddStation(Station flag);
    bool RemoveStation(Station flag);
    bool ContainStation(Station flags) const { return (_station & flags) == flags; }  // all of them
    Station station() const { return _station; }
    void station(Station value) { _station = value; }  // past all rules, and nobody hears of it

    const std::vector<Ref<PlayerSensorPoint>>& CheckPoins() const {
        return isSquat ? crouchSensorPoints : standSensorPoints;
    }
    Vector3 chasePoint() const { return transform().position(); }  // where monsters go
    float AsideOfLook(const Vector3& place) const;                 // degrees from where he looks
    bool HasBehind(const Vector3& place) const { return AsideOfLook(place) > 90; }
    Vector3 CenterPostion() const { return transform().position() + characterController->center; }
    Transform& transform() const override { return Component::transform(); }
    Vector3 targetPoint() const override { return CenterPostion(); }
    bool isVisiable() const override { return true; }

    // The battle screen's side
    Condition condition() const override;
    void Listen(Callback<Station> added, Callback<Station> removed) override;
    void StartMove(EInputType) override;
    void Movement(Vector2 direction, EInputType) override { stick = direction; }
    void StopMove() override;
    void StartRun() override;
    void StopRun() override;
    void StartRotate() override { rotateInput = true; }
    void Rotate(Vector2 pixels) override;
    void StopRotate() override { rotateInput = false; }
    void AttackBtnDown() override;
    void AttackBtnUp() override;
    void StandOrSquat() override;
    void Dodge() override;
    void WeaponQuickChange() override;
    void UsePill() override;
    void ExitHideProp() override {}

    void AddPill(int count);
    void BreakUsePill();
    void ChangeWeapon(const Ref<Weapon>& weapon);
    void GetWeapon(int id);
    void RemvoveSlotWeapon(int id);
    void WeaponUpgrade(int id, int levels);

    void OnHurt(const PlayerDamage& damage);  // by a monster
    // Of the most health, by something in the level; `cause` as in PlayerDamage.
    void OnHurt(float part, int attackType, const std::string& cause = {});
    // What a weapon does to a target now; a charged attack scales it.
    Damage CreateDamage(const Weapon& weapon, const Ref<IHurtObject>& target, bool isAss) const;
    void RefeshMaxDamage(const Damage& blow);
    Damage maxDamage;  // of all its blows, number by number
    void AddImpact(Vector3 direction, float force);
    void StartDragMove(const Ref<Transform>& target, const Vector3& puller);
    void EndDragMove();

    // Scenes. While one has the body, others are refused.
    void AssMonster(const Ref<IMonster>& monster);     // from behind
    void ExcuteMonster(const Ref<IMonster>& monster);  // who has lost its guard
    void GetoutMonster(const Ref<IMonster>& monster);  // out of its grip
    // False when it was refused: then nobody calls back.
    bool PlayStoryTimeline(const std::string& key, std::function<void()> callback = nullptr);
    void RemoveSeal(const Ref<Transform>& animPoint, const Ref<SceneObject>& prop);
    void DengLongInteraction(const Ref<SceneObject>& prop, std::function<void()> callback);
    void Rowing(const Ref<SceneObject>& prop);
    void RunLogical(RunLogicalName logical, const std::vector<std::string>& args);

    Method WaitAlive();  // dead: what brings it back comes now
    Method PlayWeakUp(std::function<void()> callback);
    Method FlashPlayer(int index);  // to a point of the level's node
    // Of the node, or to the lantern that was lit last; when wanted, with the scenes around it.
    void GoToStart(std::function<void()> whenThere, bool loadsScenes = false);
    void Place(const Transform& place);
    enum class WorldLook { Normal, Half, Revival };
    static void SwitchLook(WorldLook look);  // of the whole world
    // For content: into the world of ink, and back; the picture slips for a moment.
    void AddStealth() { Flicker(WorldLook::Revival); }
    void RemoveStealth() { Flicker(WorldLook::Normal); }
    void AnimTest();
    void Turn(Vector2 degrees);  // right and up
    float currentSpeed() const { return Vector2{gone.x, gone.z}.Length(); }
    void DoEvCamFov(float target, float seconds);
    void OpenPlayerCamera();  // closed while a screen covers the world
    void ClosePlayerCamera();

    void OnCreated() override;
    void OnFrame() override;
    void OnAfterFrame() override;
    void OnDestroyed() override;

private:
    friend class PlayerScene;
    static constexpr const char* decoyPath = "Agent/Player/PlayerDodgePart.prefab";
    static constexpr const char* usingPill = "PlayerUsePill";  // its waits and its sounds

    void AddStrength(float change);
    void OnStudyGift(Ref<GameGift::Gift>) { RefeshAttribute(); }
    void OnGamePause(bool begins);
    void OnChangeFaqi();
    void OnChangeEquipWeapon();  // what is in the slot now is the sword that the hand holds, or draws next

    void TakeBody(Keeper who);  // it doesn't walk any more, nor fall
    void GiveBody(Keeper who);
    // In place of the hands one sees the body, with something else in them. Without an animation a timeline
    // moves it.
    void TakeHands(Keeper who, PlayerTimelineModel::ShowModel with, const char* animation = nullptr);
    void GiveHands(Keeper who);
    void ShowHands();

    bool InScene() const;
    bool NotMove() const;
    bool NotRun() const;
    float MoveSpeed() const;
    Gait::Pace StepPace() const;
    void Squat(bool down);

    void Walk(float seconds);
    void Look(float seconds);
    void UpdateFight();
    void UpdateGyro();

    void LevelView();
    void PutAt(const Transform& place);
    Method BeginStory(Pin<PlayerScene> scene);
    bool IsLater(void (Player::*wish)());
    void PhysicsDodge(const Vector3& direction);
    Vector3 DodgeMove(float seconds);
    Method TakePill();

    void Lose(float health);
    void FeelBlow(const PlayerDamage& damage);
    void Cry();
    void OnPlayerDeath(const PlayerDamage& damage);
    void PlayerDeathTimeline(const Ref<IMonster>& killer, const std::string& skill);
    Method PlayerDeathAnim();
    void LoseSouls();
    Method Resurgence();  // at a lantern
    Method GoOn();        // there, when the player has read what it cost
    Method ReviveGodState();
    Method Flicker(WorldLook to, std::function<void()> whenOver = nullptr);

    std::vector<Ref<IAttributeSource>> sources;
    bool resurgenceBuff = false;  // it was blessed when it died
    int lostSouls = 0;            // by its latest death
    std::string lastBlow;         // that caused it, in words
    bool blackDeath = false;      // killed by the Black one

    Station _station{};
    std::vector<Station> removing;  // those whose rules are under way
    bool toldCircle = false;        // that they lead back to where they began, and end there
    int pillCountAdd = 0, lastFaqiMaxHp = 0;
    std::string weaponIcon;
    Ref<Tween> fovTween;

    bool moveInput = false, rotateInput = false;  // a finger is on it
    Vector2 stick, draggedLook;
    Vector2 currentMoveInput, moveValocity, currentRotateInput, rotateValocity;
    float speed = 0, speedChange = 0, falling = 0;
    Vector3 moveDir, gone;  // metres a second: wanted over the ground, and truly done
    Vector3 footing;        // where it stood last, alive

    Pin<Clock> dodgeGodClock;  // while it runs, no blow counts
    Vector3 dodgeDir;
    float dodged = 0;  // seconds of the one under way
    void (Player::*afterDodge)() = nullptr;
    Keeper bodyKeepers{}, handKeepers{};

    bool isImpactMove = false;
    Vector3 impact;
    Ref<Transform> dragTarget;
    Vector3 dragOffest;
    float t_hurt = 0;
};
