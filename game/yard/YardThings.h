#pragma once

#include "engine/animation/Animator.h"
#include "engine/animation/Director.h"
#include "engine/audio/AudioSource.h"
#include "engine/navigation/NavAgent.h"
#include "engine/physics/RigidBody.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "framework/core/Clock.h"

namespace Yard {

using namespace Engine;

// A leaf on its hinge, let go by a latch whose clock no pause holds. The obstacle on it cuts the ground while
// it stands across.
class YardDoor : public Component {
    LAMPLIT_OBJECT(YardDoor, (Component), angle, seconds, latch, Toggle)

public:
    float angle = 95, seconds = 1.4f;
    float latch = 0.5f;  // seconds until it moves
    void Toggle();
    bool isOpen() const { return open; }
    void OnStart() override;
    void OnDestroyed() override;

private:
    void Swing();
    Pin<Module::Clock> clock;
    bool open = false;
};

// Walks its round, and stands to look up at who comes near.
class YardPuppet : public Component {
    LAMPLIT_OBJECT(YardPuppet, (Component), round, shyness)

public:
    std::vector<Vector3> round;
    float shyness = 2.6f;  // metres
    void OnStart() override;
    void OnFrame() override;

private:
    Ref<NavAgent> agent;
    Ref<Animator> animator;
    size_t next = 0;
};

// A sound that walls take the brightness from.
class YardSound : public Component {
    LAMPLIT_OBJECT(YardSound, (Component))

public:
    void OnFrame() override;
};

// Lets jars fall out of the sky.
class YardJars : public Component {
    LAMPLIT_OBJECT(YardJars, (Component), jar, Drop)

public:
    std::string jar = "Kit/Jar.prefab";
    void Drop();
};

// Shows one of two texts; all change together.
class YardText : public Component {
    LAMPLIT_OBJECT(YardText, (Component), chinese, english, Speak)

public:
    std::string chinese, english;
    void Speak(const std::string& language);
    void OnEnabled() override;
    static std::string& language();
};

// The lamp follows the slider of the panel.
class YardPanel : public Component {
    LAMPLIT_OBJECT(YardPanel, (Component), slider, flame, english, director, pause, goOn, Pause, Travel,
                   Story, StoryBegins, StoryEnds)

public:
    Ref<Slider> slider;
    Ref<Component> flame;
    Ref<Engine::Toggle> english;
    Ref<Director> director;
    Ref<SceneObject> pause, goOn;  // what the one button says in turn
    void Pause();
    void Travel();
    void Story();        // the button: plays the little cutscene
    void StoryBegins();  // its markers
    void StoryEnds();
    void OnStart() override;
};

void AddYardClasses();

}  // namespace Yard
