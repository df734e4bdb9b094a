#pragma once

#include "game/player/IBattlePlayer.h"
#include "game/player/scenes/PlayerTimelineModel.h"
#include "game/player/scenes/TimelineCtrl.h"

class Player;

// A scene takes the player's body and gives it back: what has to be done for that stands here, step by step.
// Each kind of scene names its steps in its own order. However the scene ends, all of the second list is
// done.
class PlayerScene : public Object {
public:
    using Step = void (PlayerScene::*)();
    struct Kind {
        PlayerStation flag;  // as long as it lasts
        TimeLineType type;
        PlayerTimelineModel::ShowModel with;  // in the hands
        std::vector<Step> begin, end;
    };
    static const Kind Story, RemoveSeal, DengLong, Rowing, Ass, Excute, GetOut, Death;

    // Absent while another scene has the body. From now on nothing else takes it; Play or Ask must follow.
    static Pin<PlayerScene> Take(Player& player, const Kind& kind, const Ref<IMonster>& monster = {});

    // With the timeline that was found; without any the scene is over at once.
    void Play(const Ref<TimelineController>& found);
    // The level's scenes for it; where nobody has any, there is none.
    void Ask(const std::function<void(TimelineCtrl&, const TimelineCtrl::Answer&)>& find);

    Ref<TimelineController> timeline;
    Ref<Transform> place;            // where the timeline is put
    Ref<SceneObject> prop;           // that the scene is about
    std::string key;                 // of a story
    bool kills = false;              // the monster
    std::function<void()> whenOver;  // tells whoever asked for the scene
    std::function<void()> instead;   // when there is no timeline; else whenOver

private:
    PlayerScene(Player& player, const Kind& kind, const Ref<IMonster>& monster);
    void Run(const std::vector<Step>& steps);

    void BodyOff();  // the controller no longer holds it on the ground
    void BodyOn();
    void AddFlag();
    void DropFlag();
    void LevelView();
    void GoToPoint();      // the timeline's
    void GoToPlace();      // with the timeline
    void BringTimeline();  // to the place, the player to the timeline's point
    void StepBehind();     // before the player stands the monster, with its back to him
    void Face();           // or looking at him
    void LetMonsterGo();   // it walks by itself again
    void ShowBody();       // in place of the hands, and it has the eyes
    void ShowHands();
    void StandUp();
    void CrouchAgain();  // who did so before
    void LookAgain();    // where he did, if somebody else is near
    void TellBegin();
    void TellEnd();
    void TellStoryEnd();
    void TellAsker();
    void Release();  // the next scene may come

    void Meet(bool fromBehind);

    const Kind& kind;
    const Ref<Player> player;
    const Ref<IMonster> monster;
    bool lastSquat = false;
    Quaternion lastHeading, lastPitch;
};
