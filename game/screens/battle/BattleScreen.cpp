#include "game/screens/battle/BattleScreen.h"

#include "engine/time/Time.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/FontSetting.h"
#include "framework/ui/KeyPress.h"
#include "framework/ui/Language.h"
#include "framework/ui/UIController.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/flow/BattleProcedure.h"
#include "game/player/IBattlePlayer.h"
#include "game/props/PropsBase.h"
#include "game/props/things/Remark.h"

// What can be used only from its front, and he looks at its back.
static bool IsBehindAThing() {
    auto isItsBack = [](const Ref<LookPoint>& point) {
        return point && point->sceneObject().activeInHierarchy() && point->forwardShow && point->isForward &&
               point->isInReach() && point->IsInVisiable(1) && !point->isLookAtPlayer &&
               point->target->canInteractive();
    };
    auto& all = PropsCreator::editorList;
    return std::any_of(all.begin(), all.end(), [&](auto& creator) {
        if (!creator->props) return false;
        auto& points = creator->props->lookPoints;
        return std::any_of(points.begin(), points.end(), isItsBack);
    });
}

std::string BattleScreen::WhyNot(const std::string& control) const {
    if (control != "UIInteractionNode") return "3252";
    if (auto seen = handNode->Nearest(false))  // in reach, it lies beside where he looks
        return seen->lookPoint->isInReach() ? "3263" : stepCloser;
    if (IsBehindAThing()) return stepBefore;
    auto eye = AboveFlow::playerCamera();
    std::string remark = eye ? Remark::Before(eye->transform()) : "";
    return remark.empty() ? nothingNear : remark;
}

void BattleScreen::TellWhyNot(const std::string& control) {
    auto& player = IBattlePlayer::current;
    if (player && !player->isDead()) Answer(WhyNot(control));
}

void BattleScreen::Answer(const std::string& text) {
    if (text.empty() || !sceneObject().activeInHierarchy()) return;
    isForHand = false;
    answer->sceneObject().GetComponentInChildren<Label>(true)->SetKey(text);
    answer->time = Language::SecondsToRead(Language::GetContent(text));
    PlaceAnswer();
    answer->Show();
}

// Not over the words of a prompt.
void BattleScreen::PlaceAnswer() {
    constexpr float near = 80, above = 96;
    auto& rect = static_cast<RectTransform&>(answer->transform());
    if (answerHeight == 0) answerHeight = rect.anchoredPosition().y;
    float height = answerHeight;
    if (auto prompt = handNode->Nearest()) {
        float its = static_cast<RectTransform&>(prompt->transform()).anchoredPosition().y -
                    UIController::ConvertScreenToUI({0, 0}).y;
        if (std::abs(its - height) < near) height = its + above;
    }
    rect.anchoredPosition({rect.anchoredPosition().x, height});
}

// What shields a screen that comes or goes lies in it, too.
bool BattleScreen::IsWayOpen(const SceneObject& past) const {
    return past.IsPartOf(sceneObject()) && past.name != UIObject::shield;
}

Ref<UIBtnBase> BattleScreen::WithinReach() const {
    auto nearest = handNode->Nearest();
    return nearest ? nearest->btn : Ref<UIBtnBase>();
}

// A scene that hides the screen has the key for itself. Who presses twice for one thing asks for no other.
void BattleScreen::InterfaceBtn() {
    constexpr double twice = 1;  // seconds
    if (!sceneObject().activeInHierarchy()) return;
    double now = Time::unscaledSinceStart();
    if (auto button = WithinReach()) {
        lastUse = now;
        return KeyPress::InWorld(*button, *this);
    }
    if (now < lastUse + twice) return;
    OnNothingToUse();
    TellWhyNot("UIInteractionNode");
    isForHand = true;
}

// What there is to do now is not "nothing" any more.
void BattleScreen::OnFrame() {
    UIViewBase::OnFrame();
    if (isForHand && answer->sceneObject().activeSelf() && WithinReach())
        answer->sceneObject().SetActive(false);
}

void BattleScreen::OnExit(const Args&) {
    BattleController::Pause(PauseKey::GameUIExit);
    AskToLeave([] { BattleController::Continue(PauseKey::GameUIExit); });
}

void BattleScreen::AskToLeave(Callback<> stay) {
    auto& level = BattleController::ctrlProcedure();
    bool isKept = level && level->mode() != GameMode::Black;
    auto leave = [] {
        BattleController::Save(SaveFlag::Loading);
        BattleController::ExitBattle(OutGameStation::Break);
    };
    CommonPopup::Ask(isKept ? "1807" : "1810", {{std::move(stay), CommonPopup::cancel}, {leave, "1808"}});
}
