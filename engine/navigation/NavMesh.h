#pragma once

#include "engine/object/Component.h"

namespace Engine {

// Makes the ground to walk on from all scenery in its layers when the scene starts. Where there is some
// already, it goes on until the new one has grown, a little in each frame (Navigation::isGrowing). What
// carries a NavObstacle is left out, as it comes and goes.
class NavMesh : public Component {
    LAMPLIT_OBJECT(NavMesh, (Component), radius, height, climb, slope, cell, layers, Build)

public:
    static constexpr int stepOrder = 100;  // when the scenery has been built

    float radius = 0.35f, height = 1.7f, climb = 0.32f, slope = 45;  // of whoever walks
    float cell = 0.18f;                                              // how finely it looks
    unsigned layers = ~0u;

    void Build();               // at once
    static void ReplaceLost();  // when its scene is gone, another one that is still there makes the ground
    void OnStart() override;
    void OnDestroyed() override;

private:
    void Grow();
};

// Marks the scenery on its object and below it. Area 0 is for nobody, 1 is ordinary ground, 2 to 15 are the
// level's own.
class NavArea : public Component {
    LAMPLIT_OBJECT(NavArea, (Component), area)

public:
    int area = 0;
};

}  // namespace Engine
