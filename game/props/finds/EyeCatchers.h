#pragma once

#include "engine/math/Curve.h"
#include "engine/render/MeshRenderer.h"
#include "engine/time/Method.h"
#include "game/props/PropsBase.h"

// Lets what can be taken glint, again and again, with all that is seen of it here and below.
class BilingBiling : public Component {
    LAMPLIT_OBJECT(BilingBiling, (Component), field, minValue, maxValue, biliTime, intervalTime, curve)

public:
    std::string field = "flash";  // the renderer's number that does it
    float minValue = 0, maxValue = 0.3f;
    float biliTime = 5, intervalTime = 1;  // seconds of a pulse, and of rest after it
    Curve curve{{{0, 0, 1.5f, 1.5f}, {0.5f, 1, 3, -3}, {1, 0, -1.5f, -1.5f}}};

    bool hasParts() const { return !parts.empty(); }
    void OnStart() override;
    void OnFrame() override;

private:
    void OnVisible(bool visible) { inCamera = visible; }
    void Glint(float strength);

    std::vector<Ref<MeshRenderer>> parts;
    Ref<IBilingObject> bilingObject;
    bool inCamera = false;
    float _curTime = 0;
};

// Turns what stands on it, also while the game stands.
class AutoRotateModel : public Component {
    LAMPLIT_OBJECT(AutoRotateModel, (Component), speed)

public:
    float speed = 20;  // degrees a second
    void OnFrame() override;
};

// Something else is here for a moment when the player first comes into its trigger, unless he is busy
// fighting.
class Glimpse : public Component {
    LAMPLIT_OBJECT(Glimpse, (Component), moment, until, seconds)

public:
    Ref<SceneObject> moment, until;  // what he sees then; what stands there until then, and never again
    float seconds = 0.5f;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    Method Show();
    bool isInside = false, isOver = false;
};
