#pragma once

#include "engine/object/Callback.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "framework/core/values/Flags.h"

namespace Module {
using namespace Engine;

LAMPLIT_DEFINE_FLAGS(UILocationFlag, Position, Scale, Alpha)

// Where the player put one control of a screen, how large and how clear.
struct UILocation {
    UILocation() = default;
    UILocation(std::string uiName, std::string itemName, const std::string& key);  // from its stored text
    UILocation(std::string uiName, std::string itemName, Vector2 position, float scale, float alpha);

    std::string uiName, itemName;
    Vector3 position;
    float scale = 1, alpha = 1;
    bool hasKey = false;  // else these are no real values

    void Set(Vector2 position, float scale, float alpha);  // and stores it
    void Delete() const;
    std::string ToString() const;  // "-412.5_130_1.2_0.8"

private:
    std::string Entry() const { return uiName + "_" + itemName; }
};

// A screen whose controls the player may move. The battle screen and its editor give the same name, and
// another one for other hands.
class ILocaltionReadingUI {
public:
    virtual ~ILocaltionReadingUI() = default;
    virtual std::string uiName() const = 0;
};
class ILocationSettingUI : public ILocaltionReadingUI {
public:
    // Where controls may go, as local positions: from its lower left corner, with its middle at 0, 0.
    virtual Rect uiRect() const = 0;
};

// On a control of the screen: stands where the player put it.
class UILocationRead : public Component {
    LAMPLIT_OBJECT(UILocationRead, (Component), flag)

public:
    UILocationFlag flag = UILocationFlag(7);
    virtual void ResetValue();
    void OnCreated() override;
    void OnEnabled() override { ResetValue(); }

protected:
    bool isMovable() const { return bool(screen); }
    UILocation Stored() const;

private:
    Ref<ILocaltionReadingUI> screen;
    std::string itemName;
    Ref<CanvasGroup> canvasGroup;
};

// On its copy in the editor: follows the finger. Both have the same object name.
class UILocationWrite : public Component, public IPrepareDrag, public IDrag, public IEndDrag {
    LAMPLIT_OBJECT(UILocationWrite, (Component), flag, canvasGroup, bindingTar)

public:
    UILocationFlag flag = UILocationFlag(7);
    Ref<CanvasGroup> canvasGroup;
    std::vector<Ref<UILocationWrite>> bindingTar;  // go where this one goes
    Event<const Ref<UILocationWrite>&> onBeginDrag, onDrag, onEndDrag;
    bool isChanged = false;  // moved since it was saved or reset

    virtual void ResetValue();  // to what is stored, else as designed
    void Save();
    void ResetDefault();  // forgets what is stored

    virtual void OnBeginDragItem(Vector2 eventData) { onBeginDrag(Ref<UILocationWrite>(this)); }
    virtual void OnDraggItem(Vector2 eventData, bool isBtnMove);  // by a button: to this place
    virtual void OnEndDraggItem(Vector2 eventData) { onEndDrag(Ref<UILocationWrite>(this)); }

    void OnCreated() override;
    void OnEnabled() override { ResetValue(); }
    void OnStart() override { Save(); }
    void OnPrepareDrag(PointerEvent& event) override { OnBeginDragItem(event.position); }
    void OnDrag(PointerEvent& event) override { OnDraggItem(event.position, false); }
    void OnEndDrag(PointerEvent& event) override { OnEndDraggItem(event.position); }

private:
    void Move(Vector2 to, bool isBtnMove);
    UILocation Now() const;

    std::string uiName() const { return screen ? screen->uiName() : ""; }

    Ref<ILocationSettingUI> screen;
    std::string itemName;
    Rect uiRec;
    UILocation resetValue;  // as designed
};

}  // namespace Module
