#pragma once

#include "game/props/InteractiveObject.h"
#include "game/props/finds/Drop.h"

class LookPoint;

// A drop that lies in the level, glowing in the colour of its grade, until the player takes it.
class DropBag : public Component, public InteractiveObject {
    LAMPLIT_OBJECT(DropBag, (Component), lookpoint, bloom, tipsKey, interactiveTipsKey)

public:
    Ref<LookPoint> lookpoint;
    std::vector<Ref<SceneObject>> bloom;  // one for each PropQuality
    std::string tipsKey, interactiveTipsKey;
    Pin<Drop> drop;
    Ref<Component> creator;  // of the monster that left it
    bool isGetReward = false;

    void SetDrop(const Pin<Drop>& drop);

    bool isActive() const override { return true; }
    bool isButtonActive() const override { return true; }
    bool canInteractive() const override;
    InterActiveStyle interactiveStyle() const override;
    std::string tips() const override;
    std::string deed() const override;
    std::string interactiveTips() const override;
    SceneObject& gameObject() const override { return sceneObject(); }
    bool Interactive(bool fromMonster) override;

    void OnFrame() override;
    void OnDisabled() override;
};
