#pragma once

#include "engine/animation/Director.h"
#include "engine/time/Method.h"
#include "framework/ui/UIObject.h"
#include "game/flow/IMonster.h"

class Player;

// A scene that is played with the player, a monster or a thing: a timeline, whose markers call OnComplete at
// its end, or Pause where it waits. Whatever becomes of it, it leaves the world as it should, and whoever
// played it hears of the end, once. A kind of scene says what is special about it by the operations below.
class TimelineController : public Component {
    LAMPLIT_OBJECT(TimelineController, (Component), type, playable, playerPoint, startHide, key,
                   loopStartTime, OnComplete, Pause, Continue, CheckLoop)

public:
    TimeLineType type = TimeLineType::Story;
    Ref<Director> playable;      // else the one beside it
    Ref<Transform> playerPoint;  // where the player stands
    Vector3 monsterPoint;        // on this stage, for whom it plays next
    bool startHide = true;       // not seen before it plays
    std::string key;             // under which the level knows it
    float loopStartTime = -1;    // from where it goes on while areas load; below 0 it waits at its end

    virtual bool canPlay() const { return true; }
    // `prop`: what the scene is about, a lantern or a seal.
    void Play(const Ref<Player>& player, const Ref<IMonster>& enemy, std::function<void()> callBack,
              const Ref<SceneObject>& prop = {});
    void OnComplete();
    void Pause() { playable->speed = 0; }
    void Continue() { playable->speed = 1; }
    void CheckLoop();
    // To its end, or to where it asks the player something; what its markers do on the way is done. Offered
    // to whoever has seen it.
    void Skip() { skips = true; }
    bool isPlaying() const { return act != Act::None; }
    static inline Ref<TimelineController> current;  // the one that began last

    void OnCreated() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisabled() override;
    void OnDestroyed() override;

protected:
    // How it comes out of the dark, and goes back into it. Seconds of real time.
    struct Curtain {
        float before = 0;            // until anything happens
        float falls = -1;            // then the dark comes; 0: at once, below 0: it doesn't
        float dark = 0;              // until the timeline plays
        float lifts = 0.25f;         // then it goes
        const char* line = nullptr;  // that types itself after the first second of it
        bool isDialogue = false;     // with the music of dialogues, and the level's after it
        bool staysDialogue = false;  // which goes on
        float fallsAtEnd = -1, stillAtEnd = 0, darkAtEnd = 0;  // still: before it leaves the player anywhere
        bool staysDark = false, staysVisible = false;          // after it
    };
    virtual Curtain curtain() const { return {}; }
    virtual bool isOfLevel() const { return false; }  // stands in a level's scene, known by its key
    virtual bool isFight() const { return false; }    // during which the battle screen stays
    virtual bool leadsElsewhere() const { return isOfLevel(); }  // where areas may still be loading
    virtual void Prepare() {}   // before it is seen: who stands where, what the tracks move
    virtual void Leave() {}     // where it leaves the player and the world, however it ended
    virtual void AfterEnd() {}  // whoever played it has heard
    virtual Method End();

    // The track of this name moves this; nothing happens when there is none of either.
    void Bind(const char* track, const Ref<Object>& target);
    void BindPlayer();
    static void PlayLevelMusic();  // of the stretch that is played
    void Darken(float seconds);
    void Lighten(float seconds = 0.25f);
    // Of the level's node, among monsters that know of nothing. False when there is no such point.
    bool ToFlashPoint(int index);
    static void Change(const std::vector<std::string>& scenes);
    static bool areScenesLoading();
    void LeaveOnce();
    void Finish();

    Ref<Player> player;
    Ref<IMonster> enemy;
    Ref<SceneObject> prop;

private:
    Method Begin();
    std::string seenKey() const;
    void OfferSkip();

    enum class Act { None, Begins, Plays, Ends } act = Act::None;
    bool hasEyes = false;  // and the player's are closed
    Ref<UIObject> hud;     // that it has hidden
    Ref<SceneObject> skipBtn;
    bool hasLeft = false, isDark = false, waitsForScenes = false, skips = false;
    std::function<void()> onFinishEvent;
};

LAMPLIT_DEFINE_ENUM(HeldModel, Left, Right, Both)

// The player and a monster hold each other: silent blows, executions, grabs, deaths.
class AssExcuteTimeline : public TimelineController {
    LAMPLIT_OBJECT(AssExcuteTimeline, (TimelineController), useFu, modelType, killPlayerDialog, ComeDown)

public:
    using ModelType = HeldModel;

    AssExcuteTimeline() { startHide = false; }
    bool useFu = false;  // the player's hands hold what they fight with
    ModelType modelType = ModelType::Right;
    std::string killPlayerDialog;  // what the player says to it
    void ComeDown();               // from as high as he was lifted to somebody taller

protected:
    bool isFight() const override { return true; }
    void Prepare() override;
    void Leave() override;

private:
    Vector3 GroundBelow() const;  // the player
};
