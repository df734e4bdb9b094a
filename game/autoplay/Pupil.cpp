#include "game/autoplay/Pupil.h"

#include <cstdio>
#include <deque>
#include <set>

#include "engine/ui/Canvases.h"
#include "framework/core/events/EventKeys.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/UIController.h"
#include "game/autoplay/ScriptedPlayer.h"
#include "game/flow/BattleController.h"
#include "game/flow/TextTipType.h"
#include "game/lessons/TeachingManager.h"
#include "game/monsters/AttackMonster.h"
#include "game/monsters/MonsterCreator.h"
#include "game/player/Player.h"
#include "game/player/artifacts/FaqiCtrl.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/progression/MoneyInfo.h"
#include "game/props/finds/InteractiveToBag.h"

namespace Autoplay {

namespace {

using enum TeachingName;

constexpr float placeX = 0.2f, placeZ = -10;  // in the first lane, with room all round

void Tell(const char* word) {
    EventCenter::Dispatch(Events::TeachEvent, word);
}

// So many metres before him; there is never more than one.
Ref<AttackMonster> Somebody(float distance, const char* about) {
    for (auto& creator : MonsterCreator::creatList)
        if (auto fighter = creator->monster.As<AttackMonster>()) return fighter;
    char words[60];
    snprintf(words, sizeof words, "ManBody %f %f %s", placeX, placeZ + distance, about);
    State::Do("Monster", words);
    return {};
}

constexpr int first = 23001, found = 23003;  // swords

// He has it, and carries it no more.
void PutAside() {
    for (auto& slot : WeaponManager::weaponEquipSlots)
        if (slot.weaponID == found) slot.weaponID = 0, WeaponManager::Find(found)->UnEquipWeapon();
}

// The first sword is in his hand, the other one in the bag, nothing is forged, and no artifact is worn.
void PutAway() {
    for (auto& [id, weapon] : WeaponManager::weaponAllEntitys) weapon->level = 0;
    State::Do("Take", std::to_string(first));
    PutAside();
    for (auto& artifact : FaqiCtrl::Get()->GetAllFaqiIsGetted())
        if (artifact->IsEquip()) artifact->UnEquipFaqi();
}

void Own() {
    auto weapon = WeaponManager::Find(found);
    if (!weapon->isGet()) weapon->GetReward(1, RewardFlag::None);
}

void Open(const char* screen) {
    State::Do("OpenScreen", screen);
}

Ref<PropsBase> Find(const std::string& model) {
    for (auto& creator : PropsCreator::editorList)
        if (creator->modelName.name == model && creator->props) return creator->props;
    return {};
}

// What each lesson is about, and who tells of it. Asked for again and again until it begins.
struct Occasion {
    std::function<void(Player&)> give;
    bool stays = false;      // nothing can take it away: it comes by itself when he has time
    const char* thing = "";  // the model of what begins it, which doesn't stand in every level
};

const std::map<TeachingName, Occasion>& Occasions() {
    static const std::map<TeachingName, Occasion> all{
        {MoveTeaching, {[](auto&) { TeachingManager::teachingDic[MoveTeaching]->StartSoon(); }, true}},
        {WeakExecutionTeaching, {[](auto&) {
             Tell("104");
             if (auto one = Somebody(1.6f, "Idle"); one && one->isAlive() && !one->canExc())
                 State::Do("HurtMonster", std::to_string(one->creatorId()) + " 1 Body Guard");
         }}},
        {RangedAttackTeaching, {[](auto&) {
             Tell("105");
             Somebody(7, "Idle");
         }}},
        {DodgeTeaching, {[](auto&) { Somebody(3, "Chase"); }}},
        {RunTeaching, {[](auto&) { Tell("109"); }, true}},
        {CrouchTeaching, {[](auto&) { Tell("106"); }, true}},
        {AssTeaching, {[](auto& player) {
             Tell("107");
             if (!player.isSquat) player.StandOrSquat();
             Somebody(1.6f, "Idle");
         }}},
        {ChangeWeaponTeaching,
         {[](auto&) {
              Own();
              if (!WeaponManager::Find(found)->isEquip) WeaponManager::EquipWeapon(found);
              Tell("EquipWeaponEnd");
          },
          true}},
        {FaqiTeaching,
         {[](auto&) {
              State::Do("Grant", "20301 1");
              Tell("faqiTeaching");
          },
          true}},
        {DenglongTeaching, {[](auto&) { Open("LanternUI"); }}},
        {WeaponRandomTeaching, {[](auto&) {
             if (MoneyInfo::GetMoneyEntity(MoneyType::LotteryOperators)->count() < 1)
                 MoneyInfo::OwnMoney(MoneyType::LotteryOperators, 1);
             Open("LanternUI");
         }}},
        {WeaponEquipTeaching,
         {[](auto&) {
              Own();
              PutAside();
              Tell("WeaponEquip");
          },
          true}},
        {WeaponUpgradeTeaching, {[](auto&) {
             State::Do("Souls", "900");
             Own();
             Open("LanternUI");
         }}},
        {MpTeaching, {[](auto& player) {
             player.ChangeEnergy(-player.maxEnergy);
             EventCenter::Dispatch(Events::ShowTextTip, TextTipType::Energy);
         }}},
        {StrengthTeaching, {[](auto& player) {
             Somebody(6, "Chase");
             player.ChangeStrength(-player.maxStrength);
         }}},
        {BagTeaching,
         {[](auto&) { EventCenter::Dispatch(Events::OnPickUpProp, Ref<InteractiveToBag>()); }, true}},
        {MapTeaching, {[](auto&) { Open("MapUI"); }}},
        {TurntableTeaching, {[](auto&) { Find("ZhuanPan")->OnInteractive(); }, false, "ZhuanPan"}},
        {CupTeaching, {[](auto&) { Find("BeiZi")->OnInteractive(); }, false, "BeiZi"}},
        {PoPoAnim, {[](auto&) { Tell("110"); }, true}},
        {HealTeaching,
         {[](auto& player) {
              if (player.hp > player.maxHp / 2) State::Do("HurtPlayer", std::to_string(player.maxHp / 2));
          },
          true}},
        {DeBuffTeaching, {[](auto&) { EventCenter::Dispatch(Events::OnAddBuff); }}},
        {RedEyeMonTeaching, {[](auto&) {
             if (auto one = Somebody(6, "Chase")) {
                 one->isRed = true;
                 EventCenter::Dispatch(Events::onMonsterFight, Ref<IMonster>(*one));
             }
         }}},
    };
    return all;
}

LAMPLIT_DEFINE_ENUM(Way, Death, Screens, Menu, Scene, Walk)

class Learning : public ScriptedPlayer {
public:
    explicit Learning(const std::string& wanted) {
        State::Do("UseKeys", "");
        for (auto& [name, lesson] : TeachingManager::teachingDic)
            if (wanted.empty() ? !elsewhere.contains(name) : wanted == EnumName(name))
                for (auto way : {Way::Death, Way::Screens, Way::Menu, Way::Scene, Way::Walk})
                    all.emplace_back(name, way);
        if (all.empty()) throw std::runtime_error("there is no such lesson");
    }

