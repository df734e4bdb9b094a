#pragma once

#include "engine/input/Input.h"
#include "engine/ui/Text.h"
#include "game/screens/PlayerInputCtrl.h"

// A line of the settings: what to press for a control of the battle screen.
class KeyLine : public Component {
    LAMPLIT_OBJECT(KeyLine, (Component), control, key, pad)

public:
    static constexpr bool bindsByName = true;
    std::string control;
    Ref<Text> key, pad;

    void OnEnabled() override { Show(); }
    void OnFrame() override {
        if (Input::wentDown("Keys Changed")) Show();
    }

private:
    void Show() {
        using enum PlayerInputCtrl::Hands;
        key->text = PlayerInputCtrl::KeyOf(control, Keys);
        pad->text = PlayerInputCtrl::KeyOf(control, Pad);
    }
};
