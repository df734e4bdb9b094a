#pragma once

#include "engine/animation/Director.h"
#include "game/flow/IMonster.h"

class Player;

// A scene that can be played with the player and a monster: a timeline, whose markers call OnComplete at its
// end, or Pause where it waits. Whatever becomes of it, whoever played it hears of the end, once.
class TimelineController : public Component {
    LAMPLIT_OBJECT(TimelineController, (Component), type, playable, playerPoint, startHide, key, OnComplete,
                   Pause, Continue)

public:
    TimeLineType type = TimeLineType::Story;
    Ref<Director> playable;      // else the one beside it
    Ref<Transform> playerPoint;  // where the player stands
    bool startHide = true;       // not seen before it plays
    std::string key;             // under which the level knows it

    virtual bool canPlay() const { return true; }
    // `prop`: what the scene is about, a lantern or a seal.
    virtual void Play(const Ref<Player>& player, const Ref<IMonster>& enemy, std::function<void()> callBack,
                      const Ref<SceneObject>& prop = {});
    virtual void OnComplete();
    void Pause() { playable->speed = 0; }
    void Continue() { playable->speed = 1; }
    bool isPlaying() const { return bool(onFinishEvent); }

    void OnCreated() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisabled() override;

protected:
    void Start();  // shows it and plays it from its beginning
    // The track of this name moves this; nothing happens when there is none of either.
    void Bind(const char* track, const Ref<Object>& target);

    std::function<void()> onFinishEvent;
};

enum class HeldModel { Left, Right, Both };
LAMPLIT_ENUM(HeldModel, Left, Right, Both)

// The player and a monster hold each other: silent blows, executions, grabs, deaths.
class AssExcuteTimeline : public TimelineController {
    LAMPLIT_OBJECT(AssExcuteTimeline, (TimelineController), useFu, modelType, killPlayerDialog)

public:
    using ModelType = HeldModel;

    AssExcuteTimeline() { startHide = false; }
    bool useFu = false;  // the player's hands hold what they fight with
    ModelType modelType = ModelType::Right;
    std::string killPlayerDialog;  // what the player says to it

    void Play(const Ref<Player>& player, const Ref<IMonster>& enemy, std::function<void()> callBack,
              const Ref<SceneObject>& prop) override;
};
