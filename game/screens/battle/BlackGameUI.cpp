#include "game/screens/battle/BlackGameUI.h"

#include "framework/core/events/EventKeys.h"
#include "framework/ui/UIController.h"
#include "game/player/IBattlePlayer.h"

void BlackGameUI::OnChildStart() {
    leftJoyStick->AddDragDown({this, &BlackGameUI::StartMove});
    leftJoyStick->AddDrag({this, &BlackGameUI::RoleMove});
    leftJoyStick->AddDragUp({this, &BlackGameUI::StopMove});
    rightJoyStick->AddDragDown({this, &BlackGameUI::OnStartRotate});
    rightJoyStick->AddDrag({this, &BlackGameUI::OnDragUI});
    rightJoyStick->AddDragUp({this, &BlackGameUI::OnStopRotate});
    setBtn->AddListener([] {  // not while somebody falls: no key would close them
        if (UIController::canPhysiceback()) UIController::Open("BattleSettingUI", UITweenType::None, {2});
    });
    EventCenter::Register(Events::piao, {this, &BlackGameUI::Answer});
    EventCenter::Register(Events::piao1, {this, &BlackGameUI::Say});  // what the level says
}

std::string BlackGameUI::WhyNot(const std::string& control) const {
    if (control == "attackBtn") return "4017";
    return control == "runRoot" ? "4019" : BattleScreen::WhyNot(control);
}

void BlackGameUI::Say(const std::string& line, const std::string&) {
    Answer(line);
}

void BlackGameUI::StartMove(Vector2, Vector2) {
    if (auto player = IBattlePlayer::current) player->StartMove(EInputType::UI);
}
void BlackGameUI::RoleMove(Vector2, Vector2, float) {
    if (auto player = IBattlePlayer::current) player->Movement(leftJoyStick->deflection(), EInputType::UI);
}
void BlackGameUI::StopMove(Vector2, Vector2) {
    if (auto player = IBattlePlayer::current) player->StopMove();
}
void BlackGameUI::OnStartRotate(Vector2, Vector2) {
    if (auto player = IBattlePlayer::current) player->StartRotate();
}
void BlackGameUI::OnDragUI(Vector2, Vector2 movement, float) {
    if (auto player = IBattlePlayer::current) player->Rotate(movement);
}
void BlackGameUI::OnStopRotate(Vector2, Vector2) {
    if (auto player = IBattlePlayer::current) player->StopRotate();
}
