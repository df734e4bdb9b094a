#pragma once

#include "framework/core/loading/IPoolObject.h"
#include "framework/core/time/Clock.h"
#include "framework/kit/AgentSensor.h"
#include "game/player/PlayerDamage.h"

class Player;

LAMPLIT_DEFINE_ENUM(PlayerPartType, Player, DodgePoint)

// What monsters strike at: the latest part of the player that a blow reaches takes it.
class PlayerPart : public Component, public ITarget {
    LAMPLIT_OBJECT(PlayerPart, (Component))

public:
    Ref<::Player> player;
    PlayerPartType partType = PlayerPartType::Player;

    virtual PlayerDamage OnHurt(const PlayerDamage& damage);
    virtual void Remove() {}
    virtual Vector3 CheckPositon() const { return transform().position(); }

    Transform& transform() const override { return Component::transform(); }
    Vector3 targetPoint() const override { return transform().position(); }
    bool isVisiable() const override { return true; }
};

// The body itself.
class PlayerCenterPart : public PlayerPart {
    LAMPLIT_OBJECT(PlayerCenterPart, (PlayerPart))

public:
    Vector3 CheckPositon() const override;
    void OnCreated() override;
};

// What a dodge leaves behind for a moment. A blow that meets it hurts nobody, and in its first instant the
// dodge was perfect.
class PlayerDodgePart : public PlayerPart, public IPoolObject {
    LAMPLIT_OBJECT(PlayerDodgePart, (PlayerPart))

public:
    float perfectTime = 0.1f;
    Pin<Clock> clock;

    void StartClock(const Ref<::Player>& owner, float seconds);
    PlayerDamage OnHurt(const PlayerDamage& damage) override;
    void Remove() override;
    void OnCreated() override { partType = PlayerPartType::DodgePoint; }
    void ReturnToPool() override;

private:
    void ClockComplete();
    bool isStruck = false;  // and one has heard it
};

// A point of the body that eyes look for.
class PlayerSensorPoint : public AgentSensorPoint {
    LAMPLIT_OBJECT(PlayerSensorPoint, (AgentSensorPoint))

public:
    bool isSenserable() const override;
};

// A place in the level that nobody survives.
class PlayerDeadTrigger : public Component {
    LAMPLIT_OBJECT(PlayerDeadTrigger, (Component))

public:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnFrame() override;

private:
    std::optional<float> caught;  // the player: how high he was
};
