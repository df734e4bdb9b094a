#include "game/lessons/TeachingMaskUI.h"

#include "engine/time/Tween.h"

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
    Tweens::To<float>([this] { return maskImage->color.a; },
                      [this](float value) { maskImage->color.a = value; }, std::clamp(alpha, 0.0f, 1.0f),
                      0.2f)
        .Unscaled()
        .With(*this)
        .Id(*this);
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
