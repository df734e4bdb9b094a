#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/time/Method.h"
#include "framework/core/run/GameEntry.h"
#include "framework/ui/FontSetting.h"
#include "framework/ui/UI3DShow.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UILocation.h"
#include "framework/ui/UIScrollBase.h"

// lamplit --scene ScreensSample: screens over each other, settings that hold at once, controls that one
// moves.
namespace Samples {

using namespace Engine;
using namespace Module;

// Starts texts and settings, then opens the menu.
class ScreensEntry : public GameEntry<ScreensEntry> {
    LAMPLIT_OBJECT(ScreensEntry, (GameEntry<ScreensEntry>), sounds)

public:
    Ref<AudioSource> sounds;  // of the screens

    void Back() override;
    void OnPause() override {}
    void OnContinue() override {}
    void OnStart() override;
    void OnFrame() override;

private:
    Method Begin();
    void Play(const std::string& name);
    Method Poke(Vector2 place);  // a finger for scripts, whatever lies there
};

class SampleMenuUI : public UIViewBase {
    LAMPLIT_OBJECT(SampleMenuUI, (UIViewBase), newBtn, continueBtn, levelBtn, bagBtn, settingBtn, leaveBtn)

public:
    Ref<UIBtnBase> newBtn, continueBtn, levelBtn, bagBtn, settingBtn, leaveBtn;
    void OnChildStart() override;
    void OnExit(const Args& args) override;
};

// The controls of a fight, where the player has put them.
class SampleHudUI : public UIViewBase, public ILocaltionReadingUI {
    LAMPLIT_OBJECT(SampleHudUI, (UIViewBase), pauseBtn)

public:
    Ref<UIBtnBase> pauseBtn;
    std::string uiName() const override { return "SampleHudUI"; }
    void OnChildStart() override;
};

// Where they are moved.
class SampleLayoutUI : public UIViewBase, public ILocationSettingUI {
    LAMPLIT_OBJECT(SampleLayoutUI, (UIViewBase), saveBtn, resetBtn, area)

public:
    Ref<UIBtnBase> saveBtn, resetBtn;
    Ref<RectTransform> area;
    std::string uiName() const override { return "SampleHudUI"; }
    Rect uiRect() const override;
    void OnChildStart() override;
    void OnExit(const Args& args) override;

private:
    std::vector<Ref<UILocationWrite>> Controls() const {
        return sceneObject().GetComponentsInChildren<UILocationWrite>(true);
    }
    void Choose(const Ref<UILocationWrite>& chosen);
    void Ask(const char* question, void (SampleLayoutUI::*answer)());
    void AskReset() { Ask("809", &SampleLayoutUI::Reset); }
    void Save();
    void Reset();
    void Leave() { UIViewBase::OnExit({}); }
};

// A thing that is shown from all sides.
struct SampleThing : Object, IModelObject {
    SampleThing(std::string name, float low, float high) : name(std::move(name)), low(low), high(high) {}
    std::string modelName() const override { return name; }
    void GetModel(std::function<void(const Ref<SceneObject>&)> callback) override;

private:
    const std::string name;  // of a template in Kit
    const float low, high;   // from where to where it reaches, in metres
    Ref<SceneObject> object;
};

class SampleBagUI : public UIViewBase {
    LAMPLIT_OBJECT(SampleBagUI, (UIViewBase), things, title, pad, letterBtn)

public:
    std::vector<Ref<UIBtnBase>> things;
    Ref<Label> title;
    Ref<UIScrollBase> pad;
    Ref<UIBtnBase> letterBtn;
    void OnChildStart() override;
    void OnOpenStart() override { Choose(0); }
    void OnCloseStart() override { UI3DShow::OnClose(winName); }

private:
    void Choose(int index);
    void Turn(Vector2 place, Vector2 moved, float time);
    std::vector<Pin<SampleThing>> shown;
};

// A card over the screen, which asks something over itself.
class SampleNoteUI : public UIViewBase {
    LAMPLIT_OBJECT(SampleNoteUI, (UIViewBase), closeBtn, askBtn)

public:
    Ref<UIBtnBase> closeBtn, askBtn;
    void OnChildStart() override;
};

void AddScreensSample();

}  // namespace Samples
