#pragma once

#include "engine/ui/Canvas.h"
#include "framework/ui/UIBtnBase.h"

// A paper slip under a lantern. The chosen one is lit: it hangs lower and is longer. It swings when it is
// hung up or touched, and comes to rest.
class MenuSlip : public Module::UIBtnBase {
    LAMPLIT_OBJECT(MenuSlip, (UIBtnBase), lamp, burning, paper, litPaper, cord, glow)

public:
    static constexpr bool bindsByName = true;
    Engine::Ref<Engine::RectTransform> lamp, paper, cord;
    Engine::Ref<Engine::CanvasGroup> burning, litPaper, glow;  // what only the lit one shows

    bool isLit() const { return lit; }
    void isLit(bool value) { lit = value; }
    void Push(float speed) { swing += speed; }  // degrees a second

    void OnEnabled() override;
    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnChildUpdate() override;

private:
    void Hang();
    bool lit = false;
    float light = 0, angle = 0, swing = 0;
};
