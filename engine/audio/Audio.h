#pragma once

#include <filesystem>
#include <vector>

namespace Engine {

class AudioSource;

// All that sounds. Each playing source keeps its own time; the loudest are given a voice of the sound card,
// and where there is none everything runs all the same and nothing is heard.
class Audio {
public:
    static void Open(bool silent);
    static void Update(float seconds);  // by the frame, unscaled
    static void Clear();
    static void Close();

    // Holds every source, but for those that ignore it and for groups of a mixer that go on.
    static bool paused();
    static void paused(bool value);
    static bool isHeld(const AudioSource& source);  // just now

    static int playing();  // sources, heard or not
    static int heard();    // those that have a voice

    // For tests and tools: instead of the sound card, whoever asks hears the sound, as pairs of left and
    // right.
    static bool OpenForHearing(int samplesPerSecond);
    static std::vector<float> Hear(float seconds);
    // Or a .wav file hears it, frame by frame; a .sounds file beside it tells what it was (SoundLog.h).
    static void OpenForFile(const std::filesystem::path& file);

private:
    friend class AudioSource;
    static void Enter(AudioSource& source);
    static void FindSpeakers(float seconds);
    static void ForgetVoices();
    static void ChooseHeard();  // which sources are, and how
    static void GiveVoices();
};

void AddAudioClasses();

}  // namespace Engine
