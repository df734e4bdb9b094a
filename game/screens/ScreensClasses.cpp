#include "game/screens/ScreensClasses.h"

#include "framework/ui/Bindings.h"
#include "game/screens/AgeTipPopup.h"
#include "game/screens/AssExcuteBtn.h"
#include "game/screens/BattleSettingUI.h"
#include "game/screens/DIYGameUI.h"
#include "game/screens/FailUI.h"
#include "game/screens/GameUI.h"
#include "game/screens/MainUI.h"
#include "game/screens/OpenAppUI.h"
#include "game/screens/PlayerInputCtrl.h"
#include "game/screens/SettingUI.h"
#include "game/screens/SuccessUI.h"
#include "game/screens/UIInteractionNode.h"
#include "game/screens/battle/MonsterBlood.h"
#include "game/screens/battle/MonsterMark.h"

template <class... All>
static void Add() {
    (Bindings::Add<All>(), ...);
}

void AddScreenClasses() {
    Add<AgeTipPopup, AssExcuteBtn, BattleSettingUI, DIYGameUI, FailUI, GameUI, GameUIPlayerState, GameUISettingButton,
        LevelItem, MainUI, MainUILevel, MenuSlip, OpenAppUI, SettingUI, SuccessUI, TopBtnsGroup,
        UIInteractionNode>();
    Add<BreakGauge, CuiRuoEffect, DamageTip, Debuff, DongJieEffect, GameUIWeaponSlot, MonsterBlood,
        MonsterBloodConfig, PoZhanEffect, RanShaoEffect, WeaponGiftSlot>();
    Classes::Add<AssExcuteBtnNode>();
    Classes::Add<DynamicJoystick>();
    Classes::Add<FirstGameTimeline>();
    Classes::Add<PlayerInputCtrl>();
}
