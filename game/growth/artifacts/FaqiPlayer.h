#pragma once

#include <array>

#include "framework/ui/Bindings.h"
#include "game/player/artifacts/FaqiItem.h"

// The player as a puppet, with the artifacts floating in their three places.
class FaqiPlayer : public Component {
    LAMPLIT_OBJECT(FaqiPlayer, (Component), faqiPointList, tweenTime)

public:
    static constexpr bool bindsByName = true;
    std::vector<Ref<SceneObject>> faqiPointList;
    float tweenTime = 0.5f;

    void LoadFaqiModel(const Ref<FaqiItem>& item, int slot);  // or nothing
    void ChangeAnim(int view, bool animation);                // 0: all; 1 to 3: one place alone, from near

    void OnCreated() override;

private:
    struct Pose {
        Vector3 position;
        Quaternion rotation;
        Vector3 scale;
    };
    struct Shown {
        std::string model;
        Ref<SceneObject> object;  // once it has arrived
    };
    std::vector<std::pair<Ref<SceneObject>, Pose>> parts;  // as they stand when all are shown
    std::array<Shown, 3> CachedFaqiObj;

    void Place(SceneObject& object, const std::string& offset, int slot);
};
