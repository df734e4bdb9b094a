/*
 * Builds bit masks from layer numbers and gives the engine the layers' names. A local enum gathers
 * the numbers, some written here and some taken from MaskLayer, so that masks and names rest on
 * the same values.
 */
#include "framework/core/MaskLayer.h"

#include "engine/object/Layers.h"

namespace Module {

enum Layer {
    Default = 0, Crow = 3, Player = MaskLayer::Playerlayer, Monster = MaskLayer::monster, Ground = MaskLayer::Ground,
    Wall = 13, Door = 14, Props = 15, UnActive = MaskLayer::unActiveThing, MonsterAttackBall = 17, TransparentObj = 18,
    PlayerBlock = MaskLayer::playerBlock, DeadMonster = MaskLayer::deadMonster, UnVisiableProps = MaskLayer::UnVisiableProps
};

// Sets one bit for each layer given: Mask(Door, TransparentObj) sets bits 14 and 18, which is
// 0x4000 | 0x40000 = 0x44000. A layer must lie between 0 and 31 to fit.
template <class... Layers>
static constexpr unsigned Mask(Layers... layers) { return ((1u << layers) | ...); }

// Ground needs its prefix here because these definitions look names up in MaskLayer first, and
// that class has a Ground of its own.
constexpr unsigned MaskLayer::LookPointBlock = Mask(Player, Props, Layer::Ground, Wall, Door, Monster, Default);
constexpr unsigned MaskLayer::assPointBlock = Mask(Player, Props, Layer::Ground, Wall, Door, Default);
constexpr unsigned MaskLayer::obstacal = Mask(Layer::Ground, Wall, Door, Props, Default);
constexpr unsigned MaskLayer::PlayerShot = Mask(Monster, Props, Layer::Ground, Wall, Door, MonsterAttackBall, Default);
constexpr unsigned MaskLayer::door = Mask(Door, TransparentObj);

void MaskLayer::NameLayers() {
    using Engine::Layers;
// The enumerator's spelling becomes the layer's name, so renaming one in the enum also changes
// what the engine is told.
#define NAME(layer) Layers::Name(Layer::layer, #layer)
    NAME(Crow), NAME(Player), NAME(Monster), NAME(Ground), NAME(Wall), NAME(Door), NAME(Props), NAME(UnActive);
    NAME(MonsterAttackBall), NAME(TransparentObj), NAME(PlayerBlock), NAME(DeadMonster), NAME(UnVisiableProps);
#undef NAME
}

}  // namespace Module
