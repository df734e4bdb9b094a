#pragma once

namespace Engine {

class Audio {
public:
    static void Open(bool silent);  // silent: everything runs, nothing is heard
    static void Update(float seconds);  // by the frame, unscaled
    static void Clear();
    static void Close();
};

void AddAudioClasses();

}  // namespace Engine
