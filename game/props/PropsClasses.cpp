#include "game/props/PropsClasses.h"

#include "framework/ui/Bindings.h"
#include "game/flow/BattleSystems.h"
#include "game/player/AbovePlayer.h"
#include "game/props/BagInteractiveUI.h"
#include "game/props/Creatures.h"
#include "game/props/Doors.h"
#include "game/props/DropCtrl.h"
#include "game/props/EquipWeaponsUI.h"
#include "game/props/ItemProps.h"
#include "game/props/Lantern.h"
#include "game/props/LookPoint.h"
#include "game/props/PropTimelines.h"
#include "game/props/PropsCtrl.h"
#include "game/props/PropsLoadUnloader.h"
#include "game/props/SpecialPropMark.h"
#include "game/props/WayProp.h"
#include "game/props/map/MapAreaMark.h"
#include "game/props/map/MapCtrl.h"
#include "game/props/map/MapUI.h"

template <class... All>
static void Add() {
    (Classes::Add<All>(), ...);
}

void AddPropsClasses() {
    Add<LookPoint, WayProp, PropsCreator, PropsLoadUnloader, PropsParent, PropsBase>();
    Add<DoorLocked, DoorRotate, DoorTranslation, DoorUnlockDoubleProp, DoorUnlockDoubleTranslationProp,
        DoorFengBiProp, DoorYuRenShiProp, DoorCunMinProp, DoorCunZhangProp, DoorPoJiuProp, DoorJinJiProp>();
    Add<OnlyInteractive, OnlyInteractiveOpenUI, OnlyWatchProps, NormalTrigger, TaoGangProp, MuBeiProp,
        RopeBellProp, YinYangJiGuanProp, YinYangJiGuan2Prop, YuYaoDiaoXiangProp, FengYinProp, FengYinHongProp,
        HideProp, TouMingQiangProp, BoatProp>();
    Add<InteractiveToBag, MonsterDropProp, WeaponBase, FaqiBase, CountDownRefreshProp, DropBag>();
#define ADD(Name, Kind) Classes::Add<Name>();
    ITEM_PROPS(ADD)
    HERB_PROPS(ADD)
#undef ADD
    Add<FuHuoDengLongProp, FuHuoDengLongProp2, SpecialPropMark, SpecialPropMarkDenglong, MapAreaMark,
        MapMainLineConfig, MapSceneSignTriggerHide, MapLanternControl>();
    Add<Crab, CrabBounds, Crow, CrowHurt, BilingBiling, AutoRotateModel, Onlooker>();
    Add<RemoveSealTimeline, DengLongTimeline, JumpDownTimeline>();
    Bindings::Add<BagInteractiveUI>();
    Bindings::Add<BagInteractiveFaqiUI>();
    Bindings::Add<EquipWeaponsUI>();
    Bindings::Add<MapUI>();
    Bindings::Add<MapSignShowControl>();
    Bindings::Add<MapSignTagData>();
    Bindings::Add<MapMianLineSignData>();
    Bindings::Add<MapLanternData>();
    BattleSystems::Add<PropsCtrl>();
    BattleSystems::Add<DropCtrl>();
    BattleSystems::Add<MapCtrl>();
    AbovePlayer::lastLantern = &FuHuoDengLongProp::Revive;
    AbovePlayer::isPoPoLantern = [](const Transform& place) {
        return place.parent() && place.parent()->sceneObject().GetComponent<FuHuoDengLongProp2>();
    };
    AddTinyGames();
    AddPropsActions();
}
