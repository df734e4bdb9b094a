#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "game/flow/Mission.h"

// A level can be played on a harder difficulty now. Its offer opens it; one without an offer is
// open once one reads of it.
class NewDifficulty : public UIViewBase {
    LAMPLIT_OBJECT(NewDifficulty, (UIViewBase), button, back, title, adsIcon, alone, buttonText, icon, words,
                   card)

public:
    Ref<UIBtnBase> button, back;
    Ref<Text> title;
    Ref<SceneObject> adsIcon;
    Ref<SceneObject> alone;  // its key, where there is nothing to watch
    Ref<Text> buttonText;
    Ref<Image> icon;
    Ref<Text> words;          // that it is open
    Ref<RectTransform> card;  // has room for them
    Ref<Mission> mission;

    void OnChildStart() override;
    void Refresh(const Args& args) override;  // {mission}
    void OnOk();

private:
    void Opened();
};
