#include "game/growth/artifacts/FaqiPlayer.h"

#include "engine/time/Tween.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/values/ExtendUtil.h"

void FaqiPlayer::OnCreated() {
    for (auto& part : sceneObject().children()) {
        Transform& place = part->transform();
        parts.push_back({part, {place.localPosition(), place.localRotation(), place.localScale()}});
    }
}

void FaqiPlayer::LoadFaqiModel(const Ref<FaqiItem>& item, int slot) {
    std::string model = item ? item->faqiData.model : "";
    auto& shown = CachedFaqiObj[size_t(slot)];
    if (shown.model == model) return;
    if (shown.object) AssetLoad::Destroy(*shown.object);
    shown = {model, {}};
    if (!item) return;
    auto arrived = [=, self = Ref<FaqiPlayer>(this),
                    offset = item->faqiData.offset](const Ref<SceneObject>& object) {
        if (!self || !object) return;
        auto& shown = self->CachedFaqiObj[size_t(slot)];
        if (shown.model != model || shown.object) return AssetLoad::Destroy(*object);  // another since
        shown.object = object;
        self->Place(*object, offset, slot);
    };
    AssetLoad::Instantiate("Props/Watch/" + model + ".prefab",
                           Ref<Transform>(faqiPointList.at(size_t(slot))->transform()), arrived);
}

void FaqiPlayer::Place(SceneObject& object, const std::string& offset, int slot) {
    auto places = ExtendUtil::Split(offset, '|');
    if (size_t(slot) >= places.size()) return;
    std::array<float, 6> numbers{};
    auto texts = ExtendUtil::Split(places[size_t(slot)], '_');
    for (size_t i = 0; i < std::min(texts.size(), numbers.size()); i++)
        numbers[i] = ExtendUtil::ToFloat(texts[i]);
    object.transform().localPosition({numbers[0], numbers[1], numbers[2]});
    object.transform().localRotation(Quaternion::Euler({numbers[3], numbers[4], numbers[5]}));
}

// The others shrink where they are: they would leave the round screen if the eye came nearer.
void FaqiPlayer::ChangeAnim(int view, bool animation) {
    float time = animation ? tweenTime : 0;
    Tweens::Kill(*this);
    auto start = [this](Tween& tween) { tween.Unscaled().SetEase(Ease::InOutCubic).Id(*this); };
    start(Tweens::RotateLocal(transform(), {}, time));
    for (auto& [part, all] : parts) {
        bool isNear = view > 0 && part == faqiPointList.at(size_t(view - 1));
        Pose pose = isNear ? Pose{{}, {}, {0.92f, 0.92f, 0.92f}}
                           : Pose{all.position, all.rotation, all.scale * float(view == 0)};
        start(Tweens::MoveLocal(part->transform(), pose.position, time));
        start(Tweens::RotateLocal(part->transform(), pose.rotation, time));
        start(Tweens::Scale(part->transform(), pose.scale, time));
    }
}
