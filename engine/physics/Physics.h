#pragma once

namespace Engine {

class Physics {
public:
    static void Update(float seconds);  // by the frame
    static void Clear();
};

void AddPhysicsClasses();

}  // namespace Engine
