#pragma once

namespace Module {

// The physics layers of the game, and the sets of them that its rays and overlap tests ask for.
struct MaskLayer {
    static constexpr int Crow = 3, Playerlayer = 10, monster = 11, Ground = 12, Door = 14, Props = 15,
                         unActiveThing = 16, playerBlock = 19, deadMonster = 20;
    static constexpr int UnVisiableProps = 22;

    static const unsigned LookPointBlock;  // stops a look at the player
    static const unsigned assPointBlock;   // stops an assassination
    static const unsigned obstacal;        // stops a body
    static const unsigned PlayerShot;      // what the player's shots hit
    static const unsigned door;

    static void NameLayers();  // at start, before content is read
};

}  // namespace Module
