#pragma once

#include <vector>

#include "framework/core/objects/IRewardObject.h"
#include "framework/kit/AgentObject.h"

namespace Module {

// What happens when an agent gets a buff of a class that it already has.
LAMPLIT_DEFINE_ENUM(BuffType,
                    IgnoreSecond,  // nothing
                    Restart,       // the one it has begins anew
                    Independent    // it has two
)

struct BuffOption {
    float totalTime = 0;            // seconds
    std::vector<float> interval{};  // seconds from one OnInterval to the next, used in turn
    int layCount = 0;
};

// Something that lasts on an agent for a while. Kinds put their effect on in OnAdd and take it off in
// OnRemove, which may be called twice; they call these operations of the base, too.
class Buff : public Object, public IRewardObject {
public:
    Ref<IBuffObject> owner;
    int layCount = 0;

    virtual std::string name() const = 0;
    BuffType type() const { return _type; }
    const BuffOption& option() const { return _option; }
    bool isActive() const { return active && !paused; }
    float elapsedTime() const { return time; }

    virtual void OnInit(IBuffObject& owner, BuffType type, const Args& args);
    virtual void OnAdd() { active = true; }
    virtual void OnRemove();
    virtual void OnInterval(int index) {}
    virtual void Restart(const BuffOption& option);
    virtual void Pause() { paused = true; }
    virtual void Continue() { paused = false; }
    virtual void Stop() { active = false; }
    bool OnUpdate(float detaTime);  // false when it is over

    int stationCode() const override { return _stationCode; }
    float GetReward(float rewardCount, RewardFlag flag) override { return rewardCount; }
    std::string GetText(const std::string& type) override { return {}; }
    void GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) override {}

protected:
    int _stationCode = 0;

private:
    friend class BuffCtrl;
    BuffType _type = BuffType::IgnoreSecond;
    BuffOption _option;
    bool active = false, paused = false;
    float time = 0, intervalSum = 0;
    int intervalIndex = 0;
};

}  // namespace Module
