#include "game/props/PropsClasses.h"

#include "framework/ui/Bindings.h"
#include "game/flow/BattleSystems.h"
#include "game/player/AbovePlayer.h"
#include "game/props/BagInteractiveUI.h"
#include "game/props/Breakables.h"
#include "game/props/Creatures.h"
#include "game/props/Doors.h"
#include "game/props/DropCtrl.h"
#include "game/props/EquipWeaponsUI.h"
#include "game/props/EyeCatchers.h"
#include "game/props/ItemProps.h"
#include "game/props/Lantern.h"
#include "game/props/LookPoint.h"
#include "game/props/Mechanisms.h"
#include "game/props/PaperPeople.h"
#include "game/props/PropTimelines.h"
#include "game/props/PropsCtrl.h"
#include "game/props/PropsLoadUnloader.h"
#include "game/props/Remark.h"
#include "game/props/Rite.h"
#include "game/props/Sash.h"
#include "game/props/SpecialPropMark.h"
#include "game/props/WayProp.h"
#include "game/props/map/MapAreaMark.h"
#include "game/props/map/MapCtrl.h"
#include "game/props/map/MapUI.h"

void AddPropsClasses() {
    Classes::Add<LookPoint, WayProp, PropsCreator, PropsLoadUnloader, PropsParent, PropsBase>();
    Classes::Add<DoorLocked, DoorRotate, DoorTranslation, DoorUnlockDoubleProp,
                 DoorUnlockDoubleTranslationProp, DoorFengBiProp, DoorYuRenShiProp, DoorCunMinProp,
                 DoorCunZhangProp, DoorPoJiuProp, DoorJinJiProp>();
    Classes::Add<OnlyInteractive, OnlyInteractiveOpenUI, OfferingProp, OnlyWatchProps, NormalTrigger,
                 TaoGangProp, MuBeiProp, RopeBellProp, YinYangJiGuanProp, YinYangJiGuan2Prop,
                 YuYaoDiaoXiangProp, FengYinProp, FengYinHongProp, HideProp, TouMingQiangProp, BoatProp,
                 GongProp, GuestsProp, GuestBody, SashProp, GroomBody, CandlesProp, MirrorGlass>();
    Classes::Add<InteractiveToBag, MonsterDropProp, WeaponBase, FaqiBase, CountDownRefreshProp, DropBag,
                 LingHunEffect>();
#define ADD(Name, Kind) Classes::Add<Name>();
    ITEM_PROPS(ADD)
    HERB_PROPS(ADD)
#undef ADD
    Classes::Add<FuHuoDengLongProp, FuHuoDengLongProp2, SpecialPropMark, SpecialPropMarkDenglong, MapAreaMark,
                 MapMainLineConfig, MapSceneSignTriggerHide, MapLanternControl>();
    Classes::Add<Crab, CrabBounds, Crow, CrowHurt, BilingBiling, AutoRotateModel, Onlooker, HoldingHand,
                 PaperBody, Bystander, Eyeless, Glimpse, Remark>();
    Classes::Add<RemoveSealTimeline, DengLongTimeline, JumpDownTimeline>();
    Bindings::Add<BagInteractiveUI, BagInteractiveFaqiUI, EquipWeaponsUI, MapUI, MapSignShowControl,
                  MapSignTagData, MapMianLineSignData, MapLanternData>();
    BattleSystems::Add<PropsCtrl, DropCtrl, MapCtrl>();
    AbovePlayer::lastLantern = &FuHuoDengLongProp::Revive;
    AbovePlayer::isPoPoLantern = [](const Transform& place) {
        return place.parent() && place.parent()->sceneObject().GetComponent<FuHuoDengLongProp2>();
    };
    AddTinyGames();
    AddPropsAids();
}
