/*
 * Keeps the balances of the currencies. Each MoneyInfo reads its amount from the account when it
 * is made, holds it in memory and writes it back encrypted after each change. Grants run through
 * PropEntity first and add what that returns. Prices go through Spend, which checks all parts with
 * Lacking before SpendMoney takes any of them. Listeners of onMoneyChanged are called before the
 * account is updated, so they should read count() and not the table.
 */
#include "game/progression/MoneyInfo.h"

#include <climits>
#include <cmath>

#include "framework/core/values/ExtendUtil.h"
#include "framework/data/EncryptionHelper.h"
#include "framework/data/PlayerInfo.h"
#include "framework/ui/CommonPopup.h"
#include "game/data/DataMgr.h"
#include "game/data/ServerLogin.h"
#include "game/flow/BattleController.h"
#include "game/progression/AboveProgression.h"
#include "game/progression/Commercialize.h"

static int Whole(double value) {
    // Converting a double outside the range of int is undefined, so it is clamped first:
    // 3000000000 becomes 2147483647.
    return int(std::clamp<double>(value, INT_MIN, INT_MAX));
}

MoneyInfo::MoneyInfo(Project::Data::PropData row, Columns columns)
    : PropEntity(std::move(row)), columns(columns) {
    auto account = ServerLogin::Account();
    if (!account) return;
    Guarded("reading a currency", [&] {
        // The player's id is the key, so it must be the same as when the amount was stored. Text
        // that can't be decrypted leaves the amount at 0.
        if (auto text = EncryptionHelper::AesDecrypt((*account).*columns.amount, PlayerInfo::pid()))
            amount = ExtendUtil::ToInt(*text);
    });
}

void MoneyInfo::Store(int Account::*counter, int change) {
    auto account = ServerLogin::Account();
    if (!account) return Log::Error("there is no account to keep ", EnumName(moneyType()), " in");
    (*account).*columns.amount =
        EncryptionHelper::AesEncrypt(std::to_string(amount), PlayerInfo::pid()).value_or("");
    // Added as double, so the sum can't overflow before Whole clamps it. A null counter leaves the
    // totals alone, as for grants with NoRecord.
    if (counter) (*account).*counter = Whole(double((*account).*counter) + change);
    DataMgr::Instance().GetSqlService<Account>().Update(*account);
}

float MoneyInfo::GetReward(float count, int editorId, const std::vector<std::string>& match,
                           RewardFlag flag) {
    // The granted amount may differ from count, so everything below uses what the base returns.
    float granted = PropEntity::GetReward(count, editorId, match, flag | RewardFlag::NoAudio);
    // 11 and a grant of 2.5 make 13.5, which is stored as 14, while the event and the total get 2,
    // as Whole cuts the fraction off.
    amount = Whole(std::nearbyint(double(amount) + granted));  // halves become even
    onMoneyChanged(moneyType(), Whole(granted));
    BattleController::Save();
    Store(Has(flag, RewardFlag::NoRecord) ? nullptr : columns.total, Whole(granted));
    return granted;
}

bool MoneyInfo::SpendMoney(int value) {
    // Refuses negative values too, which would otherwise raise the balance.
    if (!HasEnoughMoney(value)) return false;
    amount -= value;
    onMoneyChanged(moneyType(), value);
    BattleController::Save();
    Store(columns.spent, value);
    return true;
}

Ref<MoneyInfo> MoneyInfo::GetMoneyEntity(MoneyType type) {
    for (auto& entity : entityList)
        if (auto money = entity.As<MoneyInfo>(); money && money->moneyType() == type) return money;
    return {};
}

void MoneyInfo::OwnMoney(MoneyType type, float count, RewardFlag flag) {
    if (auto money = GetMoneyEntity(type)) money->GetReward(count, flag);
}

MoneyType MoneyInfo::ConvertType(int code) {
    // Any code but 2 and 3 means Chakras, 0 included.
    return code == 2 ? MoneyType::Soul : code == 3 ? MoneyType::LotteryOperators : MoneyType::Chakras;
}

// The first currency that can't bear its part of the price.
std::optional<MoneyType> MoneyInfo::Lacking(const std::vector<Cost>& cost) {
    // Summed for each currency, so that one listed twice is checked as a whole: 60 and 60 against
    // a balance of 100 fails at the second part. The sums are 64 bits wide so that they don't
    // overflow. A negative part, or a currency without an entity, counts as lacking.
    std::map<MoneyType, int64_t> sums;
    for (auto& [type, value] : cost) {
        auto money = GetMoneyEntity(type);
        if (!money || value < 0 || (sums[type] += value) > money->count()) return type;
    }
    return {};
}

bool MoneyInfo::Spend(MoneySpendFlag flag, const std::vector<Cost>& cost) {
    // An empty price is refused here, although Enough accepts it.
    if (cost.empty()) return false;
    if (auto lack = Lacking(cost)) {
        if (!Has(flag, MoneySpendFlag::NotToShop)) ShowLackMoney(*lack);
        return false;
    }
    DataMgr::Instance().Together([&] {
        // Lacking has just found each entity and covered each sum, so the pointers are there and
        // no part should fail halfway.
        for (auto& [type, value] : cost) GetMoneyEntity(type)->SpendMoney(value);
    });
    return true;
}

bool MoneyInfo::Enough(const std::vector<Cost>& cost, Ref<MoneyInfo>& lack) {
    auto type = Lacking(cost);
    // Lack can be empty even when the answer is false, if the currency has no entity; test it
    // before use.
    lack = type ? GetMoneyEntity(*type) : Ref<MoneyInfo>();
    return !type;
}

void MoneyInfo::ShowLackMoney(MoneyType type) {
    const char* why = type == MoneyType::Soul ? "911" : type == MoneyType::Chakras ? "1439" : "";
    CommonPopup::Ask(why, {{nullptr, CommonPopup::notNow}, {Commercialize::OpenStore, "3033"}});
}

bool SoulInfo::isDoubled() const {
    return AboveProgression::isDoubleGetBySoul();
}
