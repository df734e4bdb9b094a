#pragma once

#include "engine/platform/Device.h"
#include "framework/core/events/EventCenter.h"

// Types of the game that travel in events; only their names are needed here.
class AssExcuteBtn;
class AttackMonster;
struct Damage;
class IMapInfo;
class IMonster;
class IMonsterPart;
class InteractiveToBag;
class IRewardObject;
class Mission;
class Monster;
class MonsterPart;
class NodeBase;
struct PlayerDamage;
class PropEntity;
class Weapon;
class WeaponEntity;
enum class PlayerFightState : int;  // Player::PlayerFightState
enum class TeachingName : int;
enum class TextTipType : int;  // GameUITips::TextTipType
enum class TimeLineType : int;
namespace GameGift {
class Gift;
}
namespace MT {
class EliteMonster;
}
namespace Engine {
class Sprite;
class Transform;
}  // namespace Engine

// Every event that has a name in the code, with the types of its arguments.
namespace Module::Events {

#define EVENT(Name, ...) inline constinit EventKey<__VA_ARGS__> Name{#Name};

EVENT(AchievementMakeAlchemy)
EVENT(AddAssExMonster, Ref<Monster>, bool, Ref<AssExcuteBtn>)  // to assassinate, else to execute
EVENT(AdsWatch)
EVENT(AlchemyOverlayEffect)
EVENT(AlchemySuccessOpenReward, Ref<IRewardObject>)
EVENT(AllWeaponEmpty)
EVENT(AssMonster)
EVENT(BossBattle, Ref<MT::EliteMonster>)
EVENT(BulletCreat, int)  // the final amount
EVENT(ChangeWeaponSkin, Ref<WeaponEntity>)
EVENT(ComeNewScene, std::string)  // name of the dialogue's sound
EVENT(CompleteMission, Ref<Mission>)
EVENT(DropProps, Pin<Sprite>, float, std::string)  // the item's picture, amount, name
EVENT(DropSoul, Pin<Sprite>, float)                // no picture, amount
EVENT(EnterBattle)
EVENT(Event_CloseUI, std::string)  // the screen's name, as with the other screen events
EVENT(Event_OpenUI, std::string)   // also when it is on top already
EVENT(FreezeMonster, int)          // monsters now frozen
EVENT(GamePause, bool)             // begins, else ends
EVENT(GameTeachComplete, TeachingName)
EVENT(GameTeachStart, TeachingName)
EVENT(HitMonster, bool, Ref<IMonsterPart>)  // still alive, the part; none for a target that is no monster
EVENT(KillBoss, Ref<MT::EliteMonster>)
EVENT(LimitReward, bool)
EVENT(LoadSceneEvent)
EVENT(LotteryGetGodQuality)
EVENT(LotteryRecordTimes, int)  // draws just made
EVENT(MapInteractionEvent, Ref<IMapInfo>)
EVENT(MeditationWatchAbsChangeTime, int)                // index of the special buff
EVENT(MonsterEndTimeLine, Ref<IMonster>, TimeLineType)  // none for a story
EVENT(MonsterTimeLine, Ref<IMonster>, TimeLineType)     // none for a story
EVENT(MultipleAlchemySuccess)
EVENT(OnAddBuff)
EVENT(OnChangeAlchemyDrug)
EVENT(OnChangeEquipWeapon)
EVENT(OnChangeFaqi)
EVENT(OnGetLegendEntry)
EVENT(OnGetProp, Ref<PropEntity>, int)  // and the amount
EVENT(OnGetWeapon, int)
EVENT(OnHurtUnDeath, bool)
EVENT(OnHurtUnDeathPlayCough, bool)
EVENT(OnInteracterDenglong)
EVENT(OnMonsterDamage, Ref<AttackMonster>, Ref<MonsterPart>, Damage)
EVENT(onMonsterFight, Ref<IMonster>)
EVENT(OnNodeEnter, Ref<NodeBase>)
EVENT(OnOpenCloseRoomPortal, int, bool)  // the door's creator, opened
EVENT(OnPause)
EVENT(OnPickUpProp, Ref<InteractiveToBag>)
EVENT(OnPlayerComplete)
EVENT(OnPlayerDeath)
EVENT(OnPlayerHurt, int, PlayerDamage)
EVENT(OnPlayerResurgence)
EVENT(OnQualityChange)
EVENT(OnSpecialPropSaw, bool, Ref<Transform>, Pin<Sprite>)  // comes into sight, where, its picture
EVENT(OnStudyGift, Ref<GameGift::Gift>)
EVENT(OnTaoGangBroken)
EVENT(OnWeaponFire, Ref<Weapon>)
EVENT(OnWeaponUpgrade, int, int)  // the weapon, levels added
EVENT(PaperCharge, Ref<Weapon>)
EVENT(PerfectDodge)
EVENT(piao, std::string)  // key of the text that floats up
EVENT(piao1, std::string, std::string)
EVENT(PlayDialog, std::string)  // name of the dialogue
EVENT(PlayerFightStateChange, PlayerFightState)
EVENT(PlayerHide, bool)
EVENT(PreDamageMonster, Ref<AttackMonster>)
EVENT(ScreenOrientationChange, ScreenOrientation)
EVENT(ShowTextTip, TextTipType)
EVENT(ShowWinBossUI)
EVENT(StoryTimelineEnd, std::string)  // the timeline's key
EVENT(TeachEvent, std::string)        // what a lesson waits for
EVENT(TimelinePoPoForceHide)
EVENT(UICloseStart, std::string)
EVENT(UIOpenComplete, std::string)
EVENT(UIOpenStart, std::string)
EVENT(WeaponBulletChange, Ref<Weapon>, int)
EVENT(WeaponEquipChange)
EVENT(WeaponResetTypeSymbol)
EVENT(WeaponSuccess)
EVENT(YinYangYuEffect)

#undef EVENT

}  // namespace Module::Events
