#pragma once

#include "engine/animation/TimelineBehaviour.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIScrollBase.h"
#include "game/player/scenes/TimelineController.h"

// The kinds of scenes that tell the story. Those from StoryTimeline on stand in a level's scene and are
// played by their key: Player::PlayStoryTimeline(StoryKey::PoPoStory).
class StoryTimeline : public TimelineController {
    LAMPLIT_OBJECT(StoryTimeline, (TimelineController), endPoint, still)

public:
    Ref<Transform> endPoint;  // where the player stands after it; else where it found him
    float still = 0;          // seconds of dark after its last line, where it is the end of a story

protected:
    Curtain curtain() const override {
        return {.falls = 0,
                .dark = 0.5f,
                .fallsAtEnd = still > 0 ? 1.0f : 0,
                .stillAtEnd = still,
                .darkAtEnd = 0.3f};
    }
    bool isOfLevel() const override { return true; }
    void Prepare() override;
    void Leave() override;

private:
    Vector3 end;  // of the point, which may be destroyed with the scene
    Quaternion endTurn;
    bool leadsAway = false;  // from whoever hunts him
};

// The first waking: a line types itself into the dark before it.
class TeachStandUp : public StoryTimeline {
    LAMPLIT_OBJECT(TeachStandUp, (StoryTimeline))

protected:
    Curtain curtain() const override {
        return {.falls = 0, .dark = 4, .lifts = 0.5f, .line = "2546", .fallsAtEnd = 0, .darkAtEnd = 0.3f};
    }
};

// From one area into another one, which loads meanwhile.
class WayTimeline : public StoryTimeline {
    LAMPLIT_OBJECT(WayTimeline, (StoryTimeline), flashIndex, loadScenes, ChangeScenes, Flash)

public:
    int flashIndex = 0;                   // where the player stands after it, unless it has an endPoint
    std::vector<std::string> loadScenes;  // "+Scenes_03_Night", "-Scenes_01_Night"
    void ChangeScenes() { Change(loadScenes); }
    void Flash();

protected:
    void Leave() override { Flash(); }
};

class RowingTimeline : public WayTimeline {
    LAMPLIT_OBJECT(RowingTimeline, (WayTimeline), river, Black, CheckComplete)

public:
    Ref<Transform> river;  // lies under its own moon, however the boat's place is turned
    void Black() { Darken(0.5f); }
    void CheckComplete() { OnComplete(); }

protected:
    Curtain curtain() const override { return {.falls = 0, .dark = 0.3f, .fallsAtEnd = 0}; }
    void Prepare() override;
};

// Through a door that opens from both sides.
class OpenDoorTimeline : public WayTimeline {
    LAMPLIT_OBJECT(OpenDoorTimeline, (WayTimeline), points, OpenMask, ChechComplete)

public:
    std::vector<Ref<Transform>> points;  // before it and behind it: the player begins at the nearer one
    void OpenMask() { Darken(0.5f); }
    void ChechComplete() { OnComplete(); }

protected:
    Curtain curtain() const override { return {.falls = 0, .dark = 0.3f, .fallsAtEnd = 0}; }
    void Prepare() override;
};

// The first monster that the player meets. It waits for his dodge and for his blow, once in a life.
class FirstMonsterTimeline : public StoryTimeline {
    LAMPLIT_OBJECT(FirstMonsterTimeline, (StoryTimeline), dodgeBtn, attackBtn)

public:
    Ref<UIBtnBase> dodgeBtn;
    Ref<UIScrollBase> attackBtn;

    void OnCreated() override;
    void OnStart() override;
    void OnTriggerEnter(Collider& other) override;

protected:
    Curtain curtain() const override { return {.staysVisible = true}; }
    void Prepare() override;
    void Leave() override;

private:
    void Go();
    void Strike();
    bool isTrigge = false;
};

// How a level or a monster is introduced.
class EnterBattleTimeline : public TimelineController {
    LAMPLIT_OBJECT(EnterBattleTimeline, (TimelineController), waitTime)

public:
    float waitTime = 0;  // seconds until it begins

protected:
    Curtain curtain() const override {
        return {.before = waitTime, .falls = 0.25f, .dark = 0.8f, .fallsAtEnd = 0, .darkAtEnd = 0.3f};
    }
    void Prepare() override;
    void Leave() override;

private:
    bool takesPlayer = false;
};

// How the player comes into a level of the Black mode: once told at length, then in short.
class ReviveTimleine : public TimelineController {
    LAMPLIT_OBJECT(ReviveTimleine, (TimelineController), timelineAssets)

public:
    static constexpr const char* saveKey = "ReviveTimelinePlay";
    std::vector<Pin<Timeline>> timelineAssets;
    void OnCreated() override;
    void OnDestroyed() override;

protected:
    Curtain curtain() const override { return {.staysVisible = true}; }
    void Prepare() override;
};

// The blood trail is read; somebody wakes up.
class KanXueTimeline : public EnterBattleTimeline {
    LAMPLIT_OBJECT(KanXueTimeline, (EnterBattleTimeline))
protected:
    Curtain curtain() const override { return {.before = 0.5f}; }
};
class WakeUpTimeline : public TimelineController {
    LAMPLIT_OBJECT(WakeUpTimeline, (TimelineController))
protected:
    void Prepare() override { BindPlayer(); }
};

// The last picture of a level. The result comes out of its dark, once that has been felt.
class EndTimeline : public TimelineController {
    LAMPLIT_OBJECT(EndTimeline, (TimelineController))
protected:
    Curtain curtain() const override {
        return {.dark = 0.05f, .fallsAtEnd = 1, .stillAtEnd = 2.5f, .staysDark = true};
    }
};

// What timelines can do besides: {"class": "FllowTrackBehaviour", "length": 8, "target": "Boat/Seat"}.
namespace MTimeline {

// What its track is bound to goes along with the target.
class FllowTrackBehaviour : public TimelineBehaviour {
    LAMPLIT_OBJECT(FllowTrackBehaviour, (TimelineBehaviour), target, rotate)

public:
    Ref<Transform> target;
    bool rotate = false;
    void Process(Director& director, Object* bound, float seconds) override;
};

// The player walks on, unless the area ahead is still loading.
class MoveFBehaviour : public TimelineBehaviour {
    LAMPLIT_OBJECT(MoveFBehaviour, (TimelineBehaviour))

public:
    void Process(Director& director, Object* bound, float seconds) override;
};

}  // namespace MTimeline

void AddStoryTimelines();
