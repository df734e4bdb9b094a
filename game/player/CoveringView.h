#pragma once

#include "framework/ui/UIViewBase.h"

// A screen that covers the world, which is not drawn meanwhile.
class CoveringView : public Module::UIViewBase {
    LAMPLIT_OBJECT(CoveringView, (Module::UIViewBase))

public:
    void OnOpenStart() override;
    void OnCloseStart() override;
};

// And the battle stands still.
class PausingView : public CoveringView {
    LAMPLIT_OBJECT(PausingView, (CoveringView))

public:
    void OnOpenStart() override;
    void OnCloseStart() override;
};
