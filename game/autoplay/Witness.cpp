/*
 * Watches a running level for things that stay wrong. Each Look gathers the present doubts afresh
 * from the creators, the map's sign and the texts on screen, and gives each the time at which it
 * was first seen if the look before had it too. Only a doubt that has stood longer than the
 * patience below is told. A doubt is known by its wording alone, so Look has to be called again
 * and again with a time that runs on.
 */
#include "game/autoplay/Witness.h"

#include <algorithm>

#include "engine/ui/Canvases.h"
#include "engine/ui/Text.h"
#include "framework/core/loading/Loading.h"
#include "game/flow/BattleController.h"
#include "game/flow/SceneCtrl.h"
#include "game/lessons/TeachingManager.h"
#include "game/monsters/Monster.h"
#include "game/monsters/MonsterCreator.h"
#include "game/props/PropsBase.h"
#include "game/props/PropsCreator.h"
#include "game/props/map/MapCtrl.h"
#include "game/screens/PlayerInputCtrl.h"
#include "game/screens/battle/MonsterMark.h"

constexpr double patience = 5;  // seconds that something may take to come, or to be written

std::string Witness::Look(double time) {
    now = time;
    still.clear();
    auto scenes = BattleController::GetCtrl<SceneCtrl>();
    // While something loads, the level's own checks are left out; their doubts lapse and start
    // from nothing afterwards. Texts are read even then.
    if (!Loading::isAnyOpen() && !(scenes && scenes->isLoad)) {
        LookAtMonsters();
        LookAtThings();
        LookAtErrand();
    }
    LookAtTexts();
    since = still;
    // The first in order of wording, not the oldest: a doubt first seen at 10 is told by a look
    // later than 15.
    auto sure =
        std::find_if(since.begin(), since.end(), [&](auto& one) { return now > one.second + patience; });
    return sure == since.end() ? "" : sure->first;
}

void Witness::Doubt(const std::string& what) {
    auto known = since.find(what);
    still[what] = known == since.end() ? now : known->second;
}

void Witness::LookAtMonsters() {
    auto stretch = BattleController::currNode();
    for (auto& creator : MonsterCreator::creatList) {
        std::string name = "monster " + std::to_string(creator->id);
        auto life = creator->initStation;
        // Its stretch is the current one, yet it is still unloaded.
        if (life == InitStation::Unload && stretch && creator->loadNodeID == stretch->id)
            Doubt(name + " hasn't come");
        if ((life == InitStation::Creat || life == InitStation::Born) && !creator->monster)
            Doubt(name + " is missing");
    }
}

void Witness::LookAtThings() {
    // A thing whose saved state is no longer Init may be absent without a doubt.
    for (auto& creator : PropsCreator::editorList)
        if (!creator->props && creator->saveStation() == SaveStation::Init)
            Doubt("thing " + std::to_string(creator->id) + " is missing");
}

// From the old woman's tale, which is told on the first stretch, to the end there is always something to do,
// unless the player has hidden its sign.
void Witness::LookAtErrand() {
    auto map = MapCtrl::Instance();
    auto& level = BattleController::ctrlProcedure();
    auto first = BattleController::GetNode(1);
    // Either the teaching itself or the finished first node counts as told.
    bool isTold = TeachingManager::CompleteTeaching(TeachingName::PoPoAnim) ||
                  (first && first->station == NodeStation::Complete);
    bool isWanted = map && level->isStartFight && !level->isResult && map->mainLineSignIsAffirm && isTold &&
                    !MapCtrl::isInSpecialArea();
    if (!isWanted) return;
    auto& sign = map->Obj_MainLineSign;
    if (!sign || !sign->sceneObject().activeInHierarchy()) Doubt("no sign says what comes next");
}

// The key for things does one of them.
int Witness::KeysForThings() {
    std::string key = PlayerInputCtrl::KeyOf("UIInteractionNode");
    // Without a key the comparison below would count empty texts.
    if (key.empty()) return 0;
    auto all = Canvases::AllSeen();
    return int(std::count_if(all.begin(), all.end(), [&](auto& one) {
        auto* text = dynamic_cast<const Text*>(one.graphic.Get());
        return text && one.alpha >= 0.1f && text->text == key;
    }));
}

// No count and no time is ever below zero. Only the numbers of blows are written with a minus.
static bool IsBelowZero(const Text& text) {
    return text.text.starts_with("-") && !text.sceneObject().GetComponentInParent<DamageTip>();
}

void Witness::LookAtTexts() {
    if (KeysForThings() > 1) Doubt("several things ask for the same key");
    for (auto& one : Canvases::AllSeen()) {
        auto* text = dynamic_cast<const Text*>(one.graphic.Get());
        if (!text || one.alpha < 0.1f) continue;
        auto says = [&](const char* part) { return text->text.find(part) != std::string::npos; };
        // The text is part of the doubt: a number that goes from -1 to -2 starts a new one, with
        // its own time.
        if (says("文本缺失") || says("{0}") || says("{1}") || says("nan") || IsBelowZero(*text))
            Doubt(text->sceneObject().Path() + " says \"" + text->text + "\"");
    }
}
