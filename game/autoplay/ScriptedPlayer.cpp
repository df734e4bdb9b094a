#include "game/autoplay/ScriptedPlayer.h"

#include <cstdio>
#include <iomanip>
#include <optional>
#include <sstream>

#include "engine/input/Input.h"
#include "engine/loop/ScriptedRun.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvases.h"
#include "framework/core/events/EventKeys.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleController.h"
#include "game/lessons/TeachingManager.h"
#include "game/player/Player.h"
#include "game/progression/MoneyInfo.h"
#include "game/props/doors/Doors.h"
#include "game/props/finds/DropCtrl.h"
#include "game/props/finds/InteractiveToBag.h"
#include "game/props/things/WayProp.h"
#include "game/screens/PlayerInputCtrl.h"
#include "game/screens/battle/BattleScreen.h"

namespace Autoplay {

// What a player taps on screens that come up by themselves.
static const std::map<std::string, std::vector<std::string>> answers = {
    {"DeadPopUI", {"backgroundBtn"}},
    {"BagInteractiveUI", {"putToBag", "backBtn"}},
    {"BagInteractiveFaqiUI", {"putToBag"}},
    {"BagUI", {"use"}},
    {"LanternUI", {"Seen"}},
};

void ScriptedPlayer::AddSteps() {
    auto self = std::make_shared<ScriptedPlayer>();
    EventCenter::Register(Events::OnPlayerHurt, [self](int, const PlayerDamage& blow) {
        bool wasSeen = std::any_of(self->strikes.begin(), self->strikes.end(),
                                   [&](auto& one) { return one.by == blow.monster && one.isSeen; });
        self->wounds.push_back(
            {self->now, blow.skill.empty() ? "the place" : blow.skill, blow.damage, wasSeen});
    });
    auto add = [self](const char* name, Step (ScriptedPlayer::*step)(const std::string&)) {
        State::AddStep(name, [=](auto& words) { return self->Begin(((*self).*step)(words)); });
    };
    add("walk", &ScriptedPlayer::Walk);
    add("use", &ScriptedPlayer::Use);
    add("smash", &ScriptedPlayer::Smash);
    add("gather", &ScriptedPlayer::Gather);
    add("kill", &ScriptedPlayer::Kill);
    State::AddStep("duel", [self](auto& words) { return self->Duel(words); });
    State::AddStep("fight", [self](auto&) { return self->Begin([] { return true; }); });
    State::AddStep("return", [self](auto&) { return self->Return(); });
    State::AddStep("manner", [self](auto& words) {
        std::istringstream in(words);
        std::string name;
        in >> name;
        if (!EnumFromName(name, self->manner)) throw std::runtime_error("there is no such manner");
        in >> self->skill;
        return [] { return true; };
    });
    State::AddStep("tally", [self](auto&) {
        self->Tell();
        return [] { return true; };
    });
    State::Add("tally", [self] {
        auto& sum = self->tally;
        return Json{{"seconds", self->now - self->begun},
                    {"deaths", sum.deaths},
                    {"blows", sum.blows},
                    {"pills", sum.pills},
                    {"dodges", sum.dodges},
                    {"souls", sum.souls}};
    });
}

void ScriptedPlayer::Tell() const {
    std::printf("%s: %.0f s, %d deaths, %d blows, %d dodges, %d pills, %.0f souls\n",
                std::string(EnumName(manner)).c_str(), now - begun, tally.deaths, tally.blows, tally.dodges,
                tally.pills, tally.souls);
    struct Harm {
        float all = 0, seen = 0;
    };
    std::map<std::string, Harm> harm;
    for (auto& wound : wounds) {
        harm[wound.skill].all += wound.damage;
        if (wound.wasSeen) harm[wound.skill].seen += wound.damage;
    }
    for (auto& [skill, sum] : harm) std::printf("  %s %.0f (%.0f)", skill.c_str(), sum.all, sum.seen);
    std::printf("\n");
    std::fflush(stdout);
}

void ScriptedPlayer::TellDeath() const {
    Vector3 at = Player::player->transform().position();
    std::printf("%.0f s: dies at %.0f %.0f of", now - begun, at.x, at.z);
    for (auto& wound : wounds)
        if (wound.at > now - 40) std::printf(" %s %.0f,", wound.skill.c_str(), wound.damage);
    std::printf(" with %d pills left\n", Player::player->pillCount);
}

std::string ScriptedPlayer::Whereabouts() const {
    std::ostringstream text;
    auto tell = [&](const Vector3& at) { text << " at " << at.x << ' ' << at.y << ' ' << at.z; };
    text << std::fixed << std::setprecision(1);
    if (Player::player) tell(Player::player->transform().position());
    if (opponent && opponent->isAlive()) {
        text << ", against monster " << opponent->creatorId();
        tell(opponent->transform().position());
        text << " with " << opponent->hp() << " of its life";
    }
    return text.str();
}

ScriptedPlayer::Step ScriptedPlayer::Begin(Step step) {
    State::Do("UseKeys", "");
    opponent = nullptr;
    lastMoved = never;
    again["screen"] = Time::unscaledSinceStart() + 10;
    return [this, step, begins = Time::unscaledSinceStart()] {
        Count();
        if (now > begins + 1500) throw std::runtime_error("it takes too long," + Whereabouts());
        auto& level = BattleController::ctrlProcedure();
        if (!Player::player || (level && level->isResult)) {  // it is all over
            LetGo();
            return true;
        }
        // Who stands still in one of them stands still anew in the other.
        bool isInterrupted = IsInterrupted();
        if (std::exchange(wasInterrupted, isInterrupted) != isInterrupted) lastMoved = never;
        if (isInterrupted) return false;
        if (GoesDownAgain() || !step()) return false;
        LetGo();
        return true;
    };
}

void ScriptedPlayer::Count() {
    now = Time::unscaledSinceStart();
    if (begun == 0) begun = now;
    for (auto key = held.begin(); key != held.end();)
        if (now >= key->second) {
            if (key->first == "finger")
                Input::SetFinger(finger, touched, false);
            else
                Input::SetKey(key->first, false);
            key = held.erase(key);
        } else
            key++;
    auto& player = Player::player;
    if (!player) return;
    if (bool dead = !player->IsAlive(); dead != std::exchange(wasDead, dead)) {
        tally.deaths += dead;
        isBackUp = bool(wayDown);
        if (dead) TellDeath();
    }
    bool takes = player->ContainStation(PlayerStation::UsePill);
    if (takes != std::exchange(tookPill, takes)) tally.pills += takes;
    float souls = MoneyInfo::GetMoneyEntity(MoneyType::Soul)->count();
    if (lastSouls >= 0 && souls > lastSouls) tally.souls += souls - lastSouls;
    lastSouls = souls;
}

void ScriptedPlayer::LetGo() {
    Push({});
    for (auto& [key, until] : held)
        if (key == "finger")
            Input::SetFinger(finger, touched, false);
        else
            Input::SetKey(key, false);
    held.clear();
}

bool ScriptedPlayer::IsTime(const std::string& what, float pause) {
    if (now < again[what]) return false;
    again[what] = now + pause;
    return true;
}

void ScriptedPlayer::Tap(const std::string& key) {
    if (held.contains(key)) return;
    Input::SetKey(key, true);
    held[key] = now + 0.08;
}

// The first of them that can be touched now, every half second.
void ScriptedPlayer::Touch(const std::vector<std::string>& buttons) {
    if (UIController::isBusy() || !IsTime("answer", 0.5f)) return;
    for (auto& button : buttons) try {
            Input::SetFinger(finger, touched = ScriptedRun::PlaceOf(button), true);
            held["finger"] = now + 0.08;
            return;
        } catch (const std::runtime_error&) {  // another one, or later
        }
}

std::string ScriptedPlayer::Screen() {
    auto top = UIController::currentUI();
    return top ? top->m_winName : "";
}

// Does what a lesson waits for.
bool ScriptedPlayer::Learns() {
    auto& lesson = TeachingManager::CurTeaching;
    if (!lesson || lesson->isFree()) return false;
    Push({});
    BePatient(10);
    using Hands = PlayerInputCtrl::Hands;
    std::string key = lesson->lit ? PlayerInputCtrl::SourceOf(lesson->lit->name, Hands::Keys) : "";
    if (IsTime("learn", 0.7f)) Tap(key.empty() ? "Space" : key);
    return true;
}

bool ScriptedPlayer::AnswersScreen() {
    std::string screen = Screen();
    if (screen == BattleController::screen() && !CommonPopup::isPopup) {
        BePatient(10);
        return false;
    }
    Push({});
    if (now >= again["screen"]) throw std::runtime_error("nobody answers the screen " + screen);
    if (CommonPopup::isPopup && now < used + 4) {  // he means what he does, and reads first
        if (now > used + 0.5) Touch({"Second"});
        return true;
    }
    if (answers.contains(screen)) Touch(answers.at(screen));
    if (now > again["screen"] - 6 && IsTime("back", 1)) Tap("Escape");
    return true;
}

bool ScriptedPlayer::IsInterrupted() {
    auto& player = *Player::player;
    if (!player.IsAlive() || player.inTimeline) BePatient(20);
    if (Learns() || AnswersScreen()) return true;
    using enum PlayerStation;
    if (player.inTimeline || !player.IsAlive() ||
        Has(player.station(), Death | Story | Ass | Excute | DragMove)) {
        Push({});
        if (player.inTimeline) Touch({"NoBtn"});
        if (player.inTimeline && IsTime("prompt", 0.5f) && Canvases::FindVisible("Prompts")) Tap("Space");
        return true;
    }
    auto hunter = Hunter();
    if (!hunter) return false;
    Fight(*hunter);
    return true;
}

// Where one gets to, has it within reach and sees it. A door has two sides; who is beside it stays on his,
// unless a wall hides the open leaf from there.
static Vector3 Before(LookPoint& point) {
    Vector3 from = Player::player->transform().position(), at = point.position(), place = from;
    Vector3 eyes = Player::player->evCamera->transform().position() - from;
    Vector3 front = Flat(point.transform().forward()).Normalized() * 0.9f;
    at.y = std::min(at.y, std::max(from.y, at.y - 1));
    Vector3 first = at;
    if (point.target.As<DoorRotate>() && Flat(from - at).Length() < 3)
        first += Vector3::Dot(from - at, front) < 0 ? front * -1 : front;
    NavPath way;
    std::optional<Vector3> unseen;
    for (auto& side : {first, at, at + front, at - front}) {
        if (!Navigation::FindNearest(side, 1.5f, place) || !Navigation::FindPath(from, place, way) ||
            way.status != PathStatus::Complete)
            continue;
        if (point.RayPlayer(place + eyes)) return place;
        if (!unseen) unseen = place;
    }
    return unseen.value_or(place);
}

// Nobody presses the key before he sees it.
static bool SeesPrompt() {
    auto top = UIController::currentUI();
    auto screen = top ? top->viewBase().As<BattleScreen>() : Ref<BattleScreen>();
    auto button = screen ? screen->WithinReach() : Ref<UIBtnBase>();
    return button && button->sceneObject().activeInHierarchy();
}

bool ScriptedPlayer::UseAt(LookPoint& point) {
    auto& player = *Player::player;
    Vector3 at = point.position();
    if (place != &point || IsTime("place", 1)) standing = Before(point), place = &point;
    float distance = (at - player.evCamera->transform().position()).Length();
    bool isThere = point.uiNode && distance < point.reach() * 0.95f;
    if (!isThere && !Travel(standing, 0.35f)) return false;
    Push({});
    Face(at);
    if (now - lastMoved > 1.5) Crouch(false);  // it may stand higher than his eyes
    if (now - lastMoved > 5) throw std::runtime_error("it can't be used from here");
    Vector3 way = at - player.evCamera->transform().position();
    float most = Flat(way).Length() < 0.8f ? 40 : 14;  // nobody sees his own feet
    float aside = Vector3::Angle(way, player.evCamera->transform().forward());
    if (!isThere || !point.IsInVisiable(0.95f) || aside > most || !SeesPrompt() || !IsTime("use", 1))
        return false;
    Tap("F");
    used = now;
    return true;
}

// Woken above the well into which he had jumped, he jumps once more.
bool ScriptedPlayer::GoesDownAgain() {
    auto leadsTo = [from = Player::player->transform().position()](const Vector3& goal) {
        NavPath way;
        return Navigation::FindPath(from, goal, way) && way.status == PathStatus::Complete;
    };
    isBackUp = isBackUp && wayDown && !leadsTo(below) && leadsTo(Before(*wayDown)) && !UseAt(*wayDown);
    return isBackUp;
}

static bool IsShutDoor(const Ref<LookPoint>& point) {
    auto door = point ? point->target.As<DoorRotate>() : Ref<DoorRotate>();
    return door && door->ContainStation(PropsStation::Off) && !door->ContainStation(PropsStation::Locked);
}

ScriptedPlayer::Step ScriptedPlayer::Use(const std::string& words) {
    int id = std::stoi(words);
    Ref<LookPoint> point;
    for (auto& creator : PropsCreator::editorList)
        if (creator->id == id && creator->props && !point)
            for (auto& one : creator->props->lookPoints) point = one;
    auto node = BattleController::currNode();
    if (!point && node && node->nodeParent)
        for (auto& way : node->nodeParent->sceneObject().GetComponentsInChildren<WayProp>())
            if (way->creatorId == id) point = way->lookPoint;
    if (!point) throw std::runtime_error("there is no such thing to use");
    return [this, point, usedAt = never, tries = IsShutDoor(point) ? 2 : 0]() mutable {
        // What belonged to a stretch that he has left by another way is done with.
        auto prop = point ? point->target.As<PropsBase>() : Ref<PropsBase>();
        bool isOver = !point || (prop && prop->ContainStation(PropsStation::Destroyed));
        if (usedAt == never && (isOver || UseAt(*point))) usedAt = now;
        if (now < usedAt + 0.7 || UIController::isBusy()) return false;  // a screen may come up
        if (place == point.Get() && (Player::player->transform().position() - standing).Length() > 8)
            wayDown = point, below = Player::player->transform().position();
        auto item = point ? point->target.As<InteractiveToBag>() : Ref<InteractiveToBag>();
        auto way = point ? point->target.As<WayProp>() : Ref<WayProp>();
        bool staysShut = IsShutDoor(point) && tries-- > 0;
        if (!(item && item->canInteractive()) && !(way && way->isActive()) && !staysShut) return true;
        usedAt = never;  // his hand took what lies beside it
        return false;
    };
}

ScriptedPlayer::Step ScriptedPlayer::Smash(const std::string& words) {
    Ref<PropsBase> prop;
    for (auto& creator : PropsCreator::editorList)
        if (creator->id == std::stoi(words)) prop = creator->props;
    if (!prop) throw std::runtime_error("there is no such thing");
    return [this, prop, whole = prop->station()] {
        if (!prop || prop->station() != whole || !prop->sceneObject().activeInHierarchy()) return true;
        Vector3 at = prop->transform().position();
        if (!Travel(at, 1.5f)) return false;
        Face(at + Vector3{0, 0.7f, 0});
        lastMoved = never;
        if (IsTime("attack", 0.5f)) Tap("Mouse Left");
        return false;
    };
}

// The nearest thing to take, of those that can be reached.
static Ref<LookPoint> NearestItem(float radius, const std::vector<Ref<LookPoint>>& tried) {
    Vector3 at = Player::player->transform().position();
    std::vector<Ref<LookPoint>> points;
    for (auto& creator : PropsCreator::editorList)
        if (auto item = creator->props.As<InteractiveToBag>();
            item && item->canInteractive() && item->sceneObject().activeInHierarchy())
            points.insert(points.end(), item->lookPoints.begin(), item->lookPoints.end());
    if (auto lying = BattleController::GetCtrl<DropCtrl>())
        for (auto& drop : lying->drops)
            if (drop && drop->canInteractive()) points.push_back(drop->lookpoint);
    Ref<LookPoint> nearest;
    NavPath way;
    for (auto& point : points) {
        float distance = point ? (point->position() - at).Length() : radius;
        if (distance >= radius || std::find(tried.begin(), tried.end(), point) != tried.end()) continue;
        Vector3 place;
        if (!Navigation::FindNearest(point->position(), 2, place) || !Navigation::FindPath(at, place, way) ||
            way.status != PathStatus::Complete)
            continue;
        radius = distance, nearest = point;
    }
    return nearest;
}

ScriptedPlayer::Step ScriptedPlayer::Gather(const std::string& words) {
    float radius = words.empty() ? 8 : std::stof(words);
    return [this, radius, tried = std::vector<Ref<LookPoint>>(), point = Ref<LookPoint>(),
            usedAt = never]() mutable {
        if ((usedAt != never && now < usedAt + 0.7) || OpensDoor(1.5)) return false;
        if (!point || usedAt != never) {
            usedAt = never;
            point = NearestItem(radius, tried);
            if (!point) return true;
        }
        if (UseAt(*point)) tried.push_back(point), usedAt = now;
        return false;
    };
}

// What a level has to keep. Who goes on is rested, and stands where he last could rest, in the air of that
// place; monsters are at home again.
static Json Kept() {
    Json state = State::Tell();
    for (auto part : {"frame", "timeScale", "tally", "player", "music", "timeline", "battle", "dialog",
                      "screen", "screens", "tasks", "achievements", "scene"})
        state.erase(part);
    if (state["map"].is_object())
        for (auto part : {"errand", "sign"})  // things tell anew of one that a jump left open
            state["map"].erase(part);
    state["hands"] = state["hands"].is_object() ? state["hands"]["weapon"] : Json();
    for (auto& [pill, seconds] : state["growth"]["pills"].items()) seconds = "works";
    Json props = std::exchange(state["props"], Json::object()),
         monsters = std::exchange(state["monster"], {});
    for (auto& [id, prop] : props.items())
        if (!prop["Destroyed"] && prop["class"] != "NormalTrigger" && prop["class"] != "Crow") {
            for (auto passing : {"moves", "usable"}) prop.erase(passing);
            state["props"][id] = prop;
        }
    for (auto& [id, monster] : monsters.items())
        if (monster["life"] == "Creat" || monster["life"] == "Born") state["monster"][id] = monster["kind"];
    return state;
}

static void ExpectKept(Json before) {
    Json after = Kept();
    // Chance draws anew what is in the bags that still lie about; souls come out by themselves.
    if (after["bag"]["Soul"] > before["bag"]["Soul"]) after["bag"]["Soul"] = before["bag"]["Soul"];
    Json change = Json::diff(before, after);
    if (!change.empty()) throw std::runtime_error("it is not as it was: " + change.dump());
}

ScriptedPlayer::Step ScriptedPlayer::Return() {
    return [this, before = Json(), isOut = false, end = Time::unscaledSinceStart() + 60]() mutable {
        Count();
        if (now > end)
            throw std::runtime_error(isOut ? "no way back into the level" : "no way out of the level");
        std::string screen = Screen();
        if (screen == "MainUI") {
            isOut = true;
            Touch({"continueBtn"});
        } else if (answers.contains(screen)) {
            Touch(answers.at(screen));
            if (IsTime("leave", 3)) Tap("Escape");  // there is nothing to answer
        } else if (!isOut) {
            if (CommonPopup::isPopup) {
                before = Kept();
                Touch({"Second", "First"});
            } else if (IsTime("leave", 3)) {
                Tap("Escape");
            }
        } else if (screen == BattleController::screen() && Player::player && !UIController::isBusy()) {
            ExpectKept(before);
            return true;
        }
        return false;
    };
}

}  // namespace Autoplay