    bool Play() {
        Count();
        Look();
        if (!plan.empty()) {
            if (plan.front()()) plan.pop_front(), since = now;
            return false;
        }
        since = now;
        if (all.empty()) {
            if (!GoesBack()) return false;
            LetGo();
            std::string text;
            for (auto& fault : faults) text += "\n    " + fault;
            if (!text.empty()) throw std::logic_error("not every lesson is learnt once:" + text);
            return true;
        }
        std::tie(name, way) = all.front();
        all.pop_front();
        auto occasion = Occasions().find(name);
        if (occasion == Occasions().end() || (*occasion->second.thing && !Find(occasion->second.thing))) {
            Blame("it has no occasion here");
            return false;
        }
        if (*occasion->second.thing) elsewhere.insert(name);
        about = &occasion->second;
        Plan();
        return false;
    }

private:
    Ref<IMonster> Hunter() const override { return {}; }  // he only learns

    Teaching& lesson() const { return *TeachingManager::teachingDic.at(name); }
    bool isTaught() const { return TeachingManager::CurTeaching.Get() == &lesson(); }
    // A page of a screen, which is no lesson that runs.
    bool isShown() const { return isTaught() || Pages() > 0; }

    void Blame(const std::string& what) {
        std::string fault = std::string(EnumName(name)) + ", " + std::string(EnumName(way)) + ": " + what;
        if (std::find(faults.begin(), faults.end(), fault) != faults.end()) return;
        faults.push_back(fault);
        std::printf("%s\n", fault.c_str());
        std::fflush(stdout);
    }

