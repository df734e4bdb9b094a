#pragma once

#include "framework/core/events/EventReceiver.h"
#include "game/player/PlayerBody.h"
#include "game/player/scenes/PlayerTimelineModel.h"
#include "game/player/weapons/GameWeaponManager.h"

class PlayerDeath;
class PlayerHands;
class PlayerScenes;
class PlayerWounds;

// The player of a level: a life (PlayerLife) with a body (PlayerBody), and what others do with it. How that
// is done is the business of one of its sides, each in a file of its own.
class Player : public PlayerBody {
    LAMPLIT_OBJECT(Player, (PlayerBody), weaponManager, timelineModel)

public:
    static constexpr int stepOrder = 1;  // after the battle screen, before the cameras
    static constexpr const char* saveKey = "Player";
    static inline Ref<Player> player;  // absent outside levels

    Ref<PlayerHands> hands;    // hold weapons and medicine, or are somebody else's
    Ref<PlayerWounds> wounds;  // blows that it takes
    Ref<PlayerDeath> death;    // and what brings it back
    Ref<PlayerScenes> scenes;  // that it takes part in

    void Init();                               // once, by the level
    void ShowPlayer(EnterNodeType enterType);  // at its place
    void Save();
    void Place(const Transform& place);

    // Weapons
    Ref<GameWeaponManager> weaponManager;
    struct AttackButton {  // what a press asked for stays until the hand has answered
        bool isDown = false, asks = false;
        float since = 0;
    } attackButton;
    bool isAim = false;
    void GetWeapon(int id) { weaponManager->OnGetWeapon(id); }
    void ChangeWeapon(const Ref<Weapon>& weapon);
    void RemvoveSlotWeapon(int id);
    void WeaponUpgrade(int id, int levels);
    // What a weapon does to a target now; a charged attack scales it.
    Damage CreateDamage(const Weapon& weapon, const Ref<IHurtObject>& target, bool isAss) const;
    void RefeshMaxDamage(const Damage& blow);
    Damage maxDamage;  // of all its blows, number by number

    // What monsters do to it
    void OnHurt(const PlayerDamage& damage);
    void AddImpact(Vector3 direction, float force);
    void StartDragMove(const Ref<Transform>& target, const Vector3& puller);
    void EndDragMove();
    // And something in the level, of its most health; `cause` as in PlayerDamage.
    void OnHurt(float part, int attackType, const std::string& cause = {});

    // Scenes. While one has the body, others are refused.
    Ref<PlayerTimelineModel> timelineModel;            // the body that they show
    bool waitTimelinePlay = false;                     // stories wait for something to be shown first
    void AssMonster(const Ref<IMonster>& monster);     // from behind
    void ExcuteMonster(const Ref<IMonster>& monster);  // who has lost its guard
    // False when it was refused: then nobody calls back.
    bool PlayStoryTimeline(const std::string& key, std::function<void()> callback = nullptr);
    void RemoveSeal(const Ref<Transform>& animPoint, const Ref<SceneObject>& prop);
    void DengLongInteraction(const Ref<SceneObject>& prop, std::function<void()> callback);
    void RunLogical(RunLogicalName logical, const std::vector<std::string>& args);
    void PlayWeakUp(std::function<void()> callback);

    // The battle screen's side, beside what the body does
    Condition condition() const override;
    void Listen(Callback<Station> added, Callback<Station> removed) override;
    void AttackBtnDown() override;
    void AttackBtnUp() override;
    void StandOrSquat() override;
    void Dodge() override;
    void WeaponQuickChange() override;
    void UsePill() override;
    void ExitHideProp() override {}

    void OnCreated() override;
    void OnFrame() override;

private:
    void OnStation(Station flag, bool comes) override;
};
