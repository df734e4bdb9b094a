#pragma once

#include <map>

#include "framework/core/waits/AsyncLoadProcess.h"
#include "game/lessons/Teaching.h"

// All lessons. Where two wait for the same event, the one that stands first in the list begins.
class TeachingManager {
public:
    static inline std::map<TeachingName, Pin<Teaching>> teachingDic;
    static inline Ref<Teaching> CurTeaching;   // the one that runs
    static inline double lastEnd = 0;          // of Time::sinceStart
    static inline double peaceUntil = 0;       // he has just woken, or felled somebody
    static inline bool hasStoodStill = false;  // this fight, for a lesson

    static void Init(const Pin<AsyncLoadProcess>& process);  // start-up step

    // A lesson that there isn't is known, too.
    static bool CompleteTeaching(TeachingName name);
    static bool TeachingIsStart(TeachingName name);
    static void EndTeaching(TeachingName name);
    // A scene has taught it, or he pressed its key. A lesson that runs beside the play waits for the deed.
    static void Know(TeachingName name);
    static void EditorCompleteAllTeaching();

private:
    static void OnPlayerComplete();
    static void OnPlayerWakes();
    static void OnHit(bool isAlive, const Ref<IMonsterPart>& part);
    static void OnFight(PlayerFightState state);
};
