#pragma once

#include "engine/time/Method.h"
#include "framework/core/events/RedPoint.h"
#include "framework/core/loading/IPoolObject.h"
#include "framework/core/objects/Match.h"
#include "framework/core/space/MaskLayer.h"
#include "game/progression/PropEntity.h"
#include "game/props/InteractiveObject.h"
#include "game/props/PropsCreator.h"

class LookPoint;

// A thing of the world that can be used, picked up, broken or switched by others. Its creator places it in
// the level, saves it and carries its events.
//
// Everything that happens to it is an action (RunLogicalName) and takes two roads. First its state changes:
// RunLogical. Then the change is shown: OnRunPerformance, with movement and sound; or, for a thing that
// begins or comes back from a save, OnInitLogical puts it there at once, silently. A class of its own mostly
// overrides these two:
//     void Chest::OnRunPerformance(const LevelAction& action) {
//         PropsBase::OnRunPerformance(action);
//         if (action.logical == RunLogicalName::On) lid->Play();
//     }
// and lets what it does itself go the same way: RunLogicalOnSelf(RunLogicalName::On).
class PropsBase : public Component,
                  public IStationObject<PropsStation>,
                  public ISwitchStation<PropsStation>,
                  public virtual ISwitchEventObject,
                  public IPoolObject,
                  public InteractiveObject,
                  public IMatch,
                  public IBilingObject {
    LAMPLIT_OBJECT(PropsBase, (Component))

public:
    using Texts = std::vector<std::string>;

    int interactiveCount = 0;  // successful uses so far
    bool IsAnimating = false;  // a motion is under way
    Ref<PropsCreator> creator;
    Ref<PropEntity> entity;                  // the item that it holds, if any
    std::vector<Ref<LookPoint>> lookPoints;  // where it can be used
    std::vector<Pin<Match>> matchObject;     // the stores of its keys
    const PropsStation& station() const { return _station; }

    // For classes of their own to override
    virtual int ActiveLayer() const { return MaskLayer::Props; }  // of its visible parts
    virtual bool mapIsGet() const { return true; }                // counts as got once it was used
    virtual int count() const { return creator->count; }
    bool showBiling() const override { return isInit; }
    virtual void Init(const PropsInitLogical& logical, const Ref<PropEntity>& entity,
                      const std::string& customData, EnterNodeType enterType);
    bool canInteractive() const override { return isActive() && hasEnoughInteractiveCount(); }
    InterActiveStyle interactiveStyle() const override;
    bool isButtonActive() const override { return canInteractive(); }
    std::string tips() const override;
    std::string interactiveTips() const override;
    std::string question() const override;
    virtual OptionalText writeData() const { return {}; }  // saved with it, and given to Init again
    virtual void OnAddStation(PropsStation) {}
    virtual void OnRemoveStation(PropsStation) {}
    virtual bool ShowCard() { return false; }  // true: it is used once the player takes it there
    virtual bool CanInteractiveDeep(bool fromMonster) { return true; }  // false: refused
    virtual void OnInteractive() {}                                     // after a successful use
    virtual void RunLogical(const LevelAction& action);
    virtual void OnInitLogical(const LevelAction& action);
    virtual void OnRunPerformance(const LevelAction& action);
    virtual void DestroyThis(bool force);  // else it is only switched off
    virtual void MatchSuccess() {}         // the bag found what it asked for
    virtual bool progressIsComplete() const { return creator->_isGet; }

    bool isActive() const override {
        return isInit && !ContainStation(PropsStation::UnActive) && hasEnoughInteractiveCount();
    }
    bool hasEnoughInteractiveCount() const {
        return creator &&
               (creator->remainInteractiveCount == -1 || interactiveCount < creator->remainInteractiveCount);
    }
    SceneObject& gameObject() const override { return sceneObject(); }

    // Of states, all named ones together. False when nothing changed.
    bool ContainStation(PropsStation flags) const override { return (_station & flags) == flags; }
    bool AddStation(PropsStation flags) override;
    bool RemoveStation(PropsStation flags) override;
    bool SwitchStation(PropsStation flags) override;  // the whole, told to nobody but listeners

    bool Interactive(bool fromMonster) override;

    // What the prop does to itself: shown, and kept in the save unless it says so.
    void RunLogicalOnSelf(RunLogicalName logical, const Texts& args = {});
    void RunLogicalOnSelfWithNoSender(RunLogicalName logical, const Texts& args = {});
    void RunLogicalOnSelfNoSave(RunLogicalName logical, const Texts& args = {});
    Method RunLogicalDelayFrame(RunLogicalName logical, Texts args);
    void DestroyWhileUnActive();  // once it can't be used any more
    void AskBag();                // for what fits, which answers with MatchSuccess; it opens in doubt
    std::string BagTips() const;  // what is wanted; who carries it is told its name
    void ClearInteractionTip();
    static float WorthOfSpare();  // in souls: of what the player has for good, when he finds another one
    void OnPerfomance(const LevelAction& action);

    bool CanMatch(const Ref<IMatch>& target) override;
    void OnMatchSuccess(const std::vector<Ref<IMatch>>&) override {}

    void OnDestroyed() override;

protected:
    friend class PropsCreator;
    bool Use(bool fromMonster);  // whatever it has shown before
    int localInitCount() const;  // on this device, in all games together
    std::string TextOf(const std::string& key) const;

    PropsStation _station{};
    bool isInit = false;

private:
    void BecomeSouls();
    void HideOrEnd(RunLogicalName logical);
    void JoinMatches();
    void LeaveMatches();
};
