#pragma once

#include "engine/render/MeshRenderer.h"
#include "framework/kit/AudioSourceProxy.h"
#include "game/player/weapons/Weapon.h"

class WeaponFuAttack;

// On the talisman in the hand: glows when it is fully charged, and more when it is held longer still.
class WeaponFuChargeEffect : public Component {
    LAMPLIT_OBJECT(WeaponFuChargeEffect, (Component), boomEffect, growth)

public:
    Ref<SceneObject> boomEffect;
    float growth = 1.6f;
    bool isMax = false;

    void MaxCharge();
    void OnDisabled() override;
};

// Talismans: paper charms that are thrown and cost energy. Who has learned it holds the button, and lets go
// of what the charm can do at its best; too early, it is thrown like any other. What an attack will cost is
// set aside until the paper leaves the hand, so that the next tap can't spend it again.
class WeaponPaper : public Weapon {
    LAMPLIT_OBJECT(WeaponPaper, (Weapon), attackEffectPath, CAEffectPath, aroundPlayer, tsChargeAtkEffect,
                   canCharge, fuAnimTime, scaleEffectTime, meshRenderer, chargeEffect, isSeenComing, trackDot,
                   startChargeAudio, chargeAudio, endChargeAudio, maxChargeAudio, AttackAudio)

public:
    std::string attackEffectPath;           // template of what flies
    std::string CAEffectPath;               // and of what a full charge lets go of
    bool aroundPlayer = false;              // which begins where the player stands, not in the hand
    Ref<WeaponFuAttack> tsChargeAtkEffect;  // the same, when it belongs to the hand itself
    bool canCharge = false;                 // without having learned it
    // Seconds of charging until the paper burns, and until the glow grows.
    float fuAnimTime = 0.5f, scaleEffectTime = 2;
    Ref<MeshRenderer> meshRenderer;  // the paper
    Ref<WeaponFuChargeEffect> chargeEffect;
    bool isSeenComing = true;  // whoever it is thrown at may step aside
    float trackDot = 0.8f;     // how far ahead a monster must be to be followed: the cosine
    std::string startChargeAudio = "Fu2_xuli1", chargeAudio = "Fu1_xuli2", endChargeAudio = "Fu2_xuli3",
                maxChargeAudio = "Fu2_xuli1_1";

    void Init(const Ref<Player>& player, bool readData) override;
    void OnFrame() override;
    void Attack() override;  // by the clip: the paper leaves the hand
    void AttackAudio(const std::string& audioName) { PlayAudio(audioName); }
    void StopAnimAudio() override;
    float ReservedEnergy() const;

private:
    PlayerStation attackStation() const override { return PlayerStation::WaitingAttack; }
    bool CanPay() const override;
    void TellPoor() const override;
    bool CanCharge() const override;
    float leastCharge() const override { return 1; }
    void OnCharge(float seconds) override;
    void OnLetGo() override;
    void EndSwing() override;
    Vector3 TargetPoint() const;
    void LetGo(const Vector3& target);
    void Throw(const Vector3& target);
    void ShowBurning(float part);

    bool isBurning = false;
    Ref<AudioSourceProxy> _chargeSource;
};
