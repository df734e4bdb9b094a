#include "game/props/PropsClasses.h"

#include "engine/loop/State.h"
#include "framework/core/ExtendUtil.h"
#include "framework/ui/Bindings.h"
#include "game/flow/BattleSystems.h"
#include "game/props/BagInteractiveUI.h"
#include "game/props/Creatures.h"
#include "game/props/Doors.h"
#include "game/props/DropCtrl.h"
#include "game/props/ItemProps.h"
#include "game/props/LookPoint.h"
#include "game/props/PropsCtrl.h"
#include "game/props/PropsLoadUnloader.h"
#include "game/props/WayProp.h"

template <class... All>
static void Add() {
    (Classes::Add<All>(), ...);
}

static Ref<PropsCreator> Find(const std::string& id) {
    for (auto& creator : PropsCreator::editorList)
        if (std::to_string(creator->id) == id) return creator;
    return {};
}

// For scripted runs: the things of the level by the numbers of their creators, "props.12.stations".
static Json TellProps() {
    Json told = Json::object();
    for (auto& creator : PropsCreator::editorList) {
        auto& prop = creator->props;
        if (!prop) continue;
        std::string stations;
        for (auto flag : {PropsStation::Locked, PropsStation::Off, PropsStation::Hide, PropsStation::UnActive,
                          PropsStation::Destroyed})
            if (prop->ContainStation(flag)) stations += (stations.empty() ? "" : "+") + EnumName(flag);
        told[std::to_string(creator->id)] = {{"class", prop->ClassName()},
                                             {"stations", stations},
                                             {"shown", prop->sceneObject().activeInHierarchy()},
                                             {"moves", prop->IsAnimating}};
    }
    return told;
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
    Add<Crab, CrabBounds, Crow, CrowHurt, BilingBiling, AutoRotateModel>();
    Bindings::Add<BagInteractiveUI>();
    Bindings::Add<BagInteractiveFaqiUI>();
    BattleSystems::Add<PropsCtrl>();
    BattleSystems::Add<DropCtrl>();

    State::Add("props", TellProps);
    // "do Prop 12 On": as an event would.
    State::AddAction("Prop", [](auto& words) {
        auto parts = ExtendUtil::Split(words, ' ');
        auto creator = Find(parts[0]);
        RunLogicalName logical{};
        if (creator && parts.size() > 1 && EnumFromName(parts[1], logical))
            creator->RunLogical(logical, {}, RunLogicalFlag::WithPerformance | RunLogicalFlag::Save, "", {});
    });
}
