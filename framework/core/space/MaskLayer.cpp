/*
 * Builds the layer masks and the physics setup from one table of layer numbers and names. Mask
 * looks names up in it at compile time, so the masks are constants. NameLayers has to run before
 * the engine knows the names and which layers meet.
 */
#include "framework/core/space/MaskLayer.h"

#include <initializer_list>
#include <string_view>

#include "engine/object/Layers.h"
#include "engine/physics/Physics.h"

namespace Module {

constexpr int cloth = 23;

// The masks refer to these entries by name, so renaming one means changing it in the masks below
// as well.
constexpr struct {
    int layer;
    std::string_view name;
} layers[] = {
    {0, "Default"},
    {MaskLayer::Crow, "Crow"},
    {MaskLayer::Playerlayer, "Player"},
    {MaskLayer::monster, "Monster"},
    {MaskLayer::Ground, "Ground"},
    {13, "Wall"},
    {MaskLayer::Door, "Door"},
    {MaskLayer::Props, "Props"},
    {MaskLayer::unActiveThing, "UnActive"},
    {17, "MonsterAttackBall"},
    {18, "TransparentObj"},
    {MaskLayer::playerBlock, "PlayerBlock"},
    {MaskLayer::deadMonster, "DeadMonster"},
    {21, "Hands"},  // of the player: drawn over everything else
    {MaskLayer::UnVisiableProps, "UnVisiableProps"},
    {cloth, "Cloth"},  // stops eyes, and nobody's feet
};

// Sets one bit per layer found: Wall is layer 13 and adds 1 << 13 = 8192. A name that is not in
// the table adds nothing and raises no error, so the spelling must match exactly.
static constexpr unsigned Mask(std::initializer_list<std::string_view> names) {
    unsigned mask = 0;
    for (auto name : names)
        for (auto& one : layers)
            if (one.name == name) mask |= 1u << one.layer;
    return mask;
}

constexpr unsigned MaskLayer::LookPointBlock =
    Mask({"Player", "Props", "Ground", "Wall", "Door", "Monster", "Default"});
// The same as LookPointBlock but without monsters.
constexpr unsigned MaskLayer::assPointBlock = Mask({"Player", "Props", "Ground", "Wall", "Door", "Default"});
// NameLayers uses this mask too: a layer added here also begins to stop dead monsters.
constexpr unsigned MaskLayer::obstacal = Mask({"Ground", "Wall", "Door", "Props", "Default"});
// Holds what obstacal holds, and also monsters and their attack balls.
constexpr unsigned MaskLayer::PlayerShot =
    Mask({"Monster", "Props", "Ground", "Wall", "Door", "MonsterAttackBall", "Default"});
constexpr unsigned MaskLayer::door = Mask({"Door", "TransparentObj"});

void MaskLayer::NameLayers() {
    for (auto& one : layers) {
        Engine::Layers::Name(one.layer, std::string(one.name));
        // The bit test is nonzero just for the layers in obstacal, so dead monsters meet ground,
        // walls, doors, props and the default layer, and no other layer of the table.
        Engine::Physics::LayersMeet(deadMonster, one.layer, obstacal & (1u << one.layer));  // nobody stumbles
    }
    // Counts through all 32 layer numbers instead of the table, so that cloth does not meet
    // unnamed layers or other cloth either.
    for (int layer = 0; layer < 32; layer++) Engine::Physics::LayersMeet(cloth, layer, false);
}

}  // namespace Module
