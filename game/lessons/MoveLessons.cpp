#include "game/lessons/MoveLessons.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/time/TimeHelper.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleKeys.h"
#include "game/player/Player.h"
#include "game/screens/battle/GameUI.h"

void RotateTeaching::Listen() {
    pauses = false;
    EventCenter::Register(Events::OnPlayerComplete, {this, &RotateTeaching::OnPlayerComplete});
    EventCenter::Register(Events::Event_OpenUI, {this, &RotateTeaching::OnScreenOpen});
    EventCenter::Register(Events::StoryTimelineEnd, {this, &RotateTeaching::OnStoryEnd});
}

// The first convict has had him strike, and dodge.
void RotateTeaching::OnStoryEnd(const std::string& story) {
    if (story == StoryKey::FirstMonster && !IsComplete()) hasStruck = true;
}

// Who strikes knows how, whatever card is up. Who rests at a lantern without having struck is through with
// it, too: while this lasts, the game goes on at its very beginning.
bool RotateTeaching::isFoundOut() const {
    auto* screen = Front<GameUI>();
    return hasRested || (learnt == 2 && (hasStruck || (screen && screen->attackBtnDown)));
}

static Vector3 Sight() {
    return Player::player->evCamera->transform().forward();
}

// The player has the whole screen until the first blow: who knows all this is through in three seconds. Who
// was disturbed goes on where he was.
Method RotateTeaching::Lesson() {
    Step look{0, In(&GameUI::rightJoyStick), [seen = Sight()] { return Vector3::Angle(seen, Sight()) > 8; }};
    look.isFree = true;
    if (learnt < 1) {
        co_await Do(look);
        learnt = 1;
        AnalyticsEvent::SendEvent(AnalyticsType::CompleteTeach, "RotateTeaching", false);
    }

    Step walk{1, In(&GameUI::leftJoyStick), [way = 0.0f]() mutable {
                  return (way += Player::player->currentSpeed() * TimeHelper::deltaTime()) > 2;
              }};
    walk.mark = In<GameUI>([](GameUI& screen) { return screen.leftJoyStick->rest; });
    walk.isFree = true;
    if (learnt < 2) {
        co_await Do(walk);
        learnt = 2;
        AnalyticsEvent::SendEvent(AnalyticsType::CompleteTeach, "MoveTeaching2", false);
    }

    if (!hasStruck) co_await Attack(2);
    EndTeaching();
}

void RotateTeaching::EndTeaching() {
    Teaching::EndTeaching();
    TellOfEnd();
}

Method RotateTeaching::TellOfEnd() {
    co_await Async::WaitforSeconds(2, this);
    EventCenter::Dispatch(Events::TeachEvent, "MoveTeachEnd");
}

void DodgeTeaching::Listen() {
    BeginAt("MoveTeachEnd");
    BeginAfter(TeachingName::MoveTeaching);
    EventCenter::Register(Events::StoryTimelineEnd, {this, &DodgeTeaching::OnStoryEnd});
}

void DodgeTeaching::OnStoryEnd(const std::string& story) {
    if (story == StoryKey::FirstMonster && !IsComplete()) EndTeaching();
}

bool DodgeTeaching::isFoundOut() const {
    return Player::player && Player::player->ContainStation(PlayerStation::Dodge);
}

bool DodgeTeaching::isOccasion() const {
    auto strikesSoon = [](auto& monster) { return monster->isFighting() && monster->toPlayerDistance() < 5; };
    auto all = IMonsterCtrl::Living();
    return isJustAsked() || std::any_of(all.begin(), all.end(), strikesSoon);
}

Method DodgeTeaching::Lesson() {
    co_await Click(0, &GameUI::dodgeBtn);
    EndTeaching();
}

void RunTeaching::Listen() {
    pauses = false;
    BeginAt("109");
}

bool RunTeaching::isFoundOut() const {
    return Player::player && Player::player->ContainStation(PlayerStation::Running);
}

// Who doesn't want to run now has read how.
Method RunTeaching::Lesson() {
    auto& player = *Player::player;
    if (player.isSquat) player.StandOrSquat();
    player.ChangeStrength(player.maxStrength);
    Step run{0, In(&GameUI::leftJoyStick), [this] { return isFoundOut(); }};
    run.mark = In(&GameUI::runRoot);
    run.isFree = true;
    run.lasts = 30;
    co_await Do(run);
    EndTeaching();
}

bool CrouchTeaching::isFoundOut() const {
    return Player::player && Player::player->isSquat;
}

Method CrouchTeaching::Lesson() {
    if (!Player::player->isSquat) co_await Click(0, &GameUI::crouchBtn);
    EndTeaching();
}

void TaleTeaching::Listen() {
    pauses = false;
    BeginAt("110");
    EventCenter::Register(Events::StoryTimelineEnd, {this, &TaleTeaching::OnStoryEnd});
}

void TaleTeaching::OnStoryEnd(const std::string& story) {
    if (story != StoryKey::PoPoStory) return;
    SaveStore::Write(story, "1", "");  // not again below the well
    if (!IsComplete()) EndTeaching();
}

Method TaleTeaching::Lesson() {
    Player::player->PlayStoryTimeline(StoryKey::PoPoStory);
    std::function<bool()> isOver = [] { return !Player::player || !Player::player->inTimeline; };
    co_await Async::WaitUntil(isOver, this);
    Player::player ? EndTeaching() : BeginAnew();
}
