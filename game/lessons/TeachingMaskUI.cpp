#include "game/lessons/TeachingMaskUI.h"

#include "engine/math/Scalar.h"
#include "framework/core/objects/ExtendObjects.h"

void TeachingMaskUI::OnCreated() {
    Instance = Ref<TeachingMaskUI>(this);
    CloseMask();
}

void TeachingMaskUI::OpenMask(bool takesTouches) {
    sceneObject().SetActive(true);
    maskImage->touchable = takesTouches;
}

void TeachingMaskUI::CloseMask() {
    Tweens::Kill(*this);
    ClearAction();
    maskImage->color.a = 0;
    sceneObject().SetActive(false);
}

void TeachingMaskUI::SetAlpha(float alpha) {
    Tweens::Kill(*this);
    ExtendUtil::FadeTo(*maskImage, Clamp01(alpha), 0.2f).Unscaled().Id(*this);
}

void TeachingMaskUI::AddClickAction(Callback<> action, const Ref<RectTransform>& where) {
    clickRt.Add(std::move(action));
    rect = where;
}

void TeachingMaskUI::ClearAction() {
    clickRt.Clear();
    rect = nullptr;
}

void TeachingMaskUI::OnPointerClick(PointerEvent& event) {
    if (InRect(event.position)) clickRt();
}
