#include "game/screens/battle/TakedownKey.h"

#include <algorithm>

#include "engine/time/Time.h"
#include "game/flow/AboveFlow.h"
#include "game/monsters/AttackMonster.h"
#include "game/monsters/TakedownCtrl.h"
#include "game/player/Player.h"
#include "game/screens/battle/AssExcuteBtn.h"
#include "game/screens/battle/BattleScreen.h"

static Ref<UIBtnBase> LookedAt(const SceneObject& marks) {
    Ref<UIBtnBase> chosen;
    float least = 0;
    auto eye = AboveFlow::playerCamera();
    for (auto& mark : marks.GetComponentsInChildren<AssExcuteBtn>()) {
        if (!eye || !mark->monster || !mark->btnBase->sceneObject().activeInHierarchy()) continue;
        auto& view = eye->transform();
        float aside = Vector3::Angle(mark->monster->targetPoint() - view.position(), view.forward());
        if (!chosen || aside < least) chosen = mark->btnBase, least = aside;
    }
    return chosen;
}

Ref<UIBtnBase> TakedownKey::Offered() const {
    auto silent = LookedAt(*assNode);
    return silent ? silent : LookedAt(*excuteNode);
}

bool TakedownKey::isLate() const {
    constexpr double late = 0.7;  // seconds
    return Time::sinceStart() < offered + late;
}

void TakedownKey::Remember() {
    asked = Time::unscaledSinceStart();
}

void TakedownKey::OnAfterFrame() {
    constexpr double early = 0.5;  // seconds
    auto blow = Offered();
    if (!blow) return;
    offered = Time::sinceStart();
    bool isMeant = Time::unscaledSinceStart() < std::exchange(asked, -100) + early;
    if (isMeant && !AboveFlow::isTeaching()) blow->OnClickAction();
}

// Who looks at somebody unaware, near enough for a silent blow, hears what it takes.
static std::string WhyNoSilentBlow(const Player& player) {
    auto part =
        player.currentWeapon ? player.currentWeapon->aimMonster.As<IMonsterPart>() : Ref<IMonsterPart>();
    auto one = part ? part->owner() : Ref<IMonster>();
    if (!one || !one->isAlive() || !one->assPoint() || one->fightState() != FightState::Normal ||
        one->toPlayerDistance() >= player.argConfig->assDistance)
        return "";
    if (one->idleStatus() == MonsterIdleStatus::Sleep) return "3269";
    Vector3 way = one->transform().position() - player.transform().position();
    bool isBehind = Vector3::Angle(Flat(way), one->transform().forward()) < player.argConfig->assAngle;
    return isBehind ? BattleScreen::stepCloser : "3133";
}

// Before one who kneels near enough to be ended, or beside him; absent where nobody does.
static std::optional<bool> IsBeforeOneKneeling(const Player& player) {
    std::optional<bool> isBefore;
    for (auto& monster : IMonsterCtrl::Living()) {
        auto one = monster.As<AttackMonster>();
        if (one && one->takedowns && one->takedowns->isOpen() &&
            one->toPlayerDistance() < player.argConfig->excDistance * 1.5f)
            isBefore = isBefore.value_or(false) || one->takedowns->facesPlayer();
    }
    return isBefore;
}

// Who goes on as something else. His guard may have been broken a moment ago, and nobody can execute him now.
static bool IsBeforeOneChanging(const Player& player) {
    return std::ranges::any_of(IMonsterCtrl::Living(), [&](auto& monster) {
        return monster->ContainStation(MonsterStation::TransformBody) &&
               monster->toPlayerDistance() < player.argConfig->excDistance * 1.5f;
    });
}

// In a fight no other answer is to lie over who fights him.
std::string TakedownKey::WhyNot(bool isFight, const std::string& ofThings) const {
    auto& player = *Player::player;
    if (auto blow = WhyNoSilentBlow(player); !blow.empty() || isLate()) return blow;
    auto isMarked = [](auto& marks) { return bool(marks->template GetComponentInChildren<AssExcuteBtn>()); };
    if (isMarked(excuteNode) || (!isFight && isMarked(assNode))) return BattleScreen::stepCloser;
    if (IsBeforeOneChanging(player)) return "3275";
    auto why = isFight ? "" : ofThings;
    auto isBefore = isFight || why == BattleScreen::nothingNear ? IsBeforeOneKneeling(player) : std::nullopt;
    return !isBefore ? why : *isBefore ? "" : BattleScreen::stepBefore;  // the mark comes in a moment
}
