#pragma once

#include "framework/core/events/EventCenter.h"
#include "framework/core/events/RedPoint.h"
#include "game/progression/RewardContent.h"

LAMPLIT_DEFINE_ENUM(TaskStation, UnComplete, CompleteUnReward, Rewarded)

// Something to do so many times, for a reward. What counts is said by a rule, which lets it follow events:
//     [](Goal& goal) { goal.Follow(Events::OnPlayerDeath, [&goal] { goal.TryAddCount(1); }); }
class Goal : public Object, public IRedPoint, public virtual IconObject, public virtual ITextObject {
public:
    ~Goal() override { UnRegister(); }

    virtual bool TryAddCount(int n) = 0;  // true when that was enough

    void Register();  // from now on it counts
    void UnRegister();

    template <class... Args, class Handler>
    void Follow(const EventKey<Args...>& key, Handler handler) {
        auto call = Guard<Passed<Args>...>(std::move(handler));
        sources.push_back({[&key, call] { EventCenter::Register(key, call); },
                           [&key, call] { EventCenter::UnRegister(key, call); }});
    }
    template <class... Args, class Handler>
    void Follow(Event<Args...>& event, Handler handler) {
        auto call = Guard<Args...>(std::move(handler));
        sources.push_back({[&event, call] { event.Add(call); }, [&event, call] { event.Remove(call); }});
    }

protected:
    // The player's progress has the reward and what `claimed` changes, or neither.
    static void Claim(const std::vector<Pin<RewardContent>>& reward, float amount, RewardFlag flag,
                      const std::function<void()>& claimed);

private:
    // Who only counts must not cost the player what else follows from an event.
    template <class... Args, class Handler>
    Callback<Args...> Guard(Handler handler) {
        return [self = Ref<Goal>(this), handler = std::move(handler)](Args... args) {
            if (self) Guarded("a goal that counts", [&] { handler(args...); });
        };
    }

    struct Source {
        std::function<void()> begin, end;
    };
    std::vector<Source> sources;
    bool isRegistered = false;
};
