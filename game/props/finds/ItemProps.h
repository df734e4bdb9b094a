/*
 * Declares, mostly by macro, the classes of the things that one takes, reads or uses in a level.
 * ITEM_PROPS and HERB_PROPS are lists that take a macro X; expanded here with ITEM_PROP and
 * HERB_PROP, they give one class for each entry. A listed class adds no behaviour of its own: what
 * happens is decided by the kind it derives from, and a herb sets its time besides. FormulaBase is
 * itself a kind in the list, so it has to be declared before the expansion.
 */
#pragma once

#include "game/props/finds/InteractiveToBag.h"
#include "game/props/things/SimpleProps.h"

// A recipe: one reads it once, and knows it.
class FormulaBase : public OnlyInteractiveOpenUI {
    LAMPLIT_OBJECT(FormulaBase, (OnlyInteractiveOpenUI))

public:
    FormulaBase() { OpenUIName = "GetFormulaUI"; }
    // Without an entity the answer is an empty text, so it can be asked before one is set;
    // otherwise it is the entity's Title.
    std::string deed() const override { return entity ? entity->GetText("Title") : ""; }
    void OnInteractive() override;
};

// The boat that one leaves by.
class BoatProp : public OnlyInteractive {
    LAMPLIT_OBJECT(BoatProp, (OnlyInteractive))

public:
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Handle; }
};

// The things that lie in levels, by name and kind. Which item one of them holds, its template's name says.
// clang-format off
#define ITEM_PROPS(X)                                                                                        \
    X(DaHuanDanProp, InteractiveToBag) X(DingQiWanProp, InteractiveToBag) X(HuoXueSanProp, InteractiveToBag) \
    X(JianTiWanProp, InteractiveToBag) X(LingPaiProp, InteractiveToBag) X(QJFanShengDanProp, InteractiveToBag) \
    X(SPShouYuanDanProp, InteractiveToBag) X(SPZhanHunDanProp, InteractiveToBag) X(ShouYuanDanProp, InteractiveToBag) \
    X(XiaoHuanDanProp, InteractiveToBag) X(ZhanHunDanProp, InteractiveToBag)                                 \
    X(FDaHuanDanProp, FormulaBase) X(FDingQiWanProp, FormulaBase) X(FHuoXueSanProp, FormulaBase)             \
    X(FJianTiWanProp, FormulaBase) X(FQiJueFanShengDanProp, FormulaBase) X(FSPShouYuanDanProp, FormulaBase)  \
    X(FSPZhanHunDanProp, FormulaBase) X(FShenXingLingProp, FormulaBase) X(FShouYuanDanProp, FormulaBase)     \
    X(FXiaoHuanDanProp, FormulaBase) X(FZhanHunDanProp, FormulaBase)                                         \
    X(ChiHuoFuProp, WeaponBase) X(ChuMoSwordProp, WeaponBase) X(LongQuanSwordProp, WeaponBase)               \
    X(TaoMuSwordProp, WeaponBase) X(TianShiFuProp, WeaponBase) X(TianShiSwordProp, WeaponBase)               \
    X(WuLeiFuProp, WeaponBase) X(XuanBingFuProp, WeaponBase)                                                 \
    X(JuQiHuLuPropProp, FaqiBase) X(LaoJunBanProp, FaqiBase) X(PanLongJiaoProp, FaqiBase)                    \
    X(SanQingYinProp, FaqiBase) X(TongLingHuLuProp, FaqiBase) X(TongQianJianProp, FaqiBase)                  \
    X(YinYangYuProp, FaqiBase) X(YuRuYiProp, FaqiBase) X(ZhenYaoLingProp, FaqiBase) X(ZiXuLuProp, FaqiBase)  \
    X(ChakrasProp, MoneyBase) X(SoulProp, MoneyBase) X(ChouJiangFuProp, MoneyBase)                           \
    X(SanChaJiProp, MonsterDropProp)                                                                         \
    X(CunBuGaoProp, OnlyWatchProps) X(CunMinRiJiProp, OnlyWatchProps) X(CunZhangProp, OnlyWatchProps)        \
    X(HuaBaoProp, OnlyWatchProps) X(LiuJiaHeYingProp, OnlyWatchProps) X(LiuShiJiaShuProp, OnlyWatchProps)    \
    X(LuoXiCunZhiProp, OnlyWatchProps) X(QuXieZhouShuProp, OnlyWatchProps) X(ShenBaoProp, OnlyWatchProps)    \
    X(ShouJiProp, OnlyWatchProps) X(TanQinPiWenProp, OnlyWatchProps) X(WeiZhiXinProp, OnlyWatchProps)        \
    X(XunLianTuanJiNianZhangProp, OnlyWatchProps) X(ZhuLongProp, OnlyWatchProps) X(ZuZhouXiaoRenProp, OnlyWatchProps)
// The second argument is no base class here but the value for coundDownTime, so this list doesn't
// go with ITEM_PROP.
#define HERB_PROPS(X)                                                                                        \
    X(BaiZhuProp, longTime) X(DangShenProp, longTime) X(HaiPiaoXiaoProp, longTime)                           \
    X(DangGuiProp, midTime) X(FangFengProp, midTime) X(GouQiProp, midTime) X(HuangZhiProp, midTime)          \
    X(ZaoMuProp, midTime) X(GanCaoProp, lessTime) X(HuangQiProp, lessTime)
// clang-format on

#define ITEM_PROP(Name, Kind)        \
    class Name : public Kind {       \
        LAMPLIT_OBJECT(Name, (Kind)) \
    };
// X(GanCaoProp, lessTime) becomes a class GanCaoProp, derived from CountDownRefreshProp, whose
// constructor sets coundDownTime = lessTime. The tier is pasted in as it stands, so it must be a
// name that can be seen inside that constructor.
#define HERB_PROP(Name, tier)                        \
    class Name : public CountDownRefreshProp {       \
        LAMPLIT_OBJECT(Name, (CountDownRefreshProp)) \
    public:                                          \
        Name() { coundDownTime = tier; }             \
    };
// A new thing needs no more here than an entry in a list, with a name not used before and a kind
// already declared above. The two helper macros are undefined afterwards, but the lists stay, so
// whoever includes this header can expand them again with a macro of his own.
ITEM_PROPS(ITEM_PROP)
HERB_PROPS(HERB_PROP)
#undef ITEM_PROP
#undef HERB_PROP