    static int Pages() {
        std::set<const SceneObject*> all;
        for (auto& one : Canvases::AllSeen())
            for (auto* at = one.graphic ? &one.graphic->sceneObject() : nullptr; at; at = at->parent())
                if (at->name == "Teaching" && one.alpha > 0.1f) all.insert(at);
        return int(all.size());
    }

    void Look() {
        if (isTaught() && IsFree() && CanMove()) read += Time::deltaTime();
        int cards = 0;
        if (auto running = TeachingManager::CurTeaching; running && running->labelPre)
            for (auto& hint : running->labelPre->children()) cards += hint->activeInHierarchy();
        if (cards + Pages() > 1) Blame("two speak at once");
    }

    void Plan() {
        plan = {[this] { return Prepare(); },
                [this] { return WaitsForIt(); },
                [this] { return Begins("it never begins"); },
                [this] {
                    if (now < since + 1.2) return false;
                    wasHeld = !lesson().isFree() || Pages() > 0;
                    return true;
                },
                Disturb(),
                [this] { return IsBack(); },
                [this] { return goesOn || IsPeace(); },
                [this] { return lesson().IsComplete() || Begins("it is lost"); },
                [this] { return Learnt(); },
                [this] { return StaysAway(); }};
    }

    static void Clear() {
        for (auto& creator : MonsterCreator::creatList) creator->DestroyMonster();
        if (!Player::player) return;
        char place[40];
        snprintf(place, sizeof place, "%f %f 0", placeX, placeZ);
        State::Do("StandAt", place);
    }

    static bool IsFree() {  // to act, with nothing over the world
        auto& player = Player::player;
        return player && player->IsAlive() && !player->inTimeline && Screen() == ScreenName::GameUI &&
               !UIController::isBusy() && !CommonPopup::isPopup &&
               !player->ContainStation(PlayerStation::Story);
    }

    // Out of whatever still goes on.
    bool GoesBack() {
        if (IsFree()) return true;
        auto& player = Player::player;
        if (player && !player->IsAlive()) {
            BePatient(30);
            AnswersScreen();
            return false;
        }
        if (IsTime("back", 1)) Tap(player && player->inTimeline ? "Mouse Left" : "Escape");
        return false;
    }

    bool Prepare() {
        if (!GoesBack()) return false;
        TeachingManager::EditorCompleteAllTeaching();
        Clear();
        Player::player->FillUp();
        if (Player::player->isSquat) Player::player->StandOrSquat();
        PutAway();
        lesson().teachState = Teaching::TeachState::None;
        if (name == BagTeaching)  // which the other one makes needless
            TeachingManager::teachingDic[WeaponEquipTeaching]->teachState = Teaching::TeachState::Ready;
        TeachingManager::lastEnd = TeachingManager::peaceUntil = wakes = -never;
        TeachingManager::hasStoodStill = false;
        return true;
    }

    // The battle screen comes to the front again and again.
    bool WaitsForIt() {
        if (IsTime("front", 1)) EventCenter::Dispatch(Events::Event_OpenUI, std::string(ScreenName::GameUI));
        if (isShown() && !about->stays) Blame("it comes without an occasion");
        return isShown() || now > since + 3;
    }

    bool Begins(const char* otherwise) {
        if (isShown()) return read = 0, true;
        if (Player::player && !Player::player->IsAlive()) return GoesBack();
        if (now > since + 45) {
            Blame(otherwise);
            return true;
        }
        if (IsFree() && IsTime("occasion", 1)) about->give(*Player::player);
        if (IsTime("stage", 20)) Clear();  // who stood there may have forgotten him
        return false;
    }

