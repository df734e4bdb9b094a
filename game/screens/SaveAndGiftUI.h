#pragma once

#include "framework/core/events/RedPoint.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleController.h"
#include "game/player/artifacts/FaqiCtrl.h"

// A seat by the wayside: one writes the way down, and has time for talents and the forge.
class SaveAndGiftUI : public UIViewBase {
    LAMPLIT_OBJECT(SaveAndGiftUI, (UIViewBase), saveBtn, giftBtn, weaponBtn, faqiRedPoint)

public:
    Ref<UIBtnBase> saveBtn, giftBtn, weaponBtn;
    Ref<RedPoint> faqiRedPoint;  // an artifact that nobody has looked at

    void OnChildStart() override {
        saveBtn->AddListener([] { BattleController::Save(SaveFlag::Loading); });
        giftBtn->AddListener([] { UIController::Open("GiftUI", UITweenType::None); });
        weaponBtn->AddListener([] { UIController::Open("WeaponUpgradeSelectUI", UITweenType::None); });
    }
    void Refresh(const Args&) override {
        if (auto artifacts = FaqiCtrl::Get()) faqiRedPoint->SetTarget(artifacts->Dots());
    }
};
