#pragma once

namespace Engine {

class Navigation {
public:
    static void Update(float seconds);  // by the frame
    static void Clear();
};

void AddNavigationClasses();

}  // namespace Engine
