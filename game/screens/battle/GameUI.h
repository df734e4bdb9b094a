#pragma once

#include "engine/time/Method.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/ui/UILocation.h"
#include "game/flow/TeachingName.h"
#include "game/player/IBattlePlayer.h"
#include "game/screens/battle/BattleControl.h"
#include "game/screens/battle/BattleScreen.h"
#include "game/screens/battle/GameUIPlayerState.h"
#include "game/screens/battle/TakedownKey.h"
#include "game/screens/battle/ToolsStandIcon.h"
#include "game/screens/battle/TopBtnsGroup.h"
#include "game/screens/battle/WeaponGiftSlot.h"

// The battle screen: the one road by which touches reach the player. Each control forwards to one operation
// of Player; around them it shows what the player can do at the moment.
class GameUI : public BattleScreen, public ILocaltionReadingUI {
    LAMPLIT_OBJECT(GameUI, (BattleScreen), pot, runRoot, runRt, hideTime, hideGroup, attackBtn, attackBtn1,
                   attackImg, crouchBtn, gameCtrlGroup, crouchImg, topBtnsGroup, hideBtn, dodgeBtn, changeBtn,
                   pillBtn, pillCount, weaponBtn, weaponTip, weaponIcon, weaponGiftSlot, weaponSelectMask,
                   weaponBgTrans, playerStateUI, takedownKey, huluAddAnim, specialPropIcon, OnStartRotate,
                   OnGetNewWeapon, AddAim, WinBoss)

public:
    Ref<RectTransform> pot;    // the knob of the stick
    Ref<SceneObject> runRoot;  // the thumb slides here to run; shown while one may and moves
    Ref<RectTransform> runRt;  // its area
    float hideTime = 0.5f;     // of moving, until the quiet controls fade out
    Ref<CanvasGroup> hideGroup;
    Ref<UIScrollBase> attackBtn;  // attacks, and looks when it is dragged
    Ref<UIBtnBase> attackBtn1;
    std::vector<Pin<Sprite>> attackImg;  // sword, talisman
    Ref<UIBtnBase> crouchBtn;
    Ref<SceneObject> gameCtrlGroup;      // away while a scene has the player
    std::vector<Pin<Sprite>> crouchImg;  // to crouch, to stand up
    Ref<TopBtnsGroup> topBtnsGroup;
    Ref<UIBtnBase> hideBtn, dodgeBtn, changeBtn;
    Ref<UIBtnBase> pillBtn;
    Ref<Text> pillCount;
    Ref<UIBtnBase> weaponBtn;
    Ref<SceneObject> weaponTip;
    Ref<Image> weaponIcon;
    Ref<WeaponGiftSlot> weaponGiftSlot;
    Ref<UIBtnBase> weaponSelectMask;
    Ref<Transform> weaponBgTrans;
    Ref<GameUIPlayerState> playerStateUI;
    Ref<TakedownKey> takedownKey;
    Ref<SceneObject> huluAddAnim;
    Ref<ToolsStandIcon> specialPropIcon;

    bool moveHide = false, isRun = false, showCrouchBtn = true, showDodgeBtn = true, isAddAim = false;
    bool attackBtnDown = false, rotateScrollDown = false, attackScrollDown = false;

    std::string uiName() const override { return BattleControl::Layout(); }
    void OnChildStart() override;
    void Refresh(const Args& args) override;
    void OnExit(const Args& args) override;
    void OnFrame() override;
    void OnAfterFrame() override;
    void OnDestroyed() override;

    void StartMove(Vector2 position, Vector2 direction);
    void RoleMove(Vector2 position, Vector2 movement, float seconds);
    void StopMove(Vector2 position, Vector2 direction);
    void UpdateRunState(Vector2 position);
    void OnRotateDown(Vector2 position);
    void OnStartRotate(Vector2 position, Vector2) { OnRotateDown(position); }
    void OnDragUI(Vector2 position, Vector2 movement, float seconds);
    void OnStopRotate(Vector2 position, Vector2 direction);
    void AttackScrollDown(Vector2 position);
    void AttackScrollUp(Vector2 position);
    void AttackBtnDown(ButtonTriggerType how);
    void AttackBtnUp(ButtonTriggerType how);
    void CrouchBtnDown();
    void DodgeBtnDown();
    void ChangeWeapon();
    void UsePill();
    void HideBtnDown();
    bool hasChoice() const;  // of weapons, yet
    void WeaponBtnDown();
    void CloseWeaponSelect();

    void TeachBtnInit();
    void OnTeaching(TeachingName lesson);  // begins or ends
    // Whoever presses its key, once he has learnt to walk, needs no lesson: it is there at once.
    void Know(const std::string& control) const;
    std::string WhyNot(const std::string& control) const override;
    bool IsWayOpen(const SceneObject& past) const override;
    Ref<UIBtnBase> WithinReach() const override;
    void OnSpecialPropSawEvent(bool isSeen, Ref<Transform> place, Pin<Sprite> picture);
    void OnPlayerAddStation(PlayerStation station);
    void OnPlayerRemoveStation(PlayerStation station);

    void OnGetNewWeapon(int id);
    void AddAim() { isAddAim = true; }
    void PlayFade(std::function<void()> callback);
    Method WinBoss();
    void TakeTouches(bool takes);
    void ShowControls();
    bool isInScene() const { return awayFor != PlayerStation(); }
    bool isNearScene() const;  // or just after one, which may lead into a fight

protected:
    void OnNothingToUse() override { takedownKey->Remember(); }

private:
    void LeavePicture();
    void ShowMenus();
    void ShowWeapon();
    void GateAttack();
    void CountPills();
    Method HuluAddAnim();

    Ref<Image> attackBtnImage, crouchIcon;
    int shownPills = 0;
    PlayerStation awayFor{};  // what keeps the controls of the battle away
    bool areMenusAway = false, dodgesByThumb = false;
    int refusals = 0;        // of touches
    float seen = 1;          // of the whole screen
    float sinceScene = 100;  // seconds that the screen was there
    double lastFight = -100;
};
