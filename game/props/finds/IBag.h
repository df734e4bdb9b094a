#pragma once

#include "engine/object/Describe.h"
#include "framework/core/objects/Targets.h"
#include "framework/ui/UI3DShow.h"
#include "game/flow/BattleTypes.h"

class PropEntity;

LAMPLIT_DEFINE_ENUM(PutToBagStyle, PutToBag, BackToHud)  // there is something to take; it is only looked at

// What the pick-up popup (BagInteractiveUI) can show: a model, what is written about it, and a button.
class IBag : public virtual ITextObject, public virtual IModelObject {
public:
    virtual PutToBagStyle buttonStyle() const = 0;
    virtual void OnButtonPutToBag() = 0;  // takes it, if it can be taken, and leaves the popup

protected:
    static void BackToHud();                           // the battle screen comes back, and the popup goes
    static void Explain(const Ref<PropEntity>& item);  // what it is good for, when it is such an item
};
