/*
 * Runs a bundle from the player's request to the saved grant. GetReward with a callback decides
 * whether the bundle can be had, must wait or is free; Pay then holds the game still and asks the
 * Iap, whose answer leads to Grant or to PayFailTips. The GetReward that takes a count only hands
 * out the lines and neither asks nor records. An order is written by KeepStart when it is placed
 * and closed by KeepEnd inside the grant. All bundles share nextAds, so an advertisement asked for
 * by one delays those of the others.
 */
#include "game/progression/RewardBag.h"

#include <cmath>

#include "engine/time/Time.h"
#include "framework/core/events/Announce.h"
#include "framework/core/loading/Loading.h"
#include "framework/core/loading/SpriteLoader.h"
#include "framework/core/run/Above.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Answered.h"
#include "framework/core/waits/Async.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/UICommpont.h"
#include "framework/ui/UIController.h"
#include "framework/ui/UILoading.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveTables.h"
#include "game/flow/BattleController.h"
#include "game/progression/Commercialize.h"
#include "game/progression/GameService.h"
#include "game/progression/UnfinishedGrant.h"

using Project::Data::AdsSaveData;
using Project::Data::IapSaveData;

// The first spaces advertisements, the second limits a Standstill. Within RewardBag the method
// secondsToWait hides this constant.
static constexpr float secondsBetweenAds = 15, secondsToWait = 30;

namespace {

// What waits while a bundle is asked for: the player's touches, the level, and the sounds that an
// advertisement would talk over.
class Standstill : public Object {
public:
    const char* ClassName() const override { return "Standstill"; }

    // Quiet while there is something to say.
    Standstill(std::string key, IapRewardFlag flag, const std::string& text)
        : key(std::move(key)), flag(flag), text(text), quiet(!text.empty()) {}

    void Begin() {
        // Whatever Begin holds under this key, End must release under the same key and the same
        // flags.
        if (!Has(flag, IapRewardFlag::NoLoading)) UICommpont::FreezeUI(key, !quiet);
        if (!Has(flag, IapRewardFlag::NoPause)) BattleController::Pause(key);
        if (quiet) Above::pauseSounds();
        if (quiet) Loading::Open(UILoading::uiLoading, key, {Language::GetContent(text)});
        EndLater();
    }
    void End() {
        // Stops the timer that EndLater started, so it can't fire after an answer.
        Async::StopAsync(this);
        // Both the timer and the answer call End; the second call must not release anything again.
        if (std::exchange(isOver, true)) return;
        if (!Has(flag, IapRewardFlag::NoLoading)) UICommpont::UnFreezeUI(key);
        if (!Has(flag, IapRewardFlag::NoPause)) BattleController::Continue(key);
        if (quiet) Loading::Close(UILoading::uiLoading, key);
        // If the game is paused for another reason, the sounds stay off.
        if (quiet && !TimeHelper::isPause()) Above::resumeSounds();
    }
    // Nobody waits longer for something that never answers.
    void Extend() {
        // The wait starts over: extended after 20 seconds, it lasts until 50 instead of 30.
        Async::StopAsync(this);
        if (!isOver) EndLater();
    }

private:
    Method EndLater() {
        // Waiting under this object's name is what lets StopAsync cancel it. Real time is used
        // because the level may be paused meanwhile.
        co_await Async::WaitforSecondsRealTime(secondsToWait, this);
        End();
    }

    const std::string key;
    const IapRewardFlag flag;
    const std::string text;
    const bool quiet;
    bool isOver = false;
};

}  // namespace

static std::vector<Pin<RewardContent>> Lines(const Project::Data::IapSqlData& row) {
    auto ids = ExtendUtil::Split(row.rewardID, '_'), counts = ExtendUtil::Split(row.rewardCount, '_');
    std::vector<Pin<RewardContent>> lines;
    for (size_t i = 0; i < ids.size(); i++) {
        // The two lists are paired by position. A missing count is 0: "7_8" with "3" gives 3 of 7
        // and 0 of 8.
        int count = i < counts.size() ? ExtendUtil::ToInt(counts[i]) : 0;
        lines.push_back(Commercialize::GetRewardContent(ExtendUtil::ToInt(ids[i]), float(count)));
    }
    return lines;
}

RewardBag::RewardBag(const Ref<Iap>& iap, const Project::Data::IapSqlData& row)
    : iap(iap), content(Lines(row)) {}
RewardBag::~RewardBag() = default;

std::string RewardBag::payCountKey() const {
    return "IapPayCount" + std::to_string(dbData().ID);
}

int RewardBag::payCount() const {
    return LocalFileMgr::GetInt(payCountKey());
}

int RewardBag::stationCode() const {
    // Only what is sold for money has a limit, and a maxPay of 0 means none. With a maxPay of 2
    // the code is 1 from the second purchase on.
    if (auto currency = Ref<Iap>(iap).As<Currency>())
        if (int most = currency->row.maxPay; most > 0 && payCount() >= most) return 1;
    // The first line that can't be had decides for the whole bundle; the state of the Iap is asked
    // last.
    for (auto& line : content)
        if (int code = line->stationCode()) return code;
    return iapState() == IapState::Normal ? 0 : -1;
}

