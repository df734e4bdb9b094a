#pragma once

#include <AL/al.h>

#include <memory>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/audio/Sound.h"
#include "engine/audio/SoundFile.h"

namespace Engine {

struct AudioClip::Uploaded {
    ALuint forwards = 0, backwards = 0;
    int opening = 0;
    ~Uploaded();
};

// Private to this room: one of the sound card's voices.
class Voice {
public:
    Voice();
    ~Voice();
    Voice(const Voice&) = delete;

    bool isFree() const { return !clip; }
    bool isBackwards() const { return now.pitch < 0; }
    void Start(const Pin<AudioClip>& clip, double seconds, const Sound& sound);
    void Set(const Sound& sound);  // tells the sound card only what is new
    void Leave();                  // fades first: a sound cut short clicks
    void Update(float seconds);    // reads on in a long clip, ends what has faded

private:
    ALuint Whole(bool backwards);
    void ReadOn(int parts);
    void Stop();

    ALuint source = 0;
    Pin<AudioClip> clip;
    Sound now;
    float leaving = 0;  // seconds left to fade
    bool leftNow = false;

    std::unique_ptr<SoundFile> file;  // of a long clip
    std::vector<ALuint> buffers, unused;
    int64_t next = 0;  // the frame to read
};

}  // namespace Engine
