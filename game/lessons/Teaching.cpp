#include "game/lessons/Teaching.h"

#include "engine/input/Input.h"
#include "engine/platform/Screen.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/PartTween.h"
#include "framework/core/events/Announce.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/UICommpont.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/SaveStore.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/flow/BattleKeys.h"
#include "game/lessons/TeachingHint.h"
#include "game/lessons/TeachingManager.h"
#include "game/lessons/TeachingMaskUI.h"
#include "game/player/Player.h"
#include "game/player/input/InputSystem.h"
#include "game/screens/PlayerInputCtrl.h"
#include "game/screens/battle/BattleControl.h"
#include "game/screens/battle/GameUI.h"

// Seconds that a control may take to come, for graves open slowly, and that one may be out of use.
static constexpr float patience = 12, rest = 2;

void Teaching::InitTeaching() {
    auto saved = SaveStore::Read(*this);
    wasDue = saved == due;
    if (saved && !wasDue)
        teachState = TeachState::Complete;
    else
        Listen();
}

bool Teaching::CanBegin() const {
    using enum PlayerStation;
    auto& player = Player::player;
    if (player && player->fightState == PlayerFightState::Fight && !isForFights()) return false;
    if (Time::sinceStart() < std::max(TeachingManager::lastEnd + breather(), TeachingManager::peaceUntil))
        return false;
    return Front<GameUI>() && player && !player->inTimeline && !CommonPopup::isPopup &&
           !Has(player->station(), Story | Death | Ass | Excute | Hurt | Dodge | DragMove) && isOccasion();
}

bool Teaching::isJustAsked() const {
    return Time::sinceStart() < asked + 6;
}

void Teaching::BeginAt(const std::string& word) {
    beginning = word;
    EventCenter::Register(Events::TeachEvent, {this, &Teaching::OnTeachEvent});
}

void Teaching::OnTeachEvent(const std::string& word) {
    if (word != beginning) return;
    asked = Time::sinceStart();
    StartSoon();
}

void Teaching::BeginAfter(TeachingName lesson) {
    before = lesson;
    EventCenter::Register(Events::Event_OpenUI, {this, &Teaching::OnUIOpen});
}

void Teaching::OnUIOpen(const std::string& screen) {
    if (screen == ScreenName::GameUI && TeachingManager::CompleteTeaching(*before)) StartSoon();
}

// What comes again gives way to what doesn't, and what stands beside the play to what another screen teaches.
bool Teaching::IsItsTurn() const {
    auto& current = TeachingManager::CurTeaching;
    if (!current) return true;
    return !comesAgain() && (current->comesAgain() || (current->isFree() && !Front<GameUI>()));
}

Method Teaching::StartSoon() {
    if (teachState != TeachState::None || std::exchange(isAwaited, true)) co_return;
    if (!std::exchange(wasDue, true)) SaveStore::Write(*this);
    if (auto screen = UIController::Get(ScreenName::GameUI)->viewBase().As<GameUI>()) screen->TeachBtnInit();
    std::function<bool()> isTurn = [this] {
        if (IBattlePlayer::current && isFoundOut()) return EndTeaching(), false;
        if (IBattlePlayer::current) return IsItsTurn() && CanBegin();
        isAwaited = false;  // the level was left
        Async::StopAsync(this);
        return false;
    };
    co_await Async::WaitUntil(isTurn, this);
    isAwaited = false;
    StartTeaching();
}

void Teaching::StartTeaching() {
    if (teachState != TeachState::None || !IsItsTurn()) return;
    if (TeachingManager::CurTeaching) TeachingManager::CurTeaching->BreakOff();
    teachState = TeachState::Ready;
    TeachingManager::CurTeaching = this;
    if (pauses) {
        UICommpont::FreezeUITime(this, 1);  // who is busy pressing doesn't tap it away
        if (auto* screen = Front<GameUI>())
            for (auto* pad : std::initializer_list<UIScrollBase*>{
                     screen->leftJoyStick.Get(), screen->rightJoyStick.Get(), screen->attackBtn.Get()})
                if (pad) pad->Stop();
        Pause();
        if (auto& player = Player::player; player && player->fightState == PlayerFightState::Fight)
            TeachingManager::hasStoodStill = true;
    }
    Announce(Events::GameTeachStart, teachingName);
    Lesson();
}

