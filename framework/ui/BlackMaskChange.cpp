#include "framework/ui/BlackMaskChange.h"

#include "framework/core/objects/ExtendObjects.h"
#include "framework/core/values/RandomHelper.h"
#include "framework/core/waits/Async.h"
#include "framework/ui/Language.h"

namespace Module {

void BlackMaskChange::OnCreated() {
    Instance = Ref<BlackMaskChange>(this);
    text->color.a = 0;
    sceneObject().SetActive(false);
}

void BlackMaskChange::Open(float time, bool) {
    Cover(0);
    Fade(1, time);
}

void BlackMaskChange::Close(float time) {
    ClearText();
    if (time > 0) {
        maskImage->color.a = 1;
        Fade(0, time);
    } else {
        if (fade) fade->Kill();
        maskImage->color.a = 0;
        sceneObject().SetActive(false);
    }
}

void BlackMaskChange::Resurrection(float time) {
    Cover(1);
    Fade(0, time).SetEase(resurrectionCurve);
}

void BlackMaskChange::Black() {
    Cover(1);
}

void BlackMaskChange::Cover(float alpha) {
    if (fade) fade->Kill();
    ClearText();
    maskImage->color.a = alpha;
    sceneObject().SetActive(true);
    if (auto* parent = transform().parent()) transform().siblingIndex(parent->childCount() - 1);
}

Tween& BlackMaskChange::Fade(float alpha, float time) {
    if (fade) fade->Kill();
    auto& tween = ExtendUtil::FadeTo(*maskImage, alpha, time);
    fade = tween;
    return tween.Unscaled().With(*this).OnComplete([this, alpha] {
        if (auto action = std::exchange(onComplete, nullptr)) action();
        if (!alpha) sceneObject().SetActive(false);
    });
}

void BlackMaskChange::ClearText() {
    Async::StopAsync(this);  // the end of the line before is none of the next one's
    for (auto& tween : {tweener1, tweener2})
        if (tween) tween->Kill();
    text->text.clear();
    text->sceneObject().SetActive(true);
}

void BlackMaskChange::ShowText(const std::string& line) {
    Type(line, false);
}

void BlackMaskChange::ShowText() {
    Type(DeathLine(), true);
}

std::string BlackMaskChange::DeathLine() {
    if (!Instance || Instance->deathLabel.empty()) return "";
    auto& last = Instance->lastDeath;
    last = RandomHelper::Random(Instance->deathLabel, [&](auto& line) { return line != last; });
    return Language::GetContent(last);
}

void BlackMaskChange::Type(const std::string& line, bool unscaled) {
    ClearText();
    text->text = line;
    text->visibleCount = 0;
    FadeText(1).Unscaled(unscaled);
    auto type = [this](float part, bool) { text->visibleCount = int(part * float(text->characterCount())); };
    tweener2 = Tweens::Start(1.5f, type).SetEase(Ease::Linear).Unscaled(unscaled).With(*this);
    HideText();
}

void BlackMaskChange::ShowEndText() {
    ClearText();
    text->text = Language::GetContent(endText);
    text->visibleCount = -1;
    FadeText(1);
    HideText();
}

Tween& BlackMaskChange::FadeText(float alpha) {
    auto& tween = ExtendUtil::FadeTo(*text, alpha, 0.5f);
    tweener1 = tween;
    return tween;
}

Method BlackMaskChange::HideText() {
    co_await Async::WaitforSeconds(3.5f, this);
    FadeText(0).OnComplete([this] {
        text->text.clear();
        text->sceneObject().SetActive(false);
    });
}

}  // namespace Module
