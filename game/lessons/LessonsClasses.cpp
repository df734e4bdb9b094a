#include "game/lessons/LessonsClasses.h"

#include "engine/loop/State.h"
#include "framework/ui/Bindings.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/GamePlay.h"
#include "game/lessons/TeachingHint.h"
#include "game/lessons/TeachingManager.h"
#include "game/lessons/TeachingMaskUI.h"

void AddLessonsClasses() {
    Bindings::Add<TeachingHint, TeachingMaskUI>();
    GamePlay::AddStep("TeachingManager", TeachingManager::Init);
    AboveFlow::completeTeaching = TeachingManager::CompleteTeaching;
    AboveFlow::teachingIsStart = TeachingManager::TeachingIsStart;
    AboveFlow::endTeaching = TeachingManager::Know;
    AboveFlow::isTeaching = [] { return bool(TeachingManager::CurTeaching); };
    State::Add("lesson", [] {
        auto lesson = TeachingManager::CurTeaching;
        return Json(lesson ? EnumName(lesson->teachingName) : "none");
    });
    State::Add("unlearned", [] {
        Json lessons = Json::object();
        for (auto& [name, lesson] : TeachingManager::teachingDic)
            if (!lesson->IsComplete()) lessons[std::string(EnumName(name))] = true;
        return lessons;
    });
    // For scripts whose player knows the game, and for who wants to see one again.
    State::AddAction("FinishLessons", [](auto&) { TeachingManager::EditorCompleteAllTeaching(); });
    State::AddAction("Teach", [](auto& name) {
        for (auto& [known, lesson] : TeachingManager::teachingDic)
            if (EnumName(known) == name) {
                lesson->teachState = Teaching::TeachState::None;
                lesson->StartTeaching();
                return;
            }
        throw std::runtime_error("there is no such lesson");
    });
}
