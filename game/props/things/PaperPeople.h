#pragma once

#include "engine/navigation/NavAgent.h"
#include "game/flow/IHurtObject.h"
#include "game/props/LookPoint.h"

// Hangs from threads: struck, it sways, and hangs still again.
//     "PaperBody": {"body": "Body"}
class PaperBody : public Component, public IHurtObject {
    LAMPLIT_OBJECT(PaperBody, (Component), body)

public:
    Ref<Transform> body;  // that sways; without it, all

    Transform& transform() const override { return Component::transform(); }
    Hurtmaterial hurtMaterial() const override { return Hurtmaterial::Paper; }
    Damage& OnHurt(const Ref<ITarget>& source, Damage& damage) override;

private:
    Quaternion upright;
};

// Somebody who stands about: whoever speaks to him hears the next of his lines.
//     "Bystander": {"lookPoint": "Chest", "lines": ["3985", "3986"]}
class Bystander : public Component, public InteractiveObject {
    LAMPLIT_OBJECT(Bystander, (Component), lookPoint, tipsKey, lines, lastStays, sound)

public:
    Ref<LookPoint> lookPoint;
    std::string tipsKey = "3984";    // of what the prompt says
    std::vector<std::string> lines;  // keys of texts; after the last one he begins again,
    bool lastStays = false;          // or has no more to say
    std::string sound;

    bool isActive() const override { return true; }
    bool canInteractive() const override;  // not while one fights
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Handle; }
    bool isButtonActive() const override { return true; }
    std::string tips() const override;
    std::string interactiveTips() const override;
    SceneObject& gameObject() const override { return sceneObject(); }
    bool Interactive(bool fromMonster) override;
    void OnCreated() override { lookPoint->Init(Ref<InteractiveObject>(this)); }

private:
    size_t said = 0;
    double saidAt = -100;
};

// Follows the player with its head when he is near, as far as its neck turns. A puppet's has no end.
class Onlooker : public Component {
    LAMPLIT_OBJECT(Onlooker, (Component), head, reach, furthest)

public:
    Ref<Transform> head;
    float reach = 12;      // metres
    float furthest = 180;  // degrees to each side; beyond them it looks ahead
    void OnFrame() override;

private:
    float turned = 0;
};

// The hand that holds all threads holds the player's, too. In its hall it goes ahead of him wherever he
// walks, dips with his steps, and draws its claws up above his head.
//     "HoldingHand": {"threads": "/Threads", "hall": {…}}
class HoldingHand : public Component {
    LAMPLIT_OBJECT(HoldingHand, (Component), threads, grip, hall)

public:
    Ref<Transform> threads;  // drawn a metre long, towards +z
    Vector3 grip;            // where the hand holds them, from here
    Bounds hall;             // in the world
    void OnStart() override;
    void OnFrame() override;

private:
    Vector3 home, lastSeen, speed;
    float walked = 0, let = 0;  // metres; how much of the threads' way to him is let down
};

// Paper that was given no eyes, and wants some. Once the light is gone it comes nearer whenever the player
// doesn't look, feels for his face, and stands in its place again. Whoever strikes or pushes it has a heap of
// paper.
//     "Eyeless": {"light": "/Lights/Burning"}
class Eyeless : public Component, public IHurtObject {
    LAMPLIT_OBJECT(Eyeless, (Component), light, house, harm)

public:
    Ref<SceneObject> light;  // while it burns nobody stirs
    Bounds house;            // in the world: it doesn't leave it
    float harm = 0.1f;       // of the player's most health, each time

    Transform& transform() const override { return Component::transform(); }
    Hurtmaterial hurtMaterial() const override { return Hurtmaterial::Paper; }
    Damage& OnHurt(const Ref<ITarget>& source, Damage& damage) override;

    void OnStart() override;
    void OnFrame() override;

private:
    void Approach(const Vector3& way);
    void GoHome();
    void Fall();

    static inline double calmUntil = 0;  // for all of them: some time after their light, and after a touch
    Ref<NavAgent> agent;
    Vector3 home;
    Quaternion homeTurn;
    bool isDown = false, isAway = false;
};
