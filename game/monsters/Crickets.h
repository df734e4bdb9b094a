#pragma once

#include "engine/audio/AudioSource.h"
#include "game/flow/BattleTypes.h"

// What sings in the grass. Its AudioSource falls silent while a monster that lives is near it, and begins
// again some time after: whoever listens knows where not to go.
//     {"name": "Crickets", "position": [-6, 0.3, 15], "Crickets": {"fright": 8}, "AudioSource": {…}}
class Crickets : public Component {
    LAMPLIT_OBJECT(Crickets, (Component), fright)

public:
    float fright = 9;  // metres

    void OnStart() override;
    void OnFrame() override;

private:
    bool IsSafe() const;

    Ref<AudioSource> song;
    float loudness = 1;
    double calmAt = 0, nextLook = 0;
};
