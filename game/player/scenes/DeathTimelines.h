#pragma once

#include "game/player/scenes/TimelineController.h"

// Somebody dies, and the player is asked for a last word. The timeline pauses at the question; the buttons of
// the scene call the answers.
class MonsterDeathTimeline : public TimelineController {
    LAMPLIT_OBJECT(MonsterDeathTimeline, (TimelineController), yesTextRoot, noTextRoot, YesBtn, NoBtn)

public:
    Ref<SceneObject> yesTextRoot, noTextRoot;  // what becomes of either answer
    virtual void YesBtn() { Answer(yesTextRoot); }
    virtual void NoBtn() { Answer(noTextRoot); }

protected:
    Curtain curtain() const override {
        return {.dark = 0.3f, .isDialogue = true, .fallsAtEnd = 0, .darkAtEnd = 0.3f};
    }
    void Prepare() override { ShowAnswer({}); }
    void Leave() override { ShowAnswer({}); }
    void ShowAnswer(const Ref<SceneObject>& answer);
    bool isAsking() const { return playable->speed == 0; }

private:
    void Answer(const Ref<SceneObject>& answer);
};

// At the end of a hard level: to kill or not. What follows depends on it.
class LiuShiDieTimeline : public MonsterDeathTimeline {
    LAMPLIT_OBJECT(LiuShiDieTimeline, (MonsterDeathTimeline), gotoTime, CheckComplete)

public:
    float gotoTime = 0;  // where it goes on when she lives
    bool kill = false;
    void YesBtn() override;
    void NoBtn() override;
    void CheckComplete();  // here it ends when she dies

protected:
    Curtain curtain() const override {
        auto how = MonsterDeathTimeline::curtain();
        how.staysDialogue = true;  // the last picture belongs to it
        return how;
    }

private:
    void Choose(bool kills);
};

// A boss dies in the level, where it stands.
class YuRenDeathTimeline : public MonsterDeathTimeline {
    LAMPLIT_OBJECT(YuRenDeathTimeline, (MonsterDeathTimeline))

protected:
    Curtain curtain() const override {
        return {.falls = 0.25f, .dark = 0.8f, .isDialogue = true, .fallsAtEnd = 0, .darkAtEnd = 0.3f};
    }
    bool isOfLevel() const override { return true; }
    void AfterEnd() override;
};

// And a second scene tells what it leaves behind.
class LiuSonDeathTimeline : public YuRenDeathTimeline {
    LAMPLIT_OBJECT(LiuSonDeathTimeline, (YuRenDeathTimeline), changeScens, unloadScene, nextTimeline)

public:
    std::vector<std::string> changeScens, unloadScene;  // for the second scene, and after it
    std::string nextTimeline;                           // its template

protected:
    void Prepare() override;
    Method End() override;
    void Leave() override;

private:
    void ShowEyes(bool open);
    Ref<TimelineController> next;
};
