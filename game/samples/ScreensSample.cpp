/*
 * Runs a set of sample screens: a menu, a fight's controls and the place to move them, a bag with
 * turning models, and a note. ScreensEntry starts settings and language before it opens the menu,
 * since the screens draw on both. From there the buttons lead on through UIController, while
 * questions go through CommonPopup. The layout screen reports the HUD's name as its uiName, so
 * that both speak of the same set of controls. Views that override OnExit can hold back the
 * leaving until the question is answered.
 */
#include "game/samples/ScreensSample.h"

#include "engine/input/Input.h"
#include "engine/loop/Stage.h"
#include "engine/loop/State.h"
#include "engine/ui/Canvases.h"
#include "framework/core/run/SystemUpdate.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "framework/ui/AboveUI.h"
#include "framework/ui/Bindings.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/Setting.h"
#include "framework/ui/UICommpont.h"
#include "framework/ui/UIController.h"

namespace Samples {

void ScreensEntry::OnStart() {
    // playSound is static and can outlive this entry, so it holds a Ref and stays silent once the
    // entry is gone.
    AboveUI::playSound = [self = Ref<ScreensEntry>(this)](const std::string& name) {
        if (self) self->Play(name);
    };
    State::Add("attack", [] {
        auto control = Canvases::FindVisible("Controls/Attack");
        // With no visible attack control the place is 0, 0, so a script should read that as
        // absent.
        Vector2 place = control ? UIController::ConvertScreenToUI(Canvases::CenterOf(*control)) : Vector2();
        return Json{{"x", int(place.x)}, {"y", int(place.y)}};
    });
    State::AddAction("Poke", [self = Ref<ScreensEntry>(this)](const std::string& place) {
        Vector4 at = ExtendUtil::ToVector(place, ' ');
        if (self) self->Poke({at.x, at.y});
    });
    Begin();
}

Method ScreensEntry::Poke(Vector2 place) {
    Input::SetFinger(1, place, true);
    // Press and release must fall into different frames, or the input would never be seen as held.
    co_await Async::WaitForEndOfFrame(this);
    Input::SetFinger(1, place, false);
}

Method ScreensEntry::Begin() {
    for (auto step : {Setting::Init, Language::Init}) {
        step(process);
        // Waiting on the shared process keeps Language::Init from starting before Setting::Init is
        // done.
        std::function<bool()> isDone = [this] {
            return process->IsDone();
        };  // g++ 12 destroys unnamed ones twice
        co_await Async::WaitUntil(isDone, this);
    }
    UIController::Open("SampleMenuUI", UITweenType::Fade);
}

void ScreensEntry::OnFrame() {
    GameEntry::OnFrame();
    SystemUpdate::Update();
}

void ScreensEntry::Back() {
    if (UIController::PhysicalBack()) OnBack();
}

void ScreensEntry::Play(const std::string& name) {
    sounds->clip = Assets::Get<AudioClip>("Sounds/" + name + ".ogg");
    sounds->Play();
}

void SampleMenuUI::OnChildStart() {
    continueBtn->isSelected(true);
    continueBtn->AddListener([] { UIController::Open("SampleHudUI", UITweenType::Right); });
    levelBtn->AddListener([] { UIController::Open("SampleLayoutUI", UITweenType::Scale); });
    settingBtn->AddListener([] { UIController::Open("SettingUI", UITweenType::Fade); });
    bagBtn->AddListener([] { UIController::Open("SampleBagUI", UITweenType::Fade); });
    newBtn->AddListener([] { UIController::Popup("SampleNoteUI", UITweenType::Fade); });
    leaveBtn->AddListener({this, &SampleMenuUI::Back});
}

// Doesn't call the base OnExit, so the menu stays open unless the question is confirmed, and then
// the whole stage quits.
void SampleMenuUI::OnExit(const Args&) {
    CommonPopup::Confirm("1806", [] { Stage::Quit(); });
}

void SampleHudUI::OnChildStart() {
    pauseBtn->AddListener({this, &SampleHudUI::Back});
}

Rect SampleLayoutUI::uiRect() const {
    return area->rect();
}

void SampleLayoutUI::OnChildStart() {
    saveBtn->AddListener({this, &SampleLayoutUI::Save});
    resetBtn->AddListener({this, &SampleLayoutUI::AskReset});
    for (auto& control : Controls()) control->onBeginDrag.Add({this, &SampleLayoutUI::Choose});
}

// Leaves exactly the chosen control marked, as every other one is deselected in the same pass.
// Controls without a Selectable are passed over.
void SampleLayoutUI::Choose(const Ref<UILocationWrite>& chosen) {
    for (auto& control : Controls())
        if (auto disc = control->sceneObject().GetComponent<Selectable>())
            disc->isSelected(control == chosen);
}

void SampleLayoutUI::Ask(const char* question, void (SampleLayoutUI::*answer)()) {
    CommonPopup::Confirm(question, Callback<>(this, answer));
}

// Saves every control, moved or not, and then leaves by the popup's button. Leave calls the base
// OnExit directly and so skips the question about changes.
void SampleLayoutUI::Save() {
    for (auto& control : Controls()) control->Save();
    CommonPopup::Popup(Language::GetContent("810"), Language::GetContent("811"), {},
                       {{Callback<>(this, &SampleLayoutUI::Leave), Language::GetContent(CommonPopup::ok)}});
}

void SampleLayoutUI::Reset() {
    for (auto& control : Controls()) {
        control->ResetDefault();
        control->ResetValue();
    }
}

// One changed control is enough to ask first. With none changed the view closes at once.
void SampleLayoutUI::OnExit(const Args& args) {
    auto controls = Controls();
    bool changed =
        std::any_of(controls.begin(), controls.end(), [](auto& control) { return control->isChanged; });
    if (changed)
        Ask("807", &SampleLayoutUI::Leave);
    else
        UIViewBase::OnExit(args);
}

// Loads the model once and keeps it under a holder object. The holder is set before the load ends,
// so a second call in the meantime gets it at once, perhaps still empty.
void SampleThing::GetModel(std::function<void(const Ref<SceneObject>&)> callback) {
    if (object) return callback(object);
    object = SceneObject::Create(name, nullptr, false);
    AssetLoad::Instantiate("Kit/" + name + ".prefab", object->transform(),
                           [this, stays = Pin<Object>(this), callback](const Ref<SceneObject>& made) {
                               // Moves the middle of the model to the holder's origin, so that it
                               // turns about its centre. For the Jar, 0 to 1.1, that is 0.55 down;
                               // for the RedLantern, -1.25 to -0.1, it is 0.675 up.
                               if (made) made->transform().localPosition({0, -(low + high) / 2, 0});
                               // Brings every thing to a height of 1.1: the PaperServant's 1.6 is
                               // scaled by 0.6875. low and high must differ, or this divides by
                               // zero.
                               object->transform().localScale(
                                   Vector3::one * (1.1f / (high - low)));  // what the preview's eye sees
                               callback(object);
                           });
}

void SampleBagUI::OnChildStart() {
    // The order must match the buttons in things and the text keys from 3050 on, as one index
    // serves all three. Index 2 selects the PaperServant and the key "3052".
    shown = {New<SampleThing>("RedLantern", -1.25f, -0.1f), New<SampleThing>("Jar", 0.0f, 1.1f),
             New<SampleThing>("PaperServant", 0.0f, 1.6f), New<SampleThing>("StoneLamp", 0.0f, 1.7f)};
    // The index travels with the listener, so one method serves all buttons. There must be no more
    // buttons than entries in shown.
    for (size_t i = 0; i < things.size(); i++) things[i]->AddListener({this, &SampleBagUI::Choose}, int(i));
    pad->AddDrag({this, &SampleBagUI::Turn});
    letterBtn->AddListener([] { UIController::Popup("SampleNoteUI", UITweenType::Fade); });
}

void SampleBagUI::Turn(Vector2, Vector2 moved, float) {
    UI3DShow::OnRotateModel(winName, moved);
}

// Also called with 0 whenever the bag opens, so a thing is on show before the first click.
void SampleBagUI::Choose(int index) {
    for (size_t i = 0; i < things.size(); i++) things[i]->isSelected(int(i) == index);
    title->SetKey(std::to_string(3050 + index));
    // Passes on a Ref only; the Pins in shown are what keep the things alive while the bag exists.
    UI3DShow::OnShow(winName, Ref<IModelObject>(shown[index].Get()), UI3DShowSourceType::Prop);
}

void SampleNoteUI::OnChildStart() {
    closeBtn->AddListener({this, &SampleNoteUI::Back});
    // No callback is given, so agreeing sets off nothing in this view.
    askBtn->AddListener([] { CommonPopup::Confirm("1809", nullptr); });
}

void AddScreensSample() {
    Classes::Add<ScreensEntry>();
    // The views are registered through Bindings, unlike the entry, which goes straight to Classes.
    Bindings::Add<SampleMenuUI, SampleHudUI, SampleLayoutUI, SampleBagUI, SampleNoteUI>();
}

}  // namespace Samples