// A scene that has begun meanwhile keeps the back key.
static void AllowBack(bool isAllowed) {
    if (!isAllowed || !AboveFlow::isInScene()) UIController::canPhysiceback(isAllowed);
}

void Teaching::Close() {
    Async::StopAsync(this);
    isAwaited = false;
    PutOut();
    if (labelPre) World::Destroy(*labelPre);
    hasHints = false;
    TeachingManager::lastEnd = Time::sinceStart();
    if (TeachingManager::CurTeaching.Get() == this) {
        TeachingManager::CurTeaching = nullptr;
        TeachingMaskUI::Instance->CloseMask();
        AllowBack(true);
    }
    Continue();
}

void Teaching::EndTeaching() {
    Close();
    Remember();
    Announce(Events::GameTeachComplete, teachingName);
    if (IBattlePlayer::current) BattleController::Save();
}

// It was not seen to its end: the next occasion brings it back, unless he has read it.
void Teaching::BreakOff() {
    constexpr float toRead = 3;
    bool isOver = !step.isFree || (step.lasts > 0 && shown > toRead);
    isOver ? EndTeaching() : BeginAnew();
}

void Teaching::BeginAnew() {
    Close();
    teachState = TeachState::None;
    StartSoon();
}

void Teaching::Remember() {
    if (std::exchange(teachState, TeachState::Complete) == TeachState::Complete) return;
    SaveStore::Write(*this);
    AnalyticsEvent::SendEvent(AnalyticsType::CompleteTeach, *localUid(), false);
}

void Teaching::Pause() {
    BattleController::Pause(*localUid());
}
void Teaching::Continue() {
    BattleController::Continue(*localUid());
}

Method Teaching::Lesson() {
    EndTeaching();
    co_return;
}

void Teaching::LoadHints() {
    std::string path = "UI/GameTeaching/" + *localUid() + ".prefab";
    AssetLoad::Instantiate(path, TeachingMaskUI::Instance->transform(),
                           [self = Ref<Teaching>(this), name = *localUid()](const Ref<SceneObject>& hints) {
                               if (!hints) return Log::Error("未找到教学提示框:", name);
                               if (!self || self->teachState != TeachState::Ready)
                                   return World::Destroy(*hints);
                               self->labelPre = hints;
                               self->ShowHint();
                           });
}

AsyncTask Teaching::Do(Step next) {
    if (!std::exchange(hasHints, true)) LoadHints();
    step = std::move(next);
    missed = shown = 0;
    isNew = true;
    TeachingMaskUI::Instance->OpenMask(!step.isFree);
    AllowBack(step.isFree);
    return Async::WaitUntil([this] { return GoOn(); }, this);
}

static int Clicks(const SceneObject& control) {
    auto button = control.GetComponent<UIBtnBase>();
    return button ? button->clickCount() : 0;
}

AsyncTask Teaching::Click(int hint, Control button) {
    auto isClicked = [this] { return lit && Clicks(*lit) != clicks; };
    return Do({hint, std::move(button), isClicked});
}

AsyncTask Teaching::Read(int hint, Control shown) {
    Step next{hint, std::move(shown), [this] { return wasRead; }};
    next.isRead = true;
    return Do(std::move(next));
}

AsyncTask Teaching::ReadGauge(int hint, Control gauge, Control also) {
    Step next{hint, std::move(gauge), [this] { return wasRead; }, std::move(also)};
    next.isRead = next.blinks = true;
    return Do(std::move(next));
}

AsyncTask Teaching::Attack(int hint) {
    Step next{hint, In(&GameUI::attackBtn), [] {
                  auto* screen = Front<GameUI>();
                  return screen && screen->attackBtnDown;
              }};
    next.below = In(&GameUI::attackBtn1);
    next.ink = 0.45f;                                      // one looks where one strikes
    next.isFree = !PlayerInputCtrl::byTouch() && !pauses;  // with a mouse there is no button to light
    return Do(std::move(next));
}

