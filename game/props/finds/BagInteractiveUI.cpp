/*
 * Shows a found thing with its title and description, and passes the player's choice back to that
 * thing. Refresh takes the thing from the first argument and fills the view; the buttons then call
 * the thing's own OnButtonPutToBag or leave the view. The first view also shows a model, which is
 * closed again with it, while the second shows icons.
 */
#include "game/props/finds/BagInteractiveUI.h"

#include "framework/kit/AudioManager.h"
#include "framework/ui/Pictures.h"

void BagInteractiveUI::OnChildStart() {
    UI3DShow::TurnBy(*pad, winName);
    // Both buttons share one handler, because the thing itself decides what being put away means.
    for (auto& button : {putToBag, backBtn}) button->AddListener({this, &BagInteractiveUI::OnPutToBag});
    leaveBtn->AddListener({this, &BagInteractiveUI::Back});
}

void BagInteractiveUI::Refresh(const Args& args) {
    props = args.at(0).As<Ref<IBag>>();
    // The pin holds the thing while the view shows it, and is let go only when closing is
    // complete.
    keeps = args.at(0).As<Pin<Object>>();
    bool canBeTaken = props->buttonStyle() == PutToBagStyle::PutToBag;
    putToBag->OnActive(canBeTaken);
    leaveBtn->OnActive(canBeTaken);
    backBtn->OnActive(!canBeTaken);
    UI3DShow::OnShow(winName, Ref<IModelObject>(props.Get()), UI3DShowSourceType::Prop);
    propName->text = props->GetText("Title");
    propDescribe->text = props->GetText("BagDes");
}

void BagInteractiveUI::OnPutToBag() {
    if (props) props->OnButtonPutToBag();
}

void BagInteractiveUI::OnExit(const Args& args) {
    // A thing that goes back to the HUD is told even when the player leaves by the exit, just as
    // if its button had been pressed.
    props && props->buttonStyle() == PutToBagStyle::BackToHud ? OnPutToBag() : UIViewBase::OnExit(args);
}

void BagInteractiveUI::OnCloseComplete() {
    UI3DShow::OnClose(winName);
    keeps = {};
}

void BagInteractiveFaqiUI::OnChildStart() {
    putToBag->AddListener({this, &BagInteractiveFaqiUI::OnPutToBag});
    leaveBtn->AddListener({this, &BagInteractiveFaqiUI::Back});
}

void BagInteractiveFaqiUI::Refresh(const Args& args) {
    props = args.at(0).As<Ref<FaqiBase>>();
    // One icon is fetched in two kinds, plain and lit, each into its own image.
    for (auto& [image, kind] : {std::pair{icon, "Normal"}, {lit, "Normal.lit"}})
        props->entity->GetIcon(kind, Pictures::Into(image));
    propName->text = props->GetText("Title");
    propDescribe->text = props->GetText("BagDes");
    AudioManager::PlayUI("UI_reward2");
}

void BagInteractiveFaqiUI::OnPutToBag() {
    if (props) props->OnButtonPutToBag();
}
