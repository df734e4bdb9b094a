#include "game/lessons/GaugeLessons.h"

#include "engine/time/Time.h"
#include "framework/core/events/EventKeys.h"
#include "game/flow/TextTipType.h"
#include "game/lessons/TeachingManager.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerHands.h"
#include "game/screens/battle/GameUI.h"

bool GaugeTeaching::CanBegin() const {
    return !TeachingManager::hasStoodStill && Teaching::CanBegin();
}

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

// Who has his breath back needs no advice.
bool StrengthTeaching::isOccasion() const {
    auto& player = *Player::player;
    return player.ContainStation(PlayerStation::Weak) && player.strength < player.maxStrength / 3;
}

Method StrengthTeaching::Lesson() {
    auto bar = [](GameUI& screen) { return Around(screen.playerStateUI->strengthBar); };
    auto ring = [](GameUI& screen) { return Around(screen.playerStateUI->strengthCircle); };
    co_await ReadGauge(0, In<GameUI>(bar), In<GameUI>(ring));
    EndTeaching();
}

void MpTeaching::Listen() {
    EventCenter::Register(Events::ShowTextTip, {this, &MpTeaching::OnTextTip});
}

void MpTeaching::OnTextTip(TextTipType type) {
    if (type != TextTipType::Energy) return;
    failed = Time::sinceStart();
    StartSoon();
}

// Later he has forgotten that he wanted to throw.
bool MpTeaching::isOccasion() const {
    return Time::sinceStart() < failed + 3;
}

Method MpTeaching::Lesson() {
    co_await ReadGauge(0, In<GameUI>([](GameUI& screen) { return screen.playerStateUI->faliRoot; }));
    EndTeaching();
}

void HealTeaching::Listen() {
    EventCenter::Register(Events::OnPlayerHurt, {this, &HealTeaching::OnPlayerHurt});
}

// Small wounds add up, too.
void HealTeaching::OnPlayerHurt(int, const PlayerDamage& damage) {
    hurt = Time::sinceStart();
    if (Player::player && (damage.damage > DAMAGE || Player::player->hp < Player::player->maxHp / 2))
        StartSoon();
}

bool HealTeaching::isFoundOut() const {
    return Player::player && Player::player->ContainStation(PlayerStation::UsePill);
}

// Drinking takes a while. In a fight one has it when a blow has just fallen, and nobody near strikes on.
bool HealTeaching::isLetDrink() const {
    constexpr double breath = 1.2;
    constexpr float near = 8;
    bool hasBreath = Time::sinceStart() < hurt + breath;
    auto all = IMonsterCtrl::Living();
    return std::none_of(all.begin(), all.end(), [&](auto& monster) {
        return monster->isFighting() && monster->toPlayerDistance() < near &&
               (!hasBreath || monster->ContainStation(MonsterStation::Attack));
    });
}

// Nobody is told to waste most of a draught.
bool HealTeaching::isOccasion() const {
    auto& player = *Player::player;
    return player.pillCount > 0 && player.maxHp - player.hp >= player.hands->draught() / 2 && isLetDrink();
}

Method HealTeaching::Lesson() {
    auto life = [](GameUI& screen) { return Around(screen.playerStateUI->hpBar); };
    co_await ReadGauge(0, In<GameUI>(life));
    co_await Click(1, &GameUI::pillBtn);
    EndTeaching();
}
