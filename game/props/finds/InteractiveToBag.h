#pragma once

#include "game/props/PropsBase.h"
#include "game/props/finds/IBag.h"

// A thing that the pick-up popup can show: by the model and the texts of its item.
class ShownProp : public PropsBase, public IBag {
    LAMPLIT_OBJECT(ShownProp, (PropsBase))

public:
    std::string GetText(const std::string& type) override;
    std::string deed() const override;
    std::string modelName() const override;
    void GetModel(std::function<void(const Ref<SceneObject>&)> callback) override;
};

// An item that lies in the level, to be taken. Its item says (DropType) whether a card shows it first: then
// it lies there until the player takes it, as if he had never looked. So does what he can carry no more of.
class InteractiveToBag : public ShownProp {
    LAMPLIT_OBJECT(InteractiveToBag, (ShownProp))

public:
    InterActiveStyle interactiveStyle() const override;
    std::string interactiveTips() const override;
    bool ShowCard() override;
    bool CanInteractiveDeep(bool) override { return !isFull(); }
    void OnInteractive() override;
    PutToBagStyle buttonStyle() const override { return PutToBagStyle::PutToBag; }
    void OnButtonPutToBag() override;

protected:
    virtual std::string card() const;  // the screen that shows it; empty: it is taken at once

private:
    bool isFull() const { return entity && entity->stationCode() == 2; }
};

// Comes to where a monster dies, on the action MonsterDrop, and stays there.
class MonsterDropProp : public InteractiveToBag {
    LAMPLIT_OBJECT(MonsterDropProp, (InteractiveToBag), offset, manual, manualPos)

public:
    Vector3 offset;
    bool manual = false;  // always to the same place
    Vector3 manualPos;
    Vector3 showPos;  // where it stands

    OptionalText writeData() const override;
    void Init(const PropsInitLogical& logical, const Ref<PropEntity>& entity, const std::string& customData,
              EnterNodeType enterType) override;
    void OnInitLogical(const LevelAction& action) override;
    void OnRunPerformance(const LevelAction& action) override;

private:
    Vector3 DropPoint(const Ref<IEventCallback>& sender, const Texts& args) const;
    void Settle();
    Method SaveLevel();
};

class MoneyBase : public MonsterDropProp {
    LAMPLIT_OBJECT(MoneyBase, (MonsterDropProp))

public:
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Handle; }
};

// Swords and talismans.
class WeaponBase : public InteractiveToBag {
    LAMPLIT_OBJECT(WeaponBase, (InteractiveToBag))

public:
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Handle; }
};

// Artifacts: their popup tells what they do.
class FaqiBase : public MonsterDropProp {
    LAMPLIT_OBJECT(FaqiBase, (MonsterDropProp))

public:
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Handle; }
    void OnInteractive() override;
    void OnButtonPutToBag() override;

protected:
    std::string card() const override { return "BagInteractiveFaqiUI"; }
};

// Herbs. They keep the time in which they could grow again.
class CountDownRefreshProp : public InteractiveToBag {
    LAMPLIT_OBJECT(CountDownRefreshProp, (InteractiveToBag))

public:
    static constexpr float longTime = 30, midTime = 20, lessTime = 10;  // seconds
    float coundDownTime = 0;
};
