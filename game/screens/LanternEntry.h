#pragma once

#include "engine/ui/Canvas.h"
#include "framework/ui/UIBtnBase.h"

// A paper that hangs from the beam and leads somewhere.
class LanternEntry : public Module::UIBtnBase {
    LAMPLIT_OBJECT(LanternEntry, (UIBtnBase), redPoint, lock, effect, icon)

public:
    static constexpr bool bindsByName = true;
    Engine::Ref<Engine::SceneObject> redPoint;  // something can be done there right now
    Engine::Ref<Engine::SceneObject> lock;      // not known yet: pressed, it says what opens it
    Engine::Ref<Engine::SceneObject> effect;    // its lamp, while it can be used
    Engine::Ref<Engine::CanvasGroup> icon;      // pale until then

    void Show(bool isUnlocked, bool isNew) {
        lock->SetActive(!isUnlocked);
        effect->SetActive(isUnlocked);
        redPoint->SetActive(isUnlocked && isNew);
        icon->alpha = isUnlocked ? 1 : 0.25f;
    }
};
