/*
 * Joins the screens to the engine and to core. AddUIClasses registers the component classes, fills
 * the function slots in Above that core calls, and adds named actions, steps and queries to State.
 * Those actions report failure by throwing, while the queries answer with JSON.
 */
#include "framework/ui/UIClasses.h"

#include <filesystem>
#include <fstream>
#include <regex>

#include "engine/asset/Template.h"
#include "engine/audio/AudioMixer.h"
#include "engine/loop/State.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/CrowdedTexts.h"
#include "framework/core/objects/Tools.h"
#include "framework/core/run/Above.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/AttributeLanguage.h"
#include "framework/ui/Bindings.h"
#include "framework/ui/BlackMaskChange.h"
#include "framework/ui/BtnClickEvent.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/FontSetting.h"
#include "framework/ui/PhoneInputField.h"
#include "framework/ui/RootCanvas.h"
#include "framework/ui/ScreenTemplates.h"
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
#include "framework/ui/UISequence.h"
#include "framework/ui/UIToggle.h"
#include "framework/ui/WordsCheck.h"

namespace Module {

// What core asks of the screens.
static void FillHooks() {
    Above::updateSetting = Setting::Update;
    Above::updateViewStack = UIController::Update;
    // Lambdas rather than the functions themselves: the slots pass a string where these take a
    // Value, and UnFreezeUI has two overloads.
    Above::freezeUI = [](const std::string& key) { UICommpont::FreezeUI(key); };
    Above::unFreezeUI = [](const std::string& key) { UICommpont::UnFreezeUI(key); };
    // Empties what the screens keep in static storage, which would otherwise outlive them.
    // ClearList leaves the mask as it is.
    Above::endUI = [] {
        UICommpont::ClearList();
        CommonPopup::Clear();
        UISequence::Clear();
        Language::Clear();
        WordsCheck::Clear();
        Setting::Clear();
    };
}

// For those who make screens, see tools/screens.
static void AddMakersAids() {
    State::AddAction("CheckScreens", [](const std::string&) {
        std::string all;
        // All faults are gathered before anything is thrown, so one run reports the whole list.
        for (auto& fault : ScreenTemplates::CheckAll()) all += "\n  " + fault;
        if (!all.empty()) throw std::runtime_error("the screens have faults:" + all);
    });
    State::AddAction("WriteScreen", [](const std::string& file) {  // …/bundles/UI/BagUI/BagItem.prefab
        std::filesystem::path path = file;
        std::string name = path.stem(), folder = path.parent_path().filename();
        // The template's name comes from the last two parts of the path: BagUI/BagItem.prefab
        // gives "BagUI/BagItem", while BagUI/BagUI.prefab gives just "BagUI". The text is made
        // before the disk is touched, so if Write throws, no folder or file is left behind.
        std::string text = ScreenTemplates::Write(name == folder ? name : folder + "/" + name);
        // Opening the stream below would empty an existing file, so work already done there is
        // refused, not replaced.
        if (std::filesystem::exists(path)) throw std::runtime_error(file + " is there already");
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path) << text;
    });
}

// Labels follow the player's language by themselves. A text that the code wrote may still be in the one
// before.
static void CheckLanguage() {
    bool isEnglish = Language::currentLanguage() == Language::English;
    for (auto& one : Canvases::AllSeen()) {
        auto* text = dynamic_cast<const Text*>(one.graphic.Get());
        // Texts with a Label are left out because they follow the language by themselves.
        if (!text || text->sceneObject().GetComponent<Label>()) continue;
        bool hasChinese = Tools::HasChinese(text->text);
        // In English any Chinese is reported. Otherwise a text is reported if it has no Chinese
        // but four small letters in a row outside a tag: "level up" is, "HP 20" is not. In
        // "<color=red>12</color>" the letters are followed by ">" before any "<", so the tag names
        // do not count.
        if (isEnglish ? hasChinese
                      : !hasChinese && std::regex_search(text->text, std::regex("[a-z]{4}[^>]*(<|$)")))
            Log::Error(text->sceneObject().Path(), " is in another language: ", text->text);
    }
}

// For scripts and developers.
static void AddAids() {
    State::AddStep("texts", [](const std::string& name) {
        // This check only logs; the result of the step comes from CheckTexts alone.
        CheckLanguage();
        return CheckTexts(name);
    });

    State::AddAction("OpenScreen", [](const std::string& words) {  // "do OpenScreen RankUI 2"
        std::istringstream read(words);
        std::string name, word;
        read >> name;
        // Asked before opening, so a mistyped name fails with a message that repeats it.
        if (!UIController::Get(name)->exists()) throw std::runtime_error("there is no screen " + name);
        Args args;
        while (read >> word) {
            // Only words made of digits become numbers: "RankUI 2" opens RankUI with the number 2,
            // but "-2" and "1.5" are passed as text.
            bool isNumber = word.find_first_not_of("0123456789") == word.npos;
            args.push_back(isNumber ? Value(ExtendUtil::ToInt(word)) : Value(word));
        }
        UIController::Open(name, UITweenType::None, args);
    });

    State::AddAction("Ask", [](auto& key) {  // "do Ask 1817"
        CommonPopup::Confirm(key, nullptr);
    });

    State::Add("screen", [] {
        auto top = UIController::currentUI();
        // Without a current screen the answer is an empty string, so it is a string in both cases.
        return Json(top ? top->m_winName : "");
    });
    State::Add("screens", [] {
        Json names = Json::array();
        for (auto& ui : UIController::winList()) names.push_back(ui->m_winName);
        return names;
    });
    State::Add("dialog", [] { return Json(CommonPopup::isPopup); });
    State::Add("settings", [] {  // as they are heard and seen
        // Volumes are read from the mixer itself, not from Setting, so they show what is in force.
        auto mixer = Assets::Get<AudioMixer>("AudioData/Mixer/Mixer.mixer");
        return Json{{"language", Language::currentLanguage()},
                    {"quality", Renderer::quality()},
                    {"music", mixer->parameter("MusicVolume")},
                    {"sound", mixer->parameter("SoundVolume")}};
    });
}

void AddUIClasses() {
    // Hands each object that Template completes to Bindings.
    Template::complete = [](SceneObject& made) { Bindings::Bind(made); };
    // A component class that content names has to be in this list; add new ones here.
    Classes::Add<AttributeLanguage, BlackMaskChange, BtnClickEvent, CanvasFiter, CommonPopup, FontSetting,
                 Label, PhoneInputField, RootCanvas, ToggleChangeTextColor, ToggleTree, TouchScale, UI3DShow,
                 UIBtnBase, UIFitTools, UIFitTools_Pos, UIFitTools_Pos_Dynamic, UILoading, UILocationRead,
                 UILocationWrite, UIMask, UISceneCtrl, UIScrollBase, UIToggle, UIToggleGroup, UIViewBase>();
    FillHooks();
    AddMakersAids();
    AddAids();
}

}  // namespace Module
