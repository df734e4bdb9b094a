#pragma once

#include "engine/object/Describe.h"
#include "framework/ui/UI3DShow.h"
#include "game/flow/BattleTypes.h"

enum class PutToBagStyle { PutToBag, BackToHud };  // there is something to take; it is only looked at
LAMPLIT_ENUM(PutToBagStyle, PutToBag, BackToHud)

// What the pick-up popup (BagInteractiveUI) can show: a model, what is written about it, and one button.
class IBag : public virtual ITextObject, public virtual IModelObject {
public:
    virtual PutToBagStyle buttonStyle() const = 0;
    virtual void OnButtonPutToBag() = 0;  // takes it, and leaves the popup
};