static bool CanBeUsed(const Ref<SceneObject>& control) {
    if (!control || !control->activeInHierarchy()) return false;
    auto button = control->GetComponent<Selectable>();
    return !button || button->CanBeUsed();
}

// Keys and pads have no finger for what has no key of its own.
static bool Accepts(const Ref<SceneObject>& control) {
    auto own = control ? PlayerInputCtrl::SourceOf(control->name, PlayerInputCtrl::hands) : "";
    if (PlayerInputCtrl::byTouch() || !own.empty()) return false;
    auto keys = {"Pad Y", "Space", "F"};
    return !UICommpont::isFreezed() && std::any_of(keys.begin(), keys.end(), Input::wentDown);
}

// A finger or a key that the lesson doesn't wait for.
static bool IsPressedBeside(const SceneObject& control) {
    auto* place = RectTransform::Of(&control.transform());
    auto isBeside = [&](auto& touch) {
        return touch.phase == Touch::Phase::Began && place && !place->ContainsScreenPoint(touch.position);
    };
    using enum InputKeys;
    static constexpr InputKeys keys[] = {AttackBtn, DodgeBtn, CrouchBtn, JoystickLB,
                                         PillBtn,   ViewBtn,  JoystickY, JoystickB};
    std::string own = PlayerInputCtrl::SourceOf(control.name, PlayerInputCtrl::hands);
    auto isOther = [&](InputKeys key) {
        std::string source =
            InputSystem::SourceOf(key, PlayerInputCtrl::hands == PlayerInputCtrl::Hands::Pad);
        return !source.empty() && source != own && Input::wentDown(source);
    };
    return std::any_of(Input::touches().begin(), Input::touches().end(), isBeside) ||
           std::any_of(std::begin(keys), std::end(keys), isOther);
}

bool Teaching::GoOn() {
    auto player = IBattlePlayer::current;
    bool isHeld = !step.isFree;  // can do nothing else meanwhile
    // The press that has just closed another screen isn't meant for this.
    bool isLeft = !std::exchange(isNew, false) && isHeld && Input::backPressed() && !UICommpont::isFreezed();
    if (!player || player->isDead() || isLeft) return BreakOff(), false;
    // Who did it while another screen or prompt had hidden the card.
    if (step.isFree && Player::player && isFoundOut()) return EndTeaching(), false;
    if (isLit) shown += TimeHelper::deltaTime();
    if (isLit && (step.isDone() || (step.lasts > 0 && shown > step.lasts))) return PutOut(), true;
    auto control = step.control ? step.control() : Ref<SceneObject>();
    // A scene has words of its own.
    bool isCovered = step.isFree && Player::player && Player::player->inTimeline;
    if (step.control && (isCovered || !CanBeUsed(control))) {
        PutOut();
        missed += TimeHelper::unscaledDeltaTimeIgnorePause();
        if ((isHeld || comesAgain()) && missed > (control ? rest : patience)) BreakOff();
        return false;
    }
    if (std::exchange(missed, 0.0f) > 0 && step.isFree && !isOccasion()) return BreakOff(), false;
    if (!isLit || !(lit == control)) return Light(control), false;
    if (!isHeld) return false;
    Accepts(control) ? Fulfil() : Answer();
    return false;
}

void Teaching::Fulfil() {
    if (step.isRead)
        wasRead = true;
    else if (auto button = lit ? lit->GetComponent<UIBtnBase>() : Ref<UIBtnBase>())
        button->OnClickAction();
}

// The token below a control of the battle screen.
static void ShowToken(const Ref<SceneObject>& control, bool isShown) {
    auto battle = control ? control->GetComponent<BattleControl>() : Ref<BattleControl>();
    if (battle) battle->HasKey(isShown);
}

