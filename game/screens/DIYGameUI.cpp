#include "game/screens/DIYGameUI.h"

#include <algorithm>
#include <cmath>

#include "engine/time/Tween.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "game/flow/AboveFlow.h"

void DIYGameUI::OnChildStart() {
    up->AddPointDown({this, &DIYGameUI::OnUp});
    down->AddPointDown({this, &DIYGameUI::OnDown});
    left->AddPointDown({this, &DIYGameUI::OnLeft});
    right->AddPointDown({this, &DIYGameUI::OnRight});
    up->AddPointing({this, &DIYGameUI::OnPointUp});
    down->AddPointing({this, &DIYGameUI::OnPointDown});
    left->AddPointing({this, &DIYGameUI::OnPointLeft});
    right->AddPointing({this, &DIYGameUI::OnPointRight});
    back->AddListener({this, &DIYGameUI::OnBack});
    reset->AddListener({this, &DIYGameUI::OnResetValue});
    save->AddListener({this, &DIYGameUI::Save});
    unSelect->AddListener({this, &DIYGameUI::OnUnSelect});
    scaleSlide->changed.Add({this, &DIYGameUI::OnScaleSlide});
    alphaSlide->changed.Add({this, &DIYGameUI::OnAlphaSlide});
    drop->AddListener({this, &DIYGameUI::OnDrop});
    for (auto& item : write) item->onBeginDrag.Add({this, &DIYGameUI::OnSelect});
    unfolded = dropPannle->localPosition().y;
}

void DIYGameUI::Refresh(const Args& args) {
    bg->color.a = args.empty() ? 1 : args[0].As<float>();
    ShowItems();
    ShowValues();
}

void DIYGameUI::ShowItems() {
    isForTouch = PlayerInputCtrl::byTouch();
    for (auto& item : write) {
        item->sceneObject().SetActive(item->isThere());
        item->ResetValue();
    }
    chiYao->SetActive(AboveFlow::completeTeaching(TeachingName::HealTeaching));
}

void DIYGameUI::OnFrame() {
    UIViewBase::OnFrame();
    if (isForTouch == PlayerInputCtrl::byTouch()) return;
    OnUnSelect();
    ShowItems();
}

void DIYGameUI::OnSelect(const Ref<UILocationWrite>& item) {
    if (currentWrite) currentWrite->Light(false);
    currentWrite = item.As<GameUISettingButton>();
    ShowValues();
}

void DIYGameUI::OnUnSelect() {
    if (!currentWrite) return;
    currentWrite->Light(false);
    currentWrite = nullptr;
    ShowValues();
}

void DIYGameUI::ShowValues() {
    float scale = currentWrite ? currentWrite->transform().localScale().x : 1;
    float alpha = currentWrite ? currentWrite->canvasGroup->alpha : 1;
    scaleSlide->value(scale);
    alphaSlide->value(alpha);
}

static std::string Percent(float value) {
    return std::to_string(std::lround(value * 100)) + "%";
}

void DIYGameUI::OnScaleSlide(float value) {
    scalePercent->text = Percent(value);
    if (!currentWrite) return;
    currentWrite->transform().localScale(Vector3::one * value);
    for (auto& bound : currentWrite->bindingTar) bound->transform().localScale(Vector3::one * value);
}

void DIYGameUI::OnAlphaSlide(float value) {
    alphaPercent->text = Percent(value);
    if (!currentWrite) return;
    currentWrite->canvasGroup->alpha = value;
    for (auto& bound : currentWrite->bindingTar) bound->canvasGroup->alpha = value;
}

void DIYGameUI::Nudge(Vector2 way) {
    if (!currentWrite) return;
    auto item = currentWrite;
    const Vector3& now = item->transform().localPosition();
    Vector2 from{now.x, now.y}, to = from + way;
    item->OnBeginDragItem(from);
    item->OnDraggItem(to, true);
    item->OnEndDraggItem(to);
}

void DIYGameUI::Glide(Vector2 direction, float time) {
    if (time > 1) Nudge(direction * (moveSpeed * TimeHelper::deltaTime()));
}

void DIYGameUI::OnDrop(bool on) {
    Tweens::Kill(*this);
    Vector3 place = dropPannle->localPosition();
    place.y = unfolded + (on ? 0 : dropPannle->rect().height);
    Tweens::MoveLocal(*dropPannle, place, 0.3f).Unscaled().Id(*this).With(*this).OnComplete([this, on] {
        drop->sceneObject().children().at(0)->transform().localEulerAngles({0, 0, on ? 0.0f : 180.0f});
        if (on) ShowValues();
    });
}

void DIYGameUI::Save() {
    for (auto& item : write)
        if (item->isThere()) item->Save();
    CommonPopup::Popup(Language::GetContent("810"), Language::GetContent("811"), {},
                       {{Callback<>(this, &DIYGameUI::Leave), Language::GetContent(CommonPopup::ok)}});
}

void DIYGameUI::OnBack() {
    if (std::any_of(write.begin(), write.end(), [](auto& item) { return item->isChanged; }))
        CommonPopup::Confirm("807", Callback<>(this, &DIYGameUI::Leave));
    else
        Leave();
}

void DIYGameUI::Leave() {
    UIViewBase::OnExit({});
    ResetValue();
}

void DIYGameUI::ResetValue() {
    OnUnSelect();
    for (auto& item : write) item->ResetValue();
}

void DIYGameUI::OnResetValue() {
    CommonPopup::Confirm("809", Callback<>(this, &DIYGameUI::Reset));
}

void DIYGameUI::Reset() {
    for (auto& item : write) item->ResetDefault();
    ReloadUI();
}
