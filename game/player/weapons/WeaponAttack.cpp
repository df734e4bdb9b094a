// How all weapons attack: press, draw, swing, chain, charge.
#include "engine/math/Scalar.h"
#include "engine/time/Time.h"
#include "game/player/Player.h"

void Weapon::AttackBtnDown() {
    if (CanPay()) return Serve();
    player->attackButton = {};  // nothing comes of it later
    TellPoor();
}

// What the button asks for, as soon as the arm can.
void Weapon::Serve() {
    auto& button = player->attackButton;
    if (!animator || !sceneObject().activeInHierarchy() || isFirstGet) return;
    if (player->ContainStation(PlayerStation::Dodge)) return;
    if (act == Act::Rest && (button.asks || button.isDown) && CanPay()) Draw();
    if (act == Act::Draw && !button.isDown) return Swing("NorAttack0", 0.06f, Drawn());
    if (act == Act::Swing && isOpen && button.asks && (goesOn || !button.isDown) && CanPay())
        return Swing("NorAttack" + std::to_string(attackCount), 0.05f);
    if (act == Act::Draw || act == Act::Charge) HoldBack();
}

void Weapon::Draw() {
    act = Act::Draw;
    drawnAt = std::exchange(isHeldOver, false) ? player->attackButton.since : float(Time::sinceStart());
    charge = 0;
    charged = false;
    Hurry();
    animator->CrossFadeInSeconds("WindUp", 0.05f);
}

// As much as the player has the strength for.
void Weapon::Hurry() {
    isWeak = player->ContainStation(PlayerStation::Weak);
    float speed = weaponAttribute.shotInterval > 0 ? float(weaponAttribute.shotInterval) : 1;
    animator->SetFloat("AttSpped", isWeak ? speed / 2 : speed);
}

// How far the arm is back already: the first blow goes on from there. Seconds of the clip.
float Weapon::Drawn() const {
    auto state = animator->isInTransition() ? animator->nextState() : animator->currentState();
    return state.IsName("WindUp") ? std::min(state.normalizedTime, 1.0f) * state.length : 0;
}

void Weapon::HoldBack() {
    float held = float(Time::sinceStart()) - drawnAt - chargeAttack;
    if (held < 0 || (act == Act::Draw && !CanCharge())) return;
    if (act == Act::Draw) {
        act = Act::Charge;
        player->AddStation(attackStation());
        animator->CrossFadeInSeconds("ChargeAttack", 0.1f);
    }
    if (CanCharge()) charge = Clamp01(held / maxChargeTime);
    charged = charge >= leastCharge();
    if (player->attackButton.isDown) return OnCharge(held);
    OnLetGo();
    charged ? Swing("ChargeBlow", 0.04f) : Swing("NorAttack0", 0.1f);
}

void Weapon::Swing(const std::string& state, float fade, float from) {
    if (act == Act::Swing) charge = 0, charged = false;  // the next of a chain
    act = Act::Swing;
    hasLanded = isOpen = goesOn = player->attackButton.asks = false;
    Hurry();
    player->AddStation(attackStation());
    animator->CrossFadeInSeconds(state, fade, -1, from);
    OnSwing();
}

bool Weapon::Lands() {
    if (act != Act::Swing || std::exchange(hasLanded, true)) return false;
    attackCount++;
    return true;
}

// The clip is over. A press from just before it is a tap, and has its swing; an older one holds back the
// next.
void Weapon::OnSwingOver() {
    auto& button = player->attackButton;
    constexpr float tap = 0.15f;
    goesOn = isOpen && button.asks && Time::sinceStart() - button.since < tap && CanPay();
    if (goesOn) return;
    EndSwing();
    isHeldOver = button.isDown;
}

bool Weapon::CanCharge() const {
    return player->canCharge;
}

void Weapon::EndSwing() {
    act = Act::Rest;
    attackCount = 0;
    charge = 0;
    charged = isHeldOver = false;
}

void Weapon::EndAttack() {
    if (act != Act::Rest) player->attackButton.asks = false;
    EndSwing();
    player->RemoveStation(attackStation());
}