    // As far as the world lets it happen.
    Step Disturb() {
        switch (way) {
            case Way::Death:
                return Die();
            case Way::Screens:
                return OpenScreens();
            case Way::Menu:
                return Leave();
            case Way::Scene:
                return [this, begun = false]() mutable {
                    if (!std::exchange(begun, true) && CanMove()) State::Do("Scene", "StandUp");
                    return now > since + 2;
                };
            case Way::Walk:
                return [this] {
                    if (IsTime("shift", 2)) Tap("Left Shift");  // nobody runs backwards
                    if (now < since + 3) return Push({0, 0, -1}), false;
                    Push({});
                    return true;
                };
        }
        return {};
    }

    static bool CanMove() { return IsFree() && BattleController::pauseList().empty(); }

    Step Die() {
        return [this, begun = false]() mutable {
            if (!std::exchange(begun, true) && CanMove()) State::Do("HurtPlayer", "99999"), wakes = 0;
            BePatient(30);
            if (Player::player->IsAlive()) return now > since + 1;
            AnswersScreen();
            return false;
        };
    }

    Step OpenScreens() {
        std::string keys = "MBP";
        return [this, keys, screen = Screen()]() mutable {
            if (Screen() != screen && screen == ScreenName::GameUI) {
                if (IsTime("back", 0.7f)) Tap("Escape");
                return false;
            }
            if (keys.empty()) return now > since + 6;
            if (!IsTime("key", 1.5f)) return false;
            Tap(keys.substr(0, 1));
            keys.erase(0, 1);
            return false;
        };
    }

    Step Leave() {
        return [this, isOut = false]() mutable {
            if (!isOut && !GoesBack()) return false;
            if (!std::exchange(isOut, true)) {
                wakes = 0;
                BattleController::Save(SaveFlag::Loading);
                BattleController::ExitBattle(OutGameStation::Break);
            }
            if (Screen() == "MainUI") Touch({"continueBtn"});
            return now > since + 1 && IsFree();
        };
    }

    bool IsBack() {
        constexpr double toRead = 3;
        goesOn = wasHeld && isShown();
        if (!goesOn && !GoesBack()) return false;
        goesOn = isShown();
        if (wakes == 0) wakes = now;
        if (lesson().IsComplete() && !wasHeld && read < toRead) Blame("it counts as learnt");
        return true;
    }

    bool IsPeace() {
        constexpr double awake = 5, peace = 14;
        Clear();
        if (isShown()) {
            if (!about->stays)
                Blame("it comes again without an occasion");
            else if (now < wakes + awake)
                Blame("it comes as soon as he wakes");
            return true;
        }
        return now > since + peace;
    }

    bool Learnt() {
        if (!isShown()) {
            if (!lesson().IsComplete()) Blame("it is over, and not learnt");
            Push({});
            given = false;
            return true;
        }
        if (now > since + 60) {
            Blame("it doesn't end");
            TeachingManager::EndTeaching(name);
        }
        if (Pages() > 0) return Touch({"Seen"}), false;
        if (Learns()) return false;
        // Whatever one can do by himself.
        State::Look(4, 0);
        Push(Player::player->transform().forward());
        Run();
        if (IsTime("strike", 1)) Tap("Mouse Left");
        if (IsTime("drink", 1)) Tap("R");
        return false;
    }

    bool StaysAway() {
        if (!given && !GoesBack()) return since = now, false;
        if (!std::exchange(given, true)) about->give(*Player::player);
        if (isShown()) Blame("it comes again, and he knows it");
        return now > since + 3;
    }

    static inline std::set<TeachingName> elsewhere;  // learnt in another level already
    std::deque<Step> plan;
    std::deque<std::pair<TeachingName, Way>> all;
    TeachingName name{};
    Way way{};
    const Occasion* about = nullptr;
    bool wasHeld = false;  // the world stood still for it
    bool goesOn = false;   // after what came between
    bool given = false;    // once more
    double since = 0, wakes = -never, read = 0;
    std::vector<std::string> faults;
};

}  // namespace

void Pupil::AddStep() {
    State::AddStep("learns", [](auto& lesson) {
        return [learning = std::make_shared<Learning>(lesson)] { return learning->Play(); };
    });
}

}  // namespace Autoplay
