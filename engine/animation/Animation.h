#pragma once

namespace Engine {

class Animation {
public:
    static void Update(float seconds);  // by the frame
    static void Clear();
};

void AddAnimationClasses();

}  // namespace Engine
