/*
 * Makes the component types of props, doors, finds, map signs and creatures known in one call,
 * together with the interface types that are bound to data and the battle systems for props, drops
 * and the map. It also fills three hooks of AbovePlayer, through which lanterns and the map can be
 * reached by way of plain functions. The tiny games and the aids for scripted runs come last,
 * through calls of their own.
 */
#include "game/props/PropsClasses.h"

#include "framework/ui/Bindings.h"
#include "game/flow/BattleSystems.h"
#include "game/player/AbovePlayer.h"
#include "game/props/LookPoint.h"
#include "game/props/PropsCtrl.h"
#include "game/props/PropsLoadUnloader.h"
#include "game/props/SpecialPropMark.h"
#include "game/props/doors/Doors.h"
#include "game/props/finds/BagInteractiveUI.h"
#include "game/props/finds/DropCtrl.h"
#include "game/props/finds/EquipWeaponsUI.h"
#include "game/props/finds/EyeCatchers.h"
#include "game/props/finds/ItemProps.h"
#include "game/props/map/MapAreaMark.h"
#include "game/props/map/MapCtrl.h"
#include "game/props/map/MapUI.h"
#include "game/props/things/Breakables.h"
#include "game/props/things/Creatures.h"
#include "game/props/things/Lantern.h"
#include "game/props/things/Mechanisms.h"
#include "game/props/things/PaperPeople.h"
#include "game/props/things/PropTimelines.h"
#include "game/props/things/Remark.h"
#include "game/props/things/Rite.h"
#include "game/props/things/Sash.h"
#include "game/props/things/WayProp.h"

void AddPropsClasses() {
    Classes::Add<LookPoint, WayProp, PropsCreator, PropsLoadUnloader, PropsParent, PropsBase>();
    Classes::Add<DoorLocked, DoorRotate, DoorTranslation, DoorUnlockDoubleProp,
                 DoorUnlockDoubleTranslationProp, DoorFengBiProp, DoorYuRenShiProp, DoorCunMinProp,
                 DoorCunZhangProp, DoorPoJiuProp, DoorJinJiProp>();
    Classes::Add<OnlyInteractive, OnlyInteractiveOpenUI, RestingPlace, HealingPlace, OfferingProp,
                 OnlyWatchProps, NormalTrigger, TaoGangProp, MuBeiProp, RopeBellProp, YinYangJiGuanProp,
                 YinYangJiGuan2Prop, YuYaoDiaoXiangProp, FengYinProp, FengYinHongProp, HideProp,
                 TouMingQiangProp, BoatProp, GongProp, GuestsProp, GuestBody, SashProp, GroomBody,
                 CandlesProp, MirrorGlass>();
    Classes::Add<InteractiveToBag, MonsterDropProp, WeaponBase, FaqiBase, CountDownRefreshProp, DropBag,
                 LingHunEffect>();
// ADD takes an entry of the item and herb lists and drops its kind, since only the class name
// matters for registration. A class that is entered in one of those lists needs no line of its own
// here.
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
    // The map is looked up anew at each call, so no pointer to an earlier one is kept here. While
    // there is no MapCtrl the answer is nullopt.
    AbovePlayer::wayOn = [] {
        auto map = MapCtrl::Instance();
        return map ? map->WayOn() : std::nullopt;
    };
    // Looks for the component on the object directly above the place, and no further up. A place
    // without a parent gives false before the parent is touched.
    AbovePlayer::isPoPoLantern = [](const Transform& place) {
        return place.parent() && place.parent()->sceneObject().GetComponent<FuHuoDengLongProp2>();
    };
    AddTinyGames();
    AddPropsAids();
}