void Teaching::Light(const Ref<SceneObject>& control) {
    PutOut();
    isLit = true, wasRead = false;
    lit = control;
    if (control) clicks = Clicks(*control);
    if (control && !step.isFree && PlayerInputCtrl::hands == PlayerInputCtrl::Hands::Pad) {
        Input::Point(Canvases::CenterOf(*control));  // there "A" presses it
        // Under the ink "B" doesn't open the bag: it leaves the lesson.
        if (PlayerInputCtrl::SourceOf(control->name, PlayerInputCtrl::hands).empty())
            ShowToken(control, false);
    }
    auto& mask = *TeachingMaskUI::Instance;
    mask.SetAlpha(step.isFree ? 0 : step.ink);
    if (control && !step.isFree) {
        for (auto& part : {step.below ? step.below() : Ref<SceneObject>(), control}) {
            if (!part) continue;
            AddTeachCanvas(*part, !step.isRead, TeachingMaskUI::liftedOrder);
            if (step.blinks) Blink(*part);
        }
    }
    // A pad's pointer needn't be on the control: there is nothing else to press.
    if (!step.isFree)
        mask.AddClickAction([self = Ref<Teaching>(this)] {
            if (self->step.isRead || PlayerInputCtrl::hands == PlayerInputCtrl::Hands::Pad) self->Fulfil();
        });
    ShowHint();
}

void Teaching::ShowHint() {
    if (!labelPre || !isLit) return;
    auto& hints = labelPre->children();
    if (step.hint >= int(hints.size())) return Log::Error("lesson ", *localUid(), " has no hint ", step.hint);
    auto& hint = *hints[size_t(step.hint)];
    auto mark = step.mark ? step.mark() : lit;
    if (auto words = hint.GetComponent<TeachingHint>(); words && mark)
        words->Show(*mark, !step.isFree, step.isRead);
    hint.SetActive(true);
}

// The hint blinks.
void Teaching::Answer() {
    if (step.isRead || !lit || !labelPre || !IsPressedBeside(*lit)) return;
    if (auto blink = labelPre->children()[size_t(step.hint)]->GetComponent<PartTween>()) blink->Restart();
}

// Never quite gone, or its hint would take it for what isn't there.
void Teaching::Blink(SceneObject& target) {
    auto& group = target.AddComponent<CanvasGroup>();
    group.FadeTo(0.15f, 0.5f).Unscaled().Loops(-1, true).With(group);
    lifted.push_back(Ref<Component>(group));
}

void Teaching::PutOut() {
    if (!std::exchange(isLit, false)) return;
    ShowToken(std::exchange(lit, nullptr), true);
    // What was lit may cost something: the next "A" only shows what it would press.
    if (!step.isFree && PlayerInputCtrl::hands == PlayerInputCtrl::Hands::Pad)
        Input::Point({float(Screen::width()) / 2, float(Screen::height()) / 2});
    RemoveTeachCanvas();
    if (labelPre)
        for (auto& hint : labelPre->children()) hint->SetActive(false);
    TeachingMaskUI::Instance->ClearAction();
    TeachingMaskUI::Instance->SetAlpha(0);
}

void Teaching::AddTeachCanvas(SceneObject& target, bool canClick, int order) {
    auto& canvas = target.AddComponent<Canvas>();
    canvas.sortsItself = true;
    canvas.order = order;
    canvas.takesTouches = canClick;
    lifted.push_back(Ref<Component>(canvas));
}

void Teaching::RemoveTeachCanvas() {
    for (auto& part : lifted)
        if (part) World::DestroyNow(*part);
    lifted.clear();
}

// Aims anew in each frame: the eyes may still sink, because the player crouches.
void Teaching::PlayerFaceToPoint(const Vector3& point, float lerpTime) {
    Ref<Player> player = Player::player;
    Quaternion body = player->transform().rotation(), head = player->cameraRoot->localRotation();
    Tweens::Start(
        lerpTime,
        [=](float part, bool) {
            Vector3 way = point - player->cameraRoot->position();
            float yaw = std::atan2(way.x, way.z), pitch = -std::atan2(way.y, Vector2{way.x, way.z}.Length());
            player->transform().rotation(
                Quaternion::Slerp(body, Quaternion::Euler({0, yaw * toDegrees, 0}), part));
            player->cameraRoot->localRotation(
                Quaternion::Slerp(head, Quaternion::Euler({pitch * toDegrees, 0, 0}), part));
        })
        .Unscaled()
        .With(*player);
}
