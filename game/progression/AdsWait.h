#pragma once

#include "engine/ui/Text.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/Language.h"
#include "game/progression/RewardBag.h"

// A tag on a button that asks for an advertisement: soon after the last one it says how long one has to wait.
class AdsWait : public Component {
    LAMPLIT_OBJECT(AdsWait, (Component), tag, time)

public:
    static constexpr bool bindsByName = true;
    Ref<SceneObject> tag;
    Ref<Text> time;

    // For a button that doesn't always ask for one.
    static void On(const Component& button, bool asks) {
        if (auto wait = button.sceneObject().GetComponentInChildren<AdsWait>(true))
            wait->sceneObject().SetActive(asks);
    }

    void OnFrame() override {
        int seconds = RewardBag::secondsToWait();
        tag->SetActive(seconds > 0);
        if (seconds > 0) time->text = ExtendUtil::Format(Language::GetContent("1911"), {0, 0, seconds});
    }
};
