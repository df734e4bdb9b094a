#pragma once

#include <deque>

#include "engine/math/Random.h"
#include "game/autoplay/ScriptedPlayer.h"
#include "game/autoplay/Witness.h"

// Plays without a plan: "random 3600" does so for an hour of the game. He goes anywhere, fights, uses and
// takes what he meets, touches whatever can be touched, presses keys, opens screens, leaves for the menu and
// goes on. The step fails as soon as the game doesn't hold: at a line of error, when somebody has no ground
// below him, when a screen can't be left or play doesn't go on, and when memory grows. It says what he did
// before that.
namespace Autoplay {

class RandomPlayer : public ScriptedPlayer {
public:
    RandomPlayer() { finger = 9; }  // a thumb: the controls change places for it
    static void AddStep();

protected:
    static bool Chance(float part) { return Random::Range(0.0f, 1.0f) < part; }
    template <class T>
    static const T& OneOf(const std::vector<T>& all) {
        return all[size_t(Random::Range(0, int(all.size())))];
    }

    Step Stumble(float seconds);
    using Verb = Step (ScriptedPlayer::*)(const std::string& words);
    Step Try(const std::string& verb, Verb step, const std::string& words, float seconds);
    Step Repeat(const std::string& kind, float seconds, std::function<void()> act);  // in each frame
    void Note(const std::string& what);
    [[noreturn]] void Fail(const std::string& why) const;
    static std::string Holders();                                                   // of a pause, in words
    static Step Listening(const std::shared_ptr<RandomPlayer>& player, Step play);  // to errors in the log
    void Check();

    Step deed;
    double deedEnd = 0;
    bool tellsAll = false;  // of his deeds, not only the latest ones when something is wrong

private:
    Step Play(float seconds);
    void Choose();
    Step Leave();  // the screen on top
    Step AnyDeed();

    void TouchAnything();
    void TouchDialog();
    void PressAnything();

    void CheckPlace(const std::string& who, const Vector3& at) const;
    void CheckGoesOn();
    void CheckMemory();

    std::deque<std::string> deeds;  // the latest ones
    std::string fault;              // the first line of error
    Vector2 slide;                  // of his finger, in each frame

    std::string screen;  // on top
    double homeSince = 0, freeSince = 0;
    bool isFree = false;  // no load, scene or death has him
    int triesToLeave = 0;
    Witness witness;

    struct Memory {
        double windowEnd = 0;  // of the minutes in which it is measured
        int windows = 0;
        size_t least = 0, usual = 0;  // bytes: in these minutes, and in the first half hour
    };
    std::map<int, Memory> memories;  // by the pictures' quality, which takes its own
};

}  // namespace Autoplay
