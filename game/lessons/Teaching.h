#pragma once

#include "engine/time/Method.h"
#include "engine/ui/Canvas.h"
#include "framework/core/waits/Async.h"
#include "framework/data/ISaveStore.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleTypes.h"
#include "game/flow/TeachingName.h"

// A lesson. It waits for its moment, lights one control after another, and each time waits until the player
// has used it. It comes once, and alone.
//     Method CrouchTeaching::Lesson() {
//         co_await Click(0, &GameUI::crouchBtn);
//         EndTeaching();
//     }
// Nobody is caught in one: it ends by itself, and counts as known, when a control doesn't come or can't be
// used any more, and by the back key. Where the world goes on meanwhile, a death, the way out of the level or
// a scene may end it, too: then it comes again, unless it was read, but only when it has its occasion.
// Between two of them one plays.
class Teaching : public Object, public ISaveStore {
public:
    enum class TeachState { None, Ready, Complete };

    explicit Teaching(TeachingName name) : teachingName(name) {}
    const TeachingName teachingName;
    TeachState teachState = TeachState::None;
    Ref<SceneObject> labelPre;  // its hints while it runs: a child for each step

    void InitTeaching();         // at the start of the game: known already, or it begins to listen
    void StartTeaching();        // unless it is known or another one runs; pauses the battle
    Method StartSoon();          // as soon as it can: what a level tells comes only once
    virtual void EndTeaching();  // at its end, wherever it is
    void Remember();             // it is known from now on, also if the game ends before the lesson
    bool IsComplete() const { return teachState == TeachState::Complete; }
    // Begun once, or about to: what it teaches can be used from now on.
    bool IsDue() const { return wasDue || teachState != TeachState::None; }
    bool isFree() const { return step.isFree; }        // the world goes on meanwhile
    virtual bool comesAgain() const { return false; }  // another occasion is sure: it can give way
    Ref<SceneObject> lit;  // the control; absent when there is only something to read

    std::string localFileName() const override { return "SaveData2"; }  // it outlives a new game
    OptionalText localGroup() const override { return "Teaching"; }
    OptionalText localUid() const override { return EnumName(teachingName); }
    std::string GetWriteDate() override { return IsComplete() ? "" : due; }

protected:
    using Control = std::function<Ref<SceneObject>()>;  // absent while it isn't there
    struct Step {
        int hint;  // which child of its hints
        Control control;
        std::function<bool()> isDone;
        Control below = nullptr;  // what is lit with it
        Control mark = nullptr;   // what the hint points at, instead of the control
        float ink = 0.74f;        // how dark all else is
        bool isFree = false;      // the world goes on, and all else can be used, too
        bool isRead = false;      // nothing to do but to read: a tap anywhere, or a key
        float lasts = 0;          // seconds of play, after which he has read it; 0: until it is done
        bool blinks = false;
    };

    virtual void Listen() {}  // to what begins it
    virtual Method Lesson();  // its steps; without any it is over at once

    // When the level, or another lesson, raises "TeachEvent" with this word.
    void BeginAt(const std::string& word);
    // The next time that one plays on, however long ago the lesson before was learnt.
    void BeginAfter(TeachingName lesson);
    // Who has done it by himself, while it waited for its moment, needs no lesson.
    virtual bool isFoundOut() const { return false; }
    virtual bool isForFights() const { return false; }  // else it waits until nobody fights any more
    virtual float breather() const { return 2; }        // seconds of play after the lesson before
    static constexpr float someTime = 20;               // where nothing around the player asks for it
    virtual bool CanBegin() const;  // by itself: in front of the battle screen, with the player free to act
    // What it speaks of is there: the enemy, the wound, the sword. There is a player.
    virtual bool isOccasion() const { return true; }
    bool isJustAsked() const;  // by its word

    // Steps, each awaited.
    AsyncTask Do(Step next);
    AsyncTask Click(int hint, Control button);
    AsyncTask Read(int hint, Control shown = nullptr);  // nothing: the hint is all there is to see
    AsyncTask ReadGauge(int hint, Control gauge, Control also = nullptr);  // it blinks
    AsyncTask Attack(int hint);                                            // with what is in the hand
    template <class Screen, class Part>
    AsyncTask Click(int hint, Ref<Part> Screen::*button) {
        return Click(hint, In(button));
    }

    // A screen, while it is in front.
    template <class Screen>
    static Screen* Front() {
        auto top = UIController::isBusy() ? Ref<UIObject>() : UIController::currentUI();
        return top ? dynamic_cast<Screen*>(top->viewBase().Get()) : nullptr;
    }
    // A part of a screen: In(&GameUI::pillBtn), In<BagUI>([](BagUI& screen) { return screen.tabs[0]; })
    template <class Screen, class Part>
    static Control In(Part part) {
        return [part] {
            auto* screen = Front<Screen>();
            return screen ? ObjectOf(std::invoke(part, *screen)) : Ref<SceneObject>();
        };
    }
    template <class Screen, class Part>
    static Control In(Ref<Part> Screen::*part) {
        return In<Screen, Ref<Part> Screen::*>(part);
    }

    bool pauses = true;  // the battle, from its beginning
    void Pause();
    void Continue();
    void BeginAnew();  // it is not known yet, and waits for its moment again
    // Turns the player's eyes there, also while the battle is paused.
    static void PlayerFaceToPoint(const Vector3& point, float lerpTime);

    // Over the mask, where it can be touched unless it is only to be seen.
    void AddTeachCanvas(SceneObject& target, bool canClick, int order);
    void RemoveTeachCanvas();

private:
    static constexpr const char* due = "due";  // its entry while it isn't known yet
    static Ref<SceneObject> ObjectOf(const Ref<SceneObject>& object) { return object; }
    template <class T>
    static Ref<SceneObject> ObjectOf(const Ref<T>& component) {
        return component ? Ref<SceneObject>(component->sceneObject()) : Ref<SceneObject>();
    }

    bool IsItsTurn() const;
    void Close();  // what it shows and holds
    void BreakOff();
    void OnTeachEvent(const std::string& word);
    void OnUIOpen(const std::string& screen);
    bool GoOn();  // with its step, each frame: lights the control, and presses it for keys; true at its end
    void Light(const Ref<SceneObject>& control);
    void Blink(SceneObject& target);
    void PutOut();
    void Fulfil();  // what its card asks for
    void LoadHints();
    void ShowHint();
    void Answer();  // whoever presses something else

    std::string beginning;
    std::optional<TeachingName> before;
    Step step;
    bool isLit = false;
    std::vector<Ref<Component>> lifted;  // what it put on the controls for it
    int clicks = 0;                      // that the lit button had before
    float missed = 0;                    // seconds without its control
    float shown = 0;                     // seconds of play with it
    double asked = -60;
    bool isAwaited = false, wasDue = false, isNew = false, wasRead = false, hasHints = false;
};
