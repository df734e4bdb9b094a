#include "framework/ui/UIClasses.h"

#include "engine/loop/State.h"
#include "framework/core/Above.h"
#include "framework/ui/AttributeLanguage.h"
#include "framework/ui/BtnClickEvent.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/FontSetting.h"
#include "framework/ui/PhoneInputField.h"
#include "framework/ui/RootCanvas.h"
#include "framework/ui/Setting.h"
#include "framework/ui/ToggleChangeTextColor.h"
#include "framework/ui/ToggleTree.h"
#include "framework/ui/TouchScale.h"
#include "framework/ui/UI3DShow.h"
#include "framework/ui/UICommpont.h"
#include "framework/ui/UIController.h"
#include "framework/ui/UIFitTools.h"
#include "framework/ui/UILoading.h"
#include "framework/ui/UISceneCtrl.h"
#include "framework/ui/UIScrollBase.h"
#include "framework/ui/UIToggle.h"
#include "framework/ui/WordsCheck.h"

namespace Module {

template <class... All>
static void Add() { (Classes::Add<All>(), ...); }

void AddUIClasses() {
    Add<AttributeLanguage, BtnClickEvent, CanvasFiter, CommonPopup, FontSetting, Label, PhoneInputField, RootCanvas, ToggleChangeTextColor,
        ToggleTree, TouchScale, UI3DShow, UIBtnBase, UIFitTools, UIFitTools_Pos, UIFitTools_Pos_Dynamic, UILoading, UILocationRead,
        UILocationWrite, UIMask, UISceneCtrl, UIScrollBase, UIToggle, UIToggleGroup, UIViewBase>();
}

void JoinUI() {
    Above::updateSetting = Setting::Update;
    Above::updateViewStack = UIController::Update;
    Above::freezeUI = [](const std::string& key) { UICommpont::FreezeUI(key); };
    Above::unFreezeUI = [](const std::string& key) { UICommpont::UnFreezeUI(key); };
    Above::endUI = [] {
        UICommpont::ClearList();
        CommonPopup::Clear();
        Language::Clear();
        WordsCheck::Clear();
        Setting::Clear();
    };

    State::Add("screen", [] {
        auto top = UIController::currentUI();
        return Json(top ? top->m_winName : "");
    });
    State::Add("screens", [] {
        Json names = Json::array();
        for (auto& ui : UIController::winList()) names.push_back(ui->m_winName);
        return names;
    });
    State::Add("dialog", [] { return Json(CommonPopup::isPopup); });
}

}  // namespace Module
