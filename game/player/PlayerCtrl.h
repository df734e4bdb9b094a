#pragma once

#include "framework/core/waits/Async.h"
#include "framework/data/ISaveStore.h"
#include "game/flow/BattleSystem.h"
#include "game/player/PlayedRun.h"
#include "game/player/Player.h"

// The player's part of a level: the body is made, put at its place and shown, wakes up, and the battle screen
// opens; at the end the result is told.
class PlayerCtrl : public BattleSystem, public ISaveStore {
    LAMPLIT_OBJECT(PlayerCtrl, (BattleSystem), loadPlayer, bronPlayer, bronAnim, openGameUi, endAction)

public:
    Ref<Player> player;  // once loadPlayer is over
    Pin<RunTimeAction> loadPlayer, bronPlayer, bronAnim, openGameUi, endAction;
    // Makes the body with all that it can hold; absent when there is no such template.
    static void Load(const Ref<Transform>& parent, bool readData,
                     std::function<void(const Ref<Player>&)> answer);
    // The last step of the player's: nothing begins before there is a screen that tells of it.
    static Method OpenScreen(Ref<BattleSystem> system);
    bool isScreenOpen() const { return !openGameUi; }  // a step that has run is gone
    bool killLiuShi = false;                           // what the player chose at the end of a hard level
    int fireCount = 0, deathCount = 0, makeAlchemyCount = 0;  // of this run

    void OnMakeAlchemy() { makeAlchemyCount++; }
    void GiftAddWeapon(int id) { player->weaponManager->OnGetWeapon(id); }
    void RecoveryPlayer() { player->FillUp(); }

    void StartBattle(EnterNodeType enterType) override;
    void OnNodeEnter(NodeBase& node, EnterNodeType enterType) override;
    void OnTaskResult(bool result) override;
    void ExitBattle(OutGameStation station) override;
    void Save() override;

    std::string localFileName() const override;
    OptionalText localGroup() const override { return {}; }
    OptionalText localUid() const override { return {}; }
    std::string GetWriteDate() override;

private:
    void LoadPlayer();
    void BronPlayer();
    void BronAnim();
    void OpenGameUi();
    Method EndAction();
    AsyncTask PlayEnding(const std::string& key);  // until it is over
    void ShowResult();
    void ReadData();
    void OnPlayerDeath() { deathCount++; }
    void OnWeaponFire(Ref<Weapon>) { fireCount++; }
    void OnGetWeapon(int id);
    void OnWeaponUpgrade(int id, int levels);

    EnterNodeType enterType{};
    bool hasWon = false;
};
