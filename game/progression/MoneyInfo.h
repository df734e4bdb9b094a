#pragma once

#include <optional>

#include "game/data/SaveTables.h"
#include "game/progression/PropEntity.h"

LAMPLIT_DEFINE_ENUM_FROM(20001, MoneyType, Chakras, Soul, LotteryOperators)  // ids of their items

struct Cost {
    MoneyType type{};
    int cost = 0;
};

enum class MoneySpendFlag { None = 0, NotToShop = 1 };  // without the way to the store when it isn't enough
LAMPLIT_FLAGS(MoneySpendFlag)

// A currency: an item that is kept in an account instead of the bag. Every change is stored at once.
class MoneyInfo : public PropEntity {
    LAMPLIT_OBJECT(MoneyInfo, (PropEntity))

public:
    using PropEntity::GetReward;

    int count() const { return amount; }
    virtual MoneyType moneyType() const = 0;
    float GetReward(float count, int editorId, const std::vector<std::string>& match,
                    RewardFlag flag) override;
    virtual bool SpendMoney(int value);
    bool HasEnoughMoney(int value) const { return value >= 0 && amount >= value; }

    static Ref<MoneyInfo> GetMoneyEntity(MoneyType type);
    static void OwnMoney(MoneyType type, float count, RewardFlag flag = RewardFlag::NoAudio);
    static MoneyType ConvertType(int code);  // of a table's cost column

    // Pays the whole price or nothing.
    static bool Spend(MoneySpendFlag flag, const std::vector<Cost>& cost);
    static bool Enough(const std::vector<Cost>& cost, Ref<MoneyInfo>& lack);
    static void ShowLackMoney(MoneyType type);

    // Which one, and by how much: above 0 for grants and payments alike.
    static inline Event<MoneyType, int> onMoneyChanged;

protected:
    using Account = Project::Data::PlayerSaveData;
    struct Columns {
        std::string Account::*amount;
        int Account::*total, Account::*spent;  // since the player began
    };
    MoneyInfo(Project::Data::PropData row, Columns columns);

private:
    void Store(int Account::*counter, int change);
    static std::optional<MoneyType> Lacking(const std::vector<Cost>& cost);

    const Columns columns;
    int amount = 0;
};

class ChakrasInfo : public MoneyInfo {
    LAMPLIT_OBJECT(ChakrasInfo, (MoneyInfo))

public:
    explicit ChakrasInfo(Project::Data::PropData row)
        : MoneyInfo(std::move(row), {&Account::chakras, &Account::totalChakras, &Account::consumChakras}) {}
    MoneyType moneyType() const override { return MoneyType::Chakras; }
};

class SoulInfo : public MoneyInfo {
    LAMPLIT_OBJECT(SoulInfo, (MoneyInfo))

public:
    explicit SoulInfo(Project::Data::PropData row)
        : MoneyInfo(std::move(row), {&Account::soul, &Account::totalSoul, &Account::consumSoul}) {}
    MoneyType moneyType() const override { return MoneyType::Soul; }

protected:
    bool isDoubled() const override;
};

class OperatorsInfo : public MoneyInfo {  // lottery tickets
    LAMPLIT_OBJECT(OperatorsInfo, (MoneyInfo))

public:
    explicit OperatorsInfo(Project::Data::PropData row)
        : MoneyInfo(std::move(row),
                    {&Account::operators, &Account::totalOperators, &Account::consumOperators}) {}
    MoneyType moneyType() const override { return MoneyType::LotteryOperators; }
};
