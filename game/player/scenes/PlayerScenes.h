#pragma once

#include "framework/core/events/EventReceiver.h"
#include "game/flow/IMonster.h"
#include "game/player/body/PlayerSide.h"

class PlayerScene;

// The scenes that the player takes part in. While one has the body, others are refused. PlayerScene says how
// they take it and give it back.
class PlayerScenes : public PlayerSide {
    LAMPLIT_OBJECT(PlayerScenes, (PlayerSide))

public:
    float excDamageK = 0;  // executions: of the monster's most health

    void OnCreated() override;
    void AssMonster(const Ref<IMonster>& monster);     // from behind
    void ExcuteMonster(const Ref<IMonster>& monster);  // who has lost its guard
    void GetoutMonster(const Ref<IMonster>& monster);  // out of its grip
    bool PlayStoryTimeline(const std::string& key, std::function<void()> callback = nullptr);
    void RemoveSeal(const Ref<Transform>& animPoint, const Ref<SceneObject>& prop);
    void DengLongInteraction(const Ref<SceneObject>& prop, std::function<void()> callback);
    void Rowing(const Ref<SceneObject>& prop);
    void RunLogical(RunLogicalName logical, const std::vector<std::string>& args);
    Method FlashPlayer(int index);  // to a point of the level's node

private:
    Method BeginStory(Pin<PlayerScene> scene);
};
