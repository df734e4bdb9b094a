#pragma once

#include "engine/ui/Image.h"
#include "game/flow/BattleTypes.h"

// Stands over the nearest lantern while it is in view and close: smaller with the distance, gone behind
// walls.
class ToolsStandIcon : public Component {
    LAMPLIT_OBJECT(ToolsStandIcon, (Component), image, distance, maxScale, minScale)

public:
    static constexpr bool bindsByName = true;
    static constexpr int stepOrder = 10;  // after the eyes have moved

    Ref<Image> image;
    float distance = 10;                                                // metres
    Vector3 maxScale{0.75f, 0.75f, 0.75f}, minScale{0.5f, 0.5f, 0.5f};  // at it, and so far away
    Ref<Transform> toolsstandTrans;
    bool isShow = false;

    void Init();
    void ShowIcon(const Ref<Transform>& trans, const Pin<Sprite>& sprite);
    void HideIcon();
    void OnAfterFrame() override;

private:
    bool IsHidden(const Vector3& eye) const;
    bool IsWhole(Vector2 at) const;
};
