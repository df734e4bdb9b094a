#include "game/screens/BattleScreen.h"

void BattleScreen::InterfaceBtn() {
    if (auto nearest = handNode->Nearest()) nearest->btn->OnClickAction();
}