int RewardBag::secondsToWait() {
    if (GameService::ContainService(ServiceType::NoAds)) return 0;
    // Rounded up, so the countdown shows 1 for the last 0.2 seconds and reaches 0 only when the
    // time has come.
    return int(std::ceil(std::max(nextAds - Time::unscaledSinceStart(), 0.0)));
}

std::string RewardBag::GetText(const std::string& type) {
    auto& row = dbData();
    // The row's own text goes first. Without it, a title, description or count is taken from the
    // content, which works only for a bundle of exactly one line.
    std::string own = type == "Title" ? row.title : type == "Des" ? row.des : "";
    if (!own.empty()) return Language::GetContent(own);
    if (type == "GetDes" && !row.getDes.empty()) {
        Args counts;
        // The counts fill the places of the text in the order of the lines.
        for (auto& line : content) counts.emplace_back(line->finalCount);
        return ExtendUtil::Format(Language::GetContent(row.getDes), counts);
    }
    if (type == "Title" || type == "Des" || type == "rewardCount") {
        if (content.size() != 1) {
            GameDebug::LogError("IapData", row.ID, "奖励数量", content.size(), ",无法获取文本");
            return "";
        }
        return type == "rewardCount" ? "×" + Value(content[0]->finalCount).ToString()
                                     : content[0]->GetText(type);
    }
    std::string all;
    // Other kinds of text are joined from all lines, with a comma between them but none in front.
    for (auto& line : content) all += (all.empty() ? "" : ",") + line->GetText(type);
    return all;
}

void RewardBag::GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) {
    auto& row = dbData();
    // The row's icon goes first, then that of a single line. Otherwise an error is logged and the
    // callback is never called.
    if (!row.icon.empty())
        SpriteLoader::LoadIcon(row.icon + LitEnding(type), std::move(callback), true);
    else if (content.size() == 1)
        content[0]->GetIcon(type, std::move(callback));
    else
        GameDebug::LogError("IapData", row.ID, "奖励数量", content.size(), ",无法获取图标");
}

float RewardBag::GetReward(float count, RewardFlag flag) {
    // One that fails doesn't take the others from the player.
    for (auto& line : content) Guarded("a line of a bundle", [&] { line->GetReward(count, flag); });
    // This is the count that was asked for, even if a line failed or gave another amount.
    return count;
}

// What was asked for too soon begins when its time has come, unless the player doesn't want to wait.
static Method Postpone(Pin<RewardBag> bag, Iap::Answer callback, IapRewardFlag flag) {
    // Made anew at each call, because the seconds left change while the popup is open.
    auto text = [] { return ExtendUtil::Format(Language::GetContent("3312"), {RewardBag::secondsToWait()}); };
    Answered refused;
    CommonPopup::Popup(Language::GetContent(CommonPopup::notice), text(), {},
                       {{refused, Language::GetContent(CommonPopup::notNow)}});
    // Losing the popup in another way counts as a refusal too.
    CommonPopup::onLost = refused;
    while (!refused && RewardBag::secondsToWait() > 0) {
        CommonPopup::UpdateContent(text());
        co_await Async::WaitforSecondsRealTime(0.2f);
    }
    // After a refusal the callback isn't called.
    if (refused) co_return;
    CommonPopup::Close();
    // Goes through all checks again, since the state of the bundle may have changed during the
    // wait.
    bag->GetReward(callback, flag);
}

static RewardFlag LineFlags(IapRewardFlag flag) {
    // The two flag types are separate, so each flag is carried over by name. Those that concern
    // only the asking, such as Free or NoPause, are left behind.
    RewardFlag lines = RewardFlag::None;
    for (auto& [given, passed] : {std::pair{IapRewardFlag::NoAudio, RewardFlag::NoAudio},
                                  {IapRewardFlag::NoRecord, RewardFlag::NoRecord},
                                  {IapRewardFlag::NoPiaoZi, RewardFlag::NoPiaoZi},
                                  {IapRewardFlag::NoDouble, RewardFlag::NoDouble}})
        if (Has(flag, given)) lines = lines | passed;
    return lines;
}

static void KeepStart(const RewardBag& bag, const IapResult& result) {
    auto& data = DataMgr::Instance();
    if (auto currency = Ref<Iap>(bag.iap).As<Currency>()) {
        // Without an order number KeepEnd couldn't find the row again.
        if (result.orderId.empty()) return;
        IapSaveData row;
        row.iapId = bag.dbData().ID, row.orderId = result.orderId, row.sku = currency->sku();
        data.GetSqlService<IapSaveData>().Insert(row);
    } else if (!result.skipConsume) {
        auto& shown = data.GetSqlService<AdsSaveData>();
        // The table serves as a single counter, so whichever row is there is the right one.
        if (auto row = shown.Where([](auto&) { return true; })) {
            row->Count++;
            shown.Update(*row);
        } else {
            shown.Insert(AdsSaveData());
        }
    }
}

