#include "game/autoplay/RandomPlayer.h"

#include <malloc.h>

#include <sstream>

#include "engine/input/Input.h"
#include "engine/object/Log.h"
#include "engine/object/World.h"
#include "engine/physics/Physics.h"
#include "engine/platform/Screen.h"
#include "engine/render/Renderer.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvases.h"
#include "framework/core/loading/Loading.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/UICommpont.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleController.h"
#include "game/flow/SceneCtrl.h"
#include "game/player/Player.h"
#include "game/props/PropsCreator.h"
#include "game/props/things/WayProp.h"
#include "game/screens/PlayerInputCtrl.h"

namespace Autoplay {

constexpr float shortest = 0.3f, longest = 12;  // of one deed, in seconds
constexpr double patience = 12;                 // away from the world, before he wants to go back
constexpr int mostTries = 15;
constexpr double longestStop = 150;  // of scenes, loads and deaths together
constexpr double memoryWindow = 300;
// Lines of error after which all is well: a sound that is stopped while it loads, fog that changes, a dodge
// in the last moment.
constexpr const char* harmless[] = {"音频不能在加载的时候停止", "切雾效", "完美闪避"};

void RandomPlayer::AddStep() {
    State::AddStep("random", [](auto& words) {
        auto self = std::make_shared<RandomPlayer>();
        return Listening(self, self->Play(std::stof(words)));
    });
}

ScriptedPlayer::Step RandomPlayer::Listening(const std::shared_ptr<RandomPlayer>& player, Step play) {
    auto listener = std::make_shared<LogListener>([player = player.get()](auto level, auto& line) {
        bool isFault =
            level == Log::Level::Error && std::none_of(std::begin(harmless), std::end(harmless),
                                                       [&](auto* known) { return line.starts_with(known); });
        if (isFault && player->fault.empty()) player->fault = line;
    });
    return [player, listener, play] { return play(); };
}

ScriptedPlayer::Step RandomPlayer::Play(float seconds) {
    if (BattleController::gameStation() == GameStation::Battle) State::Do("UseKeys", "");
    double end = Time::unscaledSinceStart() + seconds;
    freeSince = homeSince = Time::unscaledSinceStart();
    return [this, end] {
        Count();
        Check();
        if (now >= end) {
            if (isFree && Screen() == BattleController::screen() && !CommonPopup::isPopup) {
                LetGo();
                return true;
            }
            homeSince = now - patience - 1;  // he comes back to the world first
        }
        try {
            if (deed && now < deedEnd && !deed()) return false;
            LetGo();
            deed = nullptr;
            Choose();
        } catch (const std::runtime_error& why) {  // there is no such thing, or no way to it
            Note(why.what());
            deed = nullptr;
        }
        return false;
    };
}

void RandomPlayer::Note(const std::string& what) {
    std::ostringstream line;
    line << int(now) << " s " << what;
    deeds.push_back(line.str());
    if (tellsAll) std::printf("%s\n", line.str().c_str());
    if (deeds.size() > 12) deeds.pop_front();
}

void RandomPlayer::Fail(const std::string& why) const {
    std::string text = why + "; before that:";
    for (auto& one : deeds) text += "\n    " + one;
    throw std::logic_error(text);
}

ScriptedPlayer::Step RandomPlayer::Repeat(const std::string& kind, float seconds, std::function<void()> act) {
    Note(kind);
    deedEnd = now + seconds;
    return [=] {
        act();
        return false;
    };
}

void RandomPlayer::Choose() {
    std::string name = Screen();
    bool isHome = name.empty() || name == ScreenName::MainUI || name == BattleController::screen() ||
                  name == ScreenName::OpenAppUI;
    if (name != std::exchange(screen, name)) {
        triesToLeave = 0;
        if (isHome) homeSince = now;
    }
    if (isHome && name != ScreenName::MainUI) homeSince = now;

    if (CommonPopup::isPopup) {
        deed = Repeat("answers", 0.6f, [this] {
            if (IsTime("answer", 0.5f)) TouchDialog();
        });
    } else if (!isHome && now - homeSince > patience) {
        deed = Leave();
    } else if (name == ScreenName::MainUI && now - homeSince > patience && Chance(0.7f)) {
        deed = Repeat("goes on", 1, [this] { Touch({"continueBtn", "startBtn", "newgameBtn"}); });
    } else if (name == BattleController::screen() && !BattleController::pauseList().empty()) {
        bool isEnough = Chance(0.5f);
        deed = Repeat("chooses a weapon", 1,
                      [=, this] { isEnough ? Touch({"weaponGiftSlot/Mask"}) : TouchAnything(); });
    } else if (name == BattleController::screen() && Player::player) {
        deed = AnyDeed();
    } else {
        deed = Repeat("touches " + name, Random::Range(1.0f, 4.0f), [this] { TouchAnything(); });
    }
}

ScriptedPlayer::Step RandomPlayer::Leave() {
    if (!UICommpont::isFreezed() && triesToLeave++ == mostTries) Fail(screen + " can't be left");
    bool byKey = triesToLeave % 2;
    if (byKey) Tap("Escape");
    return Repeat("leaves " + screen, 1, [=, this] {
        if (!byKey) Touch({"backBtn", "Back", "closeBtn", "ok", "backgroundBtn"});
    });
}

ScriptedPlayer::Step RandomPlayer::Try(const std::string& verb, Verb step, const std::string& words,
                                       float seconds) {
    Note(verb + " " + words);
    deedEnd = now + seconds;
    return Begin((this->*step)(words));
}

static std::string PlaceWithin(float far) {
    Vector3 at = Player::player->transform().position();
    std::ostringstream place;
    place << at.x + Random::Range(-far, far) << " " << at.z + Random::Range(-far, far);
    return place.str();
}

// The numbers of things, and of the ways out of the stretch.
static std::vector<int> Things() {
    std::vector<int> ids;
    for (auto& creator : PropsCreator::editorList)
        if (creator->props) ids.push_back(creator->id);
    auto node = BattleController::currNode();
    if (node && node->nodeParent)
        for (auto& way : node->nodeParent->sceneObject().GetComponentsInChildren<WayProp>())
            ids.push_back(way->creatorId);
    return ids;
}

ScriptedPlayer::Step RandomPlayer::AnyDeed() {
    using enum Manner;
    manner = OneOf<Manner>({Sneak, Sword, Talisman, Careless});
    float seconds = Random::Range(shortest, longest);
    auto things = Things();
    auto monsters = IMonsterCtrl::Living();
    switch (Random::Range(0, 10)) {
        case 0:
        case 1:
            return Try("walk", &RandomPlayer::Walk, PlaceWithin(Chance(0.2f) ? 60 : 15), seconds);
        case 2:
        case 3:
            if (things.empty()) break;
            return Try("use", &RandomPlayer::Use, std::to_string(OneOf(things)), 20);
        case 4:
            return Try("gather", &RandomPlayer::Gather, "12", 20);
        case 5:
            if (monsters.empty()) break;
            return Try("kill", &RandomPlayer::Kill, std::to_string(OneOf(monsters)->creatorId()), 40);
        case 6:
            return Repeat("touches", seconds, [this] { TouchAnything(); });
        case 7:
            if (!Chance(0.1f)) break;
            Tap("Escape");
            return Repeat("asks to leave", 1, [] {});
        default:
            break;
    }
    return Stumble(seconds);
}

ScriptedPlayer::Step RandomPlayer::Stumble(float seconds) {
    Vector3 way{Random::Range(-1.0f, 1.0f), 0, Random::Range(-1.0f, 1.0f)};
    float turn = Random::Range(-4.0f, 4.0f), down = Random::Range(-1.0f, 1.0f);
    return Repeat("stumbles", seconds, [=, this] {
        Push(way);
        if (Player::player) State::Look(turn, down);
        PressAnything();
    });
}

void RandomPlayer::PressAnything() {
    static const std::vector<std::string> keys{"Space",      "C",     "Q",      "R",      "F",
                                               "Pad RB",     "Tab",   "Pad RB", "P",      "Space",
                                               "Left Shift", "Pad Y", "F",      "Pad LB", "Pad X"};
    if (IsTime("press", Random::Range(0.1f, 0.8f))) Tap(OneOf(keys));
}

// Any control that a finger reaches; now and then it slides on.
void RandomPlayer::TouchAnything() {
    if (held.contains("finger")) {
        touched = touched + slide;
        Input::SetFinger(finger, touched, true);
        return;
    }
    if (!IsTime("touch", Random::Range(0.1f, 0.6f))) return;
    std::vector<Vector2> places;
    for (auto& control : MenuPointer::Pressable())
        places.push_back(Canvases::CenterOf(control->sceneObject()));
    float width = float(Screen::width()), height = float(Screen::height());
    if (places.empty() || Chance(0.1f)) places = {{Random::Range(0.0f, width), Random::Range(0.0f, height)}};
    bool slides = Chance(0.2f);
    slide = slides ? Vector2{Random::Range(-30.0f, 30.0f), Random::Range(-30.0f, 30.0f)} : Vector2();
    Input::SetFinger(finger, touched = OneOf(places), true);
    held["finger"] = now + (slides ? Random::Range(0.1f, 0.8f) : 0.08);
}

// In the menu he always declines: the other answers end the game, or his progress.
void RandomPlayer::TouchDialog() {
    auto dialog = World::FindComponent<CommonPopup>();
    if (!dialog || CommonPopup::openButton == 0) return;
    // In the menu the first answer clears nothing. Only the second leaves a changed layout.
    bool isCareful = BattleController::gameStation() == GameStation::UI && screen != "DIYGameUI";
    auto& answer = *dialog->buttons[isCareful ? 0 : size_t(Random::Range(0, CommonPopup::openButton))].button;
    Input::SetFinger(finger, touched = Canvases::CenterOf(answer.sceneObject()), true);
    slide = {};
    held["finger"] = now + 0.08;
}

void RandomPlayer::Check() {
    if (!fault.empty()) Fail("an error: " + fault);
    CheckGoesOn();
    if (!IsTime("check", 0.5f)) return;
    CheckMemory();
    if (auto wrong = witness.Look(now); !wrong.empty()) Fail(wrong);
    auto scenes = BattleController::GetCtrl<SceneCtrl>();
    if (!Player::player || Loading::isAnyOpen() || !scenes || scenes->isLoad) return;
    if (!Player::player->inTimeline)  // a ride has a stage of its own
        CheckPlace("the player", Player::player->transform().position());
    for (auto& monster : IMonsterCtrl::Living())
        CheckPlace("monster " + std::to_string(monster->creatorId()), monster->transform().position());
}

void RandomPlayer::CheckPlace(const std::string& who, const Vector3& at) const {
    RaycastHit ground;
    for (Vector3 aside : {Vector3(), Vector3{0.4f, 0, 0}, Vector3{-0.4f, 0, 0}, Vector3{0, 0, 0.4f},
                          Vector3{0, 0, -0.4f}})  // whoever stands in a gap stands on its edges
        if (Physics::FindGround(at + aside + Vector3{0, 1, 0}, 40, ground)) return;
    std::ostringstream place;
    place << who << " has no ground below " << at.x << " " << at.y << " " << at.z;
    Fail(place.str());
}

std::string RandomPlayer::Holders() {
    std::string who;
    for (auto& key : BattleController::pauseList()) who += " " + key;
    return who.empty() ? "" : ", it is held by" + who;
}

void RandomPlayer::CheckGoesOn() {
    auto& player = Player::player;
    isFree = !Loading::isAnyOpen() && !UICommpont::isFreezed() && UIController::currentUI() &&
             (!player || (player->IsAlive() && !player->inTimeline)) && BattleController::pauseList().empty();
    if (isFree) freeSince = now;
    if (now - freeSince < longestStop) return;
    Fail("play doesn't go on" + Holders());
}

// In half an hour all kinds of things have been seen, and are kept for the next time. What still comes then,
// leaks. It is measured in the menu: a level holds twice as much, and he may stay in one for long.
void RandomPlayer::CheckMemory() {
    if (BattleController::gameStation() != GameStation::UI || Loading::isAnyOpen()) return;
    auto& [windowEnd, windows, least, usual] = memories[Renderer::isOpen() ? Renderer::quality() : 0];
    auto memory = mallinfo2();
    least = std::min(least, memory.uordblks + memory.hblkhd);
    if (now < windowEnd) return;
    if (windowEnd > 0 && windows++ < 6) usual = std::max(usual, least);
    if (windows > 6 && least > usual * 1.25)
        Fail("memory grew from " + std::to_string(usual >> 20) + " to " + std::to_string(least >> 20) +
             " MB");
    windowEnd = now + memoryWindow;
    least = SIZE_MAX;
}

}  // namespace Autoplay
