#include "game/lessons/CombatLessons.h"

#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/space/MaskLayer.h"
#include "game/flow/BattleController.h"
#include "game/lessons/TeachingManager.h"
#include "game/monsters/Monster.h"
#include "game/player/Player.h"
#include "game/player/PlayerFigures.h"
#include "game/player/body/PlayerHands.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/screens/battle/GameUI.h"
#include "game/screens/battle/MonsterBar.h"

void BlowTeaching::Listen() {
    BeginAt(isAss() ? "107" : "104");
    EventCenter::Register(Events::AddAssExMonster, {this, &BlowTeaching::OnButton});
}

void BlowTeaching::OnButton(const Ref<Monster>&, bool isAssBtn, const Ref<AssExcuteBtn>& button) {
    if (isAssBtn == isAss()) assBtn = button;
}

bool BlowTeaching::isOccasion() const {
    if (!assBtn || !assBtn->btnBase->sceneObject().activeInHierarchy()) return false;
    // Who turns round in this very moment takes the button along.
    return !isAss() || (assBtn->monster && assBtn->monster->fightState() != FightState::Fight);
}

AsyncTask BlowTeaching::Strike(int hint) {
    if (auto monster = assBtn ? assBtn->monster : Ref<IMonster>())
        PlayerFaceToPoint((isAss() ? monster->assPoint() : monster->excPoint())->position(), 0.5f);
    return Click(hint, [this] { return assBtn ? Ref(assBtn->btnBase->sceneObject()) : Ref<SceneObject>(); });
}

void AssTeaching::Listen() {
    BlowTeaching::Listen();
    EventCenter::Register(Events::AssMonster, {this, &AssTeaching::OnSilentBlow});
}

// Who found out by himself isn't taught later.
void AssTeaching::OnSilentBlow() {
    if (teachState == TeachState::None) EndTeaching();
}

Method AssTeaching::Lesson() {
    co_await Strike(0);
    EndTeaching();
}

void WeakExecutionTeaching::Listen() {
    BlowTeaching::Listen();
    EventCenter::Register(Events::HitMonster, {this, &WeakExecutionTeaching::OnHit});
    EventCenter::Register(Events::MonsterTimeLine, {this, &WeakExecutionTeaching::OnScene});
}

void WeakExecutionTeaching::OnScene(const Ref<IMonster>&, TimeLineType type) {
    if (type == TimeLineType::Exc && teachState == TeachState::None) EndTeaching();
}

// How one gets there: a line at the first blow, which interrupts nobody. "Keep striking" isn't for who is
// just told to get his breath back.
void WeakExecutionTeaching::OnHit(bool isAlive, const Ref<IMonsterPart>& part) {
    if (!isAlive || !part || !IsDue() || IsComplete() || TeachingManager::CurTeaching) return;
    if (std::exchange(isTold, true)) return;
    EventCenter::Dispatch(Events::piao1, std::string("3729"), std::string());
    TeachingManager::lastEnd = Time::sinceStart();  // it is to be read, too
}

// The gauge of whom he has brought to his knees.
Ref<BreakGauge> WeakExecutionTeaching::Guard(GameUI& screen) const {
    for (auto& bar : screen.sceneObject().GetComponentsInChildren<MonsterBloodConfig>())
        if (assBtn && bar->attackMonster && bar->attackMonster == assBtn->monster) return bar->monsterBlock;
    return {};
}

Method WeakExecutionTeaching::Lesson() {
    auto guard = In<GameUI>([this](GameUI& screen) { return Guard(screen); });
    if (guard()) co_await ReadGauge(0, guard);
    co_await Strike(1);
    EndTeaching();
}

// Besides the one that everybody has.
static bool HasOwnTalisman() {
    auto& all = WeaponManager::weaponAllEntitys;
    return std::any_of(all.begin(), all.end(), [](auto& entry) {
        auto& weapon = *entry.second;
        return weapon.isTalisman() && weapon.isGet() && !weapon.weaponData.fromStart;
    });
}

void RangedAttackTeaching::Listen() {
    BeginAt("105");
    EventCenter::Register(Events::OnPlayerComplete, {this, &RangedAttackTeaching::OnPlayerComplete});
    EventCenter::Register(Events::OnGetProp, {this, &RangedAttackTeaching::OnGetProp});
}

void RangedAttackTeaching::OnPlayerComplete() {
    if (HasOwnTalisman()) StartSoon();
}

// Only talismans burn energy.
bool RangedAttackTeaching::isFoundOut() const {
    return Player::player && Player::player->energy < Player::player->maxEnergy;
}

// A talisman leaves the hand, which is beside the eyes: a corner that one looks past may stop it.
static bool CanBeHit(const IMonster& monster) {
    constexpr float aside = 0.45f;
    Vector3 eyes = Player::player->cameraRoot->position(), way = monster.targetPoint() - eyes;
    RaycastHit wall;
    return !Physics::SphereCast({eyes, way.Normalized()}, aside, way.Length(), wall, MaskLayer::obstacal);
}

// Whom the level has put there for it, else the nearest one.
static Ref<IMonster> Target() {
    constexpr int forTheLesson = 18035;
    constexpr float reach = 15;  // within which it flies where one looks
    Ref<IMonster> nearest;
    for (auto& monster : IMonsterCtrl::Living()) {
        if (monster->toPlayerDistance() > reach || !CanBeHit(*monster)) continue;
        if (monster->creatorId() == forTheLesson) return monster;
        if (!nearest || monster->toPlayerDistance() < nearest->toPlayerDistance()) nearest = monster;
    }
    return nearest;
}

