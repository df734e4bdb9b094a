#pragma once

#include "engine/math/Shapes.h"
#include "engine/object/Component.h"

namespace Engine {

// A flame: warm light that flickers, each lamp in its own time.
class Lamp : public Component {
    LAMPLIT_OBJECT(Lamp, (Component), color, intensity, range, core, flicker, flame, turningShadows)

public:
    Color color = Color::Hex(0xFFAE54);
    float intensity = 2.6f;
    float range = 7.5f;  // metres; nothing of it is seen beyond
    float core = 0.5f;   // how large the flame is: larger cores fall off more slowly
    float flicker = 0.16f;
    bool flame = true;            // one sees it, and it glows in the fog; else it only lights what is there
    bool turningShadows = false;  // a strip of cut-paper figures turns around it (the revival lantern)

    static const std::vector<Lamp*>& all();
    // Its strength at this moment, flicker included.
    float Strength(double seconds) const;
    // Whether its figures turn on what is so many metres away. The last quarter of its way is too dark for
    // that.
    bool TurnsOn(float away) const { return turningShadows && away < range * 0.75f; }

    void OnEnabled() override;
    void OnDisabled() override;

private:
    float phase = 0;
};

}  // namespace Engine
