#pragma once

#include <vector>

#include "engine/audio/AudioReverbZone.h"

namespace Engine {

// Private to this room: the sound card, or the memory that tests listen in. Closed on a machine without one.
class Speakers {
public:
    static bool Open();
    static bool OpenInMemory(int samplesPerSecond);
    static void Close();
    static bool isOpen();
    static bool isConnected();  // open, and neither pulled out nor left by the system's sound
    static int openings();      // what was made in an earlier one is gone

    // Changes made between the two are heard together.
    static void BeginChanges();
    static void EndChanges();

    static void SetReverb(ReverbPreset preset);
    static unsigned reverb();  // where voices send what shall echo
    static unsigned filter();  // a low-pass to copy from

    static std::vector<float> Render(float seconds);
};

}  // namespace Engine
