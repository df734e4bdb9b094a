#include "game/lessons/GaugeLessons.h"

#include "framework/core/EventKeys.h"
#include "game/flow/TextTipType.h"
#include "game/player/Player.h"
#include "game/screens/GameUI.h"

static Ref<SceneObject> Around(const Ref<Image>& bar) {  // the scroll that it lies on
    return Ref<SceneObject>(bar->sceneObject().parent());
}

void StrengthTeaching::Listen() {
    EventCenter::Register(Events::OnPlayerComplete, {this, &StrengthTeaching::OnPlayerComplete});
}

void StrengthTeaching::OnPlayerComplete() {
    Callback<float> handler{this, &StrengthTeaching::OnStrengthChange};
    Player::player->onStrengthChange.Remove(handler);
    Player::player->onStrengthChange.Add(handler);
}

void StrengthTeaching::OnStrengthChange(float) {
    if (Player::player && Player::player->strength <= 0) StartSoon();
}

Method StrengthTeaching::Lesson() {
    co_await Read(0, In<GameUI>([](GameUI& screen) { return Around(screen.playerStateUI->strengthBar); }));
    EndTeaching();
}

void MpTeaching::Listen() {
    EventCenter::Register(Events::ShowTextTip, {this, &MpTeaching::OnTextTip});
}

void MpTeaching::OnTextTip(TextTipType type) {
    if (type == TextTipType::Energy) StartSoon();
}

Method MpTeaching::Lesson() {
    co_await Read(0, In<GameUI>([](GameUI& screen) { return screen.playerStateUI->faliRoot; }));
    EndTeaching();
}

void HealTeaching::Listen() {
    EventCenter::Register(Events::OnPlayerHurt, {this, &HealTeaching::OnPlayerHurt});
}

// Small wounds add up, too.
void HealTeaching::OnPlayerHurt(int, const PlayerDamage& damage) {
    if (Player::player && (damage.damage > DAMAGE || Player::player->hp < Player::player->maxHp / 2))
        StartSoon();
}

bool HealTeaching::CanBegin() const {
    return Teaching::CanBegin() && Player::player->pillCount > 0 &&
           Player::player->hp < Player::player->maxHp;
}

Method HealTeaching::Lesson() {
    co_await Read(0, In<GameUI>([](GameUI& screen) { return Around(screen.playerStateUI->hpBar); }));
    co_await Click(1, &GameUI::pillBtn);
    EndTeaching();
}
