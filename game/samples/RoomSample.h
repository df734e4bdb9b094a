#pragma once

#include "framework/kit/AudioSourceProxy.h"

// lamplit --scene RoomSample: somebody plays in a closed house. One hears it muffled through the walls, clear
// once the door opens, and with the room's own sound inside.
namespace Samples {

using namespace Engine;
using namespace Module;

// Swings open for who comes into its trigger, and shut behind them.
class SampleDoor : public Component {
    LAMPLIT_OBJECT(SampleDoor, (Component), creatorId, leaves, angle)

public:
    int creatorId = 0;                   // by which rooms know it
    std::vector<Ref<Transform>> leaves;  // left and right, each on its hinge
    float angle = 100;

    void OnStart() override;
    void OnTriggerEnter(Collider& other) override { Swing(true); }
    void OnTriggerExit(Collider& other) override { Swing(false); }

private:
    void Swing(bool open);
    bool isOpen = false;
};

// Lets a sound go on at its place, as soon as there is a player to hear it.
class SampleMusician : public Component {
    LAMPLIT_OBJECT(SampleMusician, (Component), piece)

public:
    std::string piece;  // of AudioData/AudioData.asset
    void OnStart() override;
    void OnFrame() override;

private:
    Ref<AudioSourceProxy> voice;
};

void AddRoomSample();

}  // namespace Samples