static void KeepEnd(const IapResult& result) {
    auto& orders = DataMgr::Instance().GetSqlService<IapSaveData>();
    auto row = orders.Where([&](auto& one) { return one.orderId == result.orderId; });
    // An advertisement has no row among the orders and ends here.
    if (result.orderId.empty() || !row) return;
    row->station = 1, row->plantOrder = result.plantOrder;
    orders.Update(*row);
}

void RewardBag::GetReward(Iap::Answer callback, IapRewardFlag flag) {
    // Holds the bundle until this call is over, whatever the callback lets go of.
    Pin<RewardBag> stays(this);
    auto result = New<IapResult>(Ref<RewardBag>(this));
    auto answer = [&](IapResultMessage message) {
        result->result = message;
        if (callback) callback(result);
    };
    // Only negative codes stop the request here; a positive one, such as 1 for the purchase limit,
    // doesn't.
    bool notNow =
        std::any_of(content.begin(), content.end(), [](auto& one) { return one->stationCode() < 0; });
    if (notNow && iapState() != IapState::Invalid) {
        CommonPopup::Ask("3300");
        return answer(IapResultMessage::Fail);
    }
    bool isFree = Has(flag, IapRewardFlag::Free) || NoAdsService::CanIgnoreAds(iap);
    if (isAds() && !isFree && iap->CanPay()) {
        // Postpone takes over the callback and comes back through this method when the time is up.
        if (Time::unscaledSinceStart() < nextAds) return void(Postpone(stays, callback, flag));
        // Set before the advertisement is shown, so a failed one counts too. Asked for at 100
        // seconds, it makes the next one wait until 115.
        nextAds = Time::unscaledSinceStart() + secondsBetweenAds;
    }
    if (iapState() == IapState::Skip) {
        // Hands out the lines directly, not through Grant: the pay count, the orders and
        // UnfinishedGrant stay as they are. Of the flags only NoAudio is kept.
        GetReward(product, LineFlags(flag & IapRewardFlag::NoAudio));
        return answer(IapResultMessage::Success);
    }
    if (iapState() != IapState::Normal) return answer(IapResultMessage::Fail);
    if (isFree || iap->CanPay()) return Pay(result, callback, flag, isFree);
    answer(IapResultMessage::Fail);
    PayFailTips(this);
}

void RewardBag::Pay(const Pin<IapResult>& result, const Iap::Answer& callback, IapRewardFlag flag,
                    bool isFree) {
    // A free bundle has no text, so the Standstill opens no loading screen and leaves the sounds
    // on.
    auto standstill = New<Standstill>("Iap" + std::to_string(dbData().ID), flag,
                                      isFree    ? ""
                                      : isAds() ? "3311"
                                                : "3313");
    standstill->Begin();
    // Once the advertisement or the shop is reported as shown, the wait starts over.
    result->onShown = [standstill] { standstill->Extend(); };
    // Holds the bundle and the result until the Iap answers. An answer that comes after the
    // Standstill gave up is still granted, since End merely does nothing the second time. The
    // callback runs last, when the reward is given and the game goes on.
    auto complete = [=, self = Pin<RewardBag>(this)](const Pin<IapResult>&) {
        if (result->isSuccess())
            self->Grant(*result, flag);
        else
            PayFailTips(self);
        standstill->End();
        if (callback) callback(result);
    };
    std::string order = iap->OnTryGetReward(complete, result, isFree);
    // With this flag neither KeepStart nor KeepEnd writes anything.
    if (Has(flag, IapRewardFlag::NoUpdateDB)) return;
    result->orderId = order;
    KeepStart(*this, *result);
}

void RewardBag::Grant(const IapResult& result, IapRewardFlag flag) {
    // The lines, the closed order and the note for UnfinishedGrant belong to one change of the
    // progress; split up, an order could be closed without its reward.
    DataMgr::Instance().Together([&] {
        GetReward(product, LineFlags(flag));
        if (!Has(flag, IapRewardFlag::NoUpdateDB)) KeepEnd(result);
        UnfinishedGrant::Note(*this);
        if (!result.skipConsume) OnGetRewardBag(Ref<RewardBag>(this));
    });
    // The count lives in the local file, outside that change, and is what stationCode compares
    // with maxPay.
    LocalFileMgr::SetInt(payCountKey(), payCount() + 1);
    BattleController::Save();
    // Only the flag is looked at, so a bundle that NoAdsService made free is announced as well.
    if (!Has(flag, IapRewardFlag::Free)) Announce(Events::AdsWatch);
}

void RewardBag::PayFailTips(const Ref<RewardBag>& bag) {
    if (bag->isAds())
        UIController::Popup("AdsFail", UITweenType::None);
    else
        UIController::Popup("PayFailUI", UITweenType::None, {Language::GetContent("707")});
}