// Nobody is told to throw at nothing, which would only wake the neighbours, unless he wants to try his own.
bool RangedAttackTeaching::isOccasion() const {
    return Player::player->weaponManager->cPaperWeapon && (HasOwnTalisman() || Target());
}

// Who has got another one tries that, not the one that everybody has.
static Ref<Weapon> ToTry(const GameWeaponManager& hands) {
    auto isFirst = [](const Ref<Weapon>& one) { return one->entity->weaponData.fromStart != 0; };
    auto newest = std::find_if(hands.ownWeapon.rbegin(), hands.ownWeapon.rend(), [&](auto& one) {
        return one->weaponType == WeaponType::Thrown && !isFirst(one);
    });
    auto& chosen = hands.cPaperWeapon;
    return newest != hands.ownWeapon.rend() && chosen && isFirst(chosen) ? *newest : chosen;
}

Method RangedAttackTeaching::Lesson() {
    auto& player = *Player::player;
    auto talisman = ToTry(*player.weaponManager);
    if (!(player.currentWeapon == talisman)) {
        if (player.currentWeapon == player.weaponManager->cPaperWeapon) {
            player.hands->ChangeWeapon(talisman);
        } else {
            player.weaponManager->ChangeWeapon(talisman);
            co_await Click(0, &GameUI::changeBtn);
        }
        Continue();  // the hands need a moment, and who bows behind something one to get up
        co_await Async::WaitforSeconds(0.7f, this);
        std::function<bool()> canThrow = [end = Time::sinceStart() + 4] {
            return HasOwnTalisman() || Target() || Time::sinceStart() > end;
        };
        co_await Async::WaitUntil(canThrow, this);
        Pause();
    }
    if (auto target = Target())
        PlayerFaceToPoint(target->targetPoint(), 0.5f);
    else if (!HasOwnTalisman())
        co_return BeginAnew();  // gone meanwhile
    co_await Attack(1);
    EndTeaching();
}

// Swords that are found, not the first one.
static bool IsFound(int weapon) {
    auto entity = WeaponManager::Find(weapon);
    return entity && entity->isSword() && !entity->weaponData.fromStart;
}

bool ChangeWeaponTeaching::CarriesFound() {
    auto& slots = WeaponManager::weaponEquipSlots;
    return std::any_of(slots.begin(), slots.end(), [](auto& slot) { return IsFound(slot.weaponID); });
}

void ChangeWeaponTeaching::Listen() {
    BeginAt("EquipWeaponEnd");
    BeginAfter(TeachingName::WeaponEquipTeaching);
}

bool ChangeWeaponTeaching::isFoundOut() const {
    auto sword = Player::player ? Player::player->weaponManager->cSwordWeapon : Ref<Weapon>();
    return sword && IsFound(sword->weaponID);
}

// What its blows do in the same time.
static float Strength(const Weapon& sword) {
    auto figures = PlayerFigures::InFight(sword, sword.weaponAttribute);
    return figures.meleeAtt * figures.shotInterval;
}

// The first one may have been forged meanwhile.
static bool IsFoundAndBetter(int weapon) {
    auto& hands = *Player::player->weaponManager;
    auto sword = IsFound(weapon) ? hands.FindWeapon(weapon) : Ref<Weapon>();
    return sword && (!hands.cSwordWeapon || Strength(*sword) > Strength(*hands.cSwordWeapon));
}

bool ChangeWeaponTeaching::isOccasion() const {
    auto& slots = WeaponManager::weaponEquipSlots;
    return std::any_of(slots.begin(), slots.end(),
                       [](auto& slot) { return IsFoundAndBetter(slot.weaponID); });
}

static Ref<UIBtnBase> BetterSword(GameUI& screen) {
    Ref<UIBtnBase> last;
    for (auto& slot : screen.weaponGiftSlot->weaponSlots)
        if (slot->weapon && IsFoundAndBetter(slot->weapon->weaponID)) last = slot->btn;
    return last;
}

Method ChangeWeaponTeaching::Lesson() {
    co_await Click(0, &GameUI::weaponBtn);
    co_await Click(1, In<GameUI>(BetterSword));
    EndTeaching();
}

Method PictureTeaching::Lesson() {
    co_await Read(0);
    EndTeaching();
}

void DeBuffTeaching::Listen() {
    EventCenter::Register(Events::OnAddBuff, {this, &DeBuffTeaching::OnAddBuff});
}

void DeBuffTeaching::OnAddBuff() {
    built = Time::sinceStart();
    StartSoon();
}

// While he still sees it.
bool DeBuffTeaching::isOccasion() const {
    return Time::sinceStart() < built + 3;
}

void RedEyeMonTeaching::Listen() {
    EventCenter::Register(Events::onMonsterFight, {this, &RedEyeMonTeaching::OnMonsterFight});
}

static bool IsRed(const Ref<IMonster>& monster) {
    auto fighter = monster.As<Monster>();
    return fighter && fighter->isRed;
}

void RedEyeMonTeaching::OnMonsterFight(const Ref<IMonster>& monster) {
    if (IsRed(monster)) StartSoon();
}

bool RedEyeMonTeaching::isOccasion() const {
    auto all = IMonsterCtrl::Living();
    return std::any_of(all.begin(), all.end(),
                       [](auto& monster) { return monster->isFighting() && IsRed(monster); });
}
