/*
 * Registers the classes of the menu and battle screens by type, from one function that takes no
 * arguments and keeps no state. The lists are split between two registries: Bindings::Add takes,
 * among others, TopBtnsGroup, UIInteractionNode, AssExcuteBtn and AssMonsterTips, which set
 * bindsByName, while Classes::Add takes the rest. Each type named here needs its header above,
 * since the templates are given the types themselves.
 */
#include "game/screens/ScreensClasses.h"

#include "framework/ui/Bindings.h"
#include "game/screens/AgeTipPopup.h"
#include "game/screens/ArtUI.h"
#include "game/screens/BattleSettingUI.h"
#include "game/screens/BuffSelect.h"
#include "game/screens/DIYGameUI.h"
#include "game/screens/FailUI.h"
#include "game/screens/KeyLine.h"
#include "game/screens/LanternUI.h"
#include "game/screens/MainUI.h"
#include "game/screens/MenuPointer.h"
#include "game/screens/NewDifficulty.h"
#include "game/screens/OpenAppUI.h"
#include "game/screens/PlayerInputCtrl.h"
#include "game/screens/SaveAndGiftUI.h"
#include "game/screens/SettingUI.h"
#include "game/screens/SuccessUI.h"
#include "game/screens/battle/AssExcuteBtn.h"
#include "game/screens/battle/AssMonsterTips.h"
#include "game/screens/battle/BattleControl.h"
#include "game/screens/battle/BlackGameUI.h"
#include "game/screens/battle/GameBuff.h"
#include "game/screens/battle/GameUI.h"
#include "game/screens/battle/GameUIHurtEffect.h"
#include "game/screens/battle/GameUITips.h"
#include "game/screens/battle/MonsterBlood.h"
#include "game/screens/battle/MonsterMark.h"
#include "game/screens/battle/StrikeSigns.h"
#include "game/screens/battle/UIInteractionNode.h"

void AddScreenClasses() {
    // SettingUI is listed while its base SettingCommon is not: the concrete screen is what gets
    // registered.
    Bindings::Add<AgeTipPopup, ArtUI, ArtUIItem, AssExcuteBtn, BattleSettingUI, BlackGameUI, BuffSelect,
                  DIYGameUI, FailUI, GameUI, GameUIPlayerState, GameUISettingButton, KeyLine, LanternEntry,
                  LanternUI, LevelItem, MainUI, MainUILevel, MenuSlip, NewDifficulty, OpenAppUI,
                  SaveAndGiftUI, SettingUI, SuccessUI, TakedownKey, TopBtnsGroup, UIInteractionNode>();
    Bindings::Add<AssMonsterTips, BreakGauge, BuffConfig, CuiRuoEffect, DamageTip, Debuff, DongJieEffect,
                  GameBuff, GameUIHurtEffect, GameUITips, GameUIWeaponSlot, MonsterBlood, MonsterBloodConfig,
                  PoZhanEffect, RanShaoEffect, StrikeSigns, ToolsStandIcon, WeaponGiftSlot>();
    // AssExcuteBtnNode, BattleControl and StickControl declare no bindsByName of their own and go
    // in by this other call. StickControl is named beside its base BattleControl, as a type of its
    // own.
    Classes::Add<AssExcuteBtnNode, BattleControl, StickControl, DynamicJoystick, GameUIEffect, HandNodes,
                 FirstGameTimeline, KeysBegin, PlayerInputCtrl>();
}
