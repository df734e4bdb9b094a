#include "game/props/finds/Drop.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/values/RandomHelper.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/AudioManager.h"
#include "framework/kit/EffectPlay.h"
#include "framework/ui/Language.h"
#include "game/data/DataMgr.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"
#include "game/progression/AboveProgression.h"
#include "game/progression/Commercialize.h"
#include "game/progression/MoneyInfo.h"
#include "game/props/finds/DropBag.h"
#include "game/props/finds/DropCtrl.h"

using Project::Data::DropData;

Drop::Drop(int id) {
    if (id == 0 || id == 1) return;
    auto row = DataMgr::Instance().GetSqlService<DropData>().WhereID(id);
    if (!row) {
        Log::Error(id, "没有掉落物,请检查表");
        return;
    }
    auto numbers = [](const std::string& list) {
        return ExtendUtil::ToIntList(ExtendUtil::Split(list, '_'));
    };
    auto rewards = numbers(row->rewardID), least = numbers(row->min), most = numbers(row->max);
    auto weights = ExtendUtil::ToFloatArray(row->weight, '_');
    if (rewards.size() != weights.size() || least.size() != weights.size() || most.size() != weights.size()) {
        Log::Error("DropData ", id, ": its lists are not equally long");
        return;
    }
    int chosen = RandomHelper::RandomWeight(weights);
    if (chosen < 0) return;
    dbData = *row;
    reward = Commercialize::GetReward(rewards[chosen]);
    count = Engine::Random::Range(least[chosen], most[chosen] + 1);
}

void Drop::GetDropBag(const Vector3& place, const std::vector<std::string>& keys, Answer answer) {
    GetDropBag(1 + (Player::player ? Player::player->playerAtt.SoulDropRate.value() : 0.0f), place, keys,
               std::move(answer));
}

void Drop::GetDropBag(float times, const Vector3& place, const std::vector<std::string>& keys,
                      Answer answer) {
    auto kept = BattleController::GetCtrl<DropCtrl>();
    if (kept) kept->Forget(*this);
    if (!dbData || !reward || (earned.empty() && RandomHelper::RandomValue(dbData->noDropRate))) return;
    match = keys;
    plus = times;
    if (reward.As<SoulInfo>()) {
        if (AboveProgression::isDoubleGetBySoul()) count *= 2;
        if (Player::player) AudioManager::Play("Souls", Player::player->transform());
        StartFly(std::min(int(GetReward() + GetEarned()), 10), place);
        return;
    }
    if (kept && dbData->saveData == 1) kept->Expect(Ref<Drop>(this), place);
    AssetLoad::LoadSceneObject<DropBag>("Props/DropBag.prefab", {},
                                        [=, self = Pin<Drop>(this)](const Ref<DropBag>& bag) {
                                            if (!bag) return;
                                            bag->transform().position(place);
                                            bag->SetDrop(self);
                                            if (answer) answer(bag);
                                        });
}

Method Drop::StartFly(int count, Vector3 from) {
    for (int i = 0; i < count && Player::player; i++) {
        EffectPlay::Play("Linghun", from, {}, [from](const Ref<EffectBase>& soul) {
            auto flying = soul.As<LingHunEffect>();
            if (flying && Player::player) flying->StartPlay(from, Player::player->transform());
        });
        co_await Async::WaitforSeconds(0.1f);
    }
}

Pin<LineTrack> LingHunEffect::GetLineTrack(const Vector3& origin, const Transform& target) {
    static Dice dice{7};
    auto hump = [](float low, float high) { return XYZOffset::GetMountine(dice.Roll(low, high), 0.4f, 1); };
    auto track = MoveEffect::GetLineTrack(origin, target);
    track->offset = XYZOffset{hump(minheight.x, maxHeight.x), hump(minheight.y, maxHeight.y), {}};
    return track;
}

float Drop::GetReward() {
    if (auto item = reward.As<PropEntity>())
        return item->GetReward(plus * float(count), 0, match, RewardFlag::NoAudio);
    return reward ? reward->GetReward(plus * float(count), RewardFlag::NoAudio) : 0;
}

// Each is told by its own reason.
float Drop::GetEarned() const {
    auto souls = reward.As<PropEntity>();
    float sum = 0;
    for (auto& [part, reason] : earned) {
        float more = std::round(part * plus * float(count));
        if (more < 1) continue;
        EventCenter::Dispatch(Events::DropSoul, Pin<Sprite>(), more);
        sum += souls->GetReward(more, RewardFlag::NoAudio | RewardFlag::NoPiaoZi);
        souls->GetIcon("Normal", [souls, more, reason](const Pin<Sprite>& icon) {
            if (icon && souls)
                EventCenter::Dispatch(Events::DropProps, icon, more,
                                      souls->Tint(Language::GetContent(reason)));
        });
    }
    return sum;
}

void Drop::OnButtonPutToBag() {
    BackToHud();
    if (auto item = reward.As<PropEntity>()) Explain(item);
}

std::string Drop::GetText(const std::string& type) {
    return reward ? reward->GetText(type) : "";
}
std::string Drop::modelName() const {
    auto item = reward.As<PropEntity>();
    return item ? item->modelName() : "";
}
void Drop::GetModel(std::function<void(const Ref<SceneObject>&)> callback) {
    auto item = reward.As<PropEntity>();
    item ? item->GetModel(std::move(callback)) : callback({});
}
