#include "engine/render/MoonShadow.h"

#include <OgreDepthBuffer.h>

#include "engine/render/Atmosphere.h"
#include "engine/render/FullScreen.h"

namespace Engine {

namespace {

constexpr int across = 8, tilePixels = shadowSize / across;
constexpr float tileSize = 6.5f;                 // metres
constexpr float lowest = -16, heightRange = 64;  // what the map can tell apart, from the ground on

struct Range {  // of tiles, the ends not included
    int x0 = 0, y0 = 0, x1 = 0, y1 = 0;
    bool Empty() const { return x0 >= x1 || y0 >= y1; }
    bool Has(int x, int y) const { return x >= x0 && x < x1 && y >= y0 && y < y1; }
};

Ogre::TexturePtr wholeMap, oneTile;
Ogre::Viewport *into = nullptr, *from = nullptr;
Ogre::Camera* moon = nullptr;
Ogre::SceneNode *node = nullptr, *viewer = nullptr;
Ogre::Pass* copy = nullptr;

Range range;  // what should be there
Range drawn;  // what is there, though some of it may be stale
bool stale[across][across];
int centreX = 0, centreY = 0;
Vector3 way;                // towards the light
Ogre::Vector3 right, down;  // the map's axes
float ground = 0;

int Wrap(int i) {
    return ((i % across) + across) % across;
}

void DrawTile(int x, int y) {
    Ogre::Vector3 light = ToOgre(way);
    // High enough above the ground under this tile for everything that stands there.
    Ogre::Vector3 middle = right * ((float(x) + 0.5f) * tileSize) + down * ((float(y) + 0.5f) * tileSize);
    middle += light * ((ground + lowest + heightRange - middle.y) / light.y);
    node->setPosition(middle);
    node->_update(true, true);
    from->getTarget()->update();
    into->setDimensions(float(Wrap(x)) / across, float(Wrap(y)) / across, 1.0f / across, 1.0f / across);
    FullScreen::Draw(copy, {oneTile}, into);
    stale[Wrap(y)][Wrap(x)] = false;
}

void TurnTo(const Vector3& wanted, float groundNow) {
    way = wanted;
    ground = groundNow;
    node->setDirection(-ToOgre(way), Ogre::Node::TS_WORLD);
    node->_update(true, true);
    right = node->_getDerivedOrientation() * Ogre::Vector3::UNIT_X;
    down = node->_getDerivedOrientation() * Ogre::Vector3::NEGATIVE_UNIT_Y;
    moon->setFarClipDistance(heightRange / ToOgre(way).y + tileSize * 2);
    Graphics::now->Set("shadowHeights", Ogre::Vector2(ground + lowest, 1 / heightRange));
    drawn = {};
}

// One more row or column of tiles where most are missing, as soon as all of it is drawn. The budget is what
// may still be drawn now.
void Grow(int& budget) {
    for (;;) {
        int missing[] = {drawn.x0 - range.x0, range.x1 - drawn.x1, drawn.y0 - range.y0, range.y1 - drawn.y1};
        auto side = std::max_element(std::begin(missing), std::end(missing)) - std::begin(missing);
        if (missing[side] <= 0) return;
        Range next = drawn, more = drawn;
        if (side == 0) more.x1 = next.x0--, more.x0--;
        if (side == 1) more.x0 = next.x1++, more.x1++;
        if (side == 2) more.y1 = next.y0--, more.y0--;
        if (side == 3) more.y0 = next.y1++, more.y1++;
        for (int y = more.y0; y < more.y1; y++)
            for (int x = more.x0; x < more.x1; x++) {
                if (!stale[Wrap(y)][Wrap(x)]) continue;
                if (budget-- <= 0) return;
                DrawTile(x, y);
            }
        drawn = next;
    }
}

// Where something moved, the next tile in turn.
void Refresh(int& budget) {
    static int turn = 0;
    for (int i = 0; i < across * across && budget > 0; i++) {
        turn = (turn + 1) % (across * across);
        int x = range.x0 + turn % across, y = range.y0 + turn / across;
        if (drawn.Has(x, y) && stale[Wrap(y)][Wrap(x)]) DrawTile(x, y), budget--;
    }
}

// What left the range makes place for what comes on the other side.
void MoveTo(const Range& wanted) {
    for (int y = wanted.y0; y < wanted.y1; y++)
        for (int x = wanted.x0; x < wanted.x1; x++)
            if (!range.Has(x, y)) stale[Wrap(y)][Wrap(x)] = true;
    range = wanted;
    drawn = {std::max(drawn.x0, range.x0), std::max(drawn.y0, range.y0), std::min(drawn.x1, range.x1),
             std::min(drawn.y1, range.y1)};
}

// All at once takes longer than a picture may. So much is left after a step to another place, or when much
// comes or goes here.
int TilesNow() {
    int left = across * across;
    for (int y = drawn.y0; y < drawn.y1; y++)
        for (int x = drawn.x0; x < drawn.x1; x++) left -= !stale[Wrap(y)][Wrap(x)];
    return Graphics::now->hasCard ? left : std::max(left / 8, 1);
}

Ogre::TexturePtr MakeMap(const char* name, int size, bool hasDepth) {
    auto texture = Ogre::TextureManager::getSingleton().createManual(name, "General", Ogre::TEX_TYPE_2D,
                                                                     Ogre::uint(size), Ogre::uint(size), 0,
                                                                     Ogre::PF_L16, Ogre::TU_RENDERTARGET);
    auto* target = texture->getBuffer()->getRenderTarget();
    target->setAutoUpdated(false);
    if (!hasDepth) target->setDepthBufferPool(Ogre::DepthBuffer::POOL_NO_DEPTH);
    return texture;
}

void MakeMoon() {
    auto& scene = *Graphics::now->scene;
    moon = scene.createCamera("moon");
    moon->setProjectionType(Ogre::PT_ORTHOGRAPHIC);
    moon->setOrthoWindow(tileSize, tileSize);
    moon->setNearClipDistance(0.1f);
    moon->setAspectRatio(1);
    node = scene.getRootSceneNode()->createChildSceneNode();
    node->attachObject(moon);
    // What casts a shadow has as many triangles there as before the eye, or it would lie in its own.
    viewer = scene.getRootSceneNode()->createChildSceneNode();
    viewer->attachObject(scene.createCamera("viewer"));
    moon->setLodCamera(static_cast<Ogre::Camera*>(viewer->getAttachedObject("viewer")));
}

// By which everything is only its height.
void MakeHeights() {
    using Auto = Ogre::GpuProgramParameters;
    auto material = Ogre::MaterialManager::getSingleton().create("heights", "General");
    material->getTechnique(0)->setSchemeName("heights");
    auto* pass = material->getTechnique(0)->getPass(0);
    pass->setVertexProgram(Graphics::Program("Height.vert", {}));
    pass->setFragmentProgram(Graphics::Program("Height.frag", {}));
    pass->setCullingMode(Ogre::CULL_NONE);
    auto parameters = pass->getVertexProgramParameters();
    parameters->setNamedAutoConstant("worldViewProj", Auto::ACT_WORLDVIEWPROJ_MATRIX);
    parameters->setNamedAutoConstant("world", Auto::ACT_WORLD_MATRIX);
    parameters->addSharedParameters(Graphics::now->frame);
}

}  // namespace

void MoonShadow::Open() {
    wholeMap = MakeMap("moonShadow", shadowSize, false);
    oneTile = MakeMap("moonShadowTile", tilePixels, true);
    into = wholeMap->getBuffer()->getRenderTarget()->addViewport(FullScreen::nobody());
    into->setClearEveryFrame(false);
    MakeMoon();
    from = oneTile->getBuffer()->getRenderTarget()->addViewport(moon);
    from->setOverlaysEnabled(false);
    from->setSkiesEnabled(false);
    from->setBackgroundColour(Ogre::ColourValue::Black);
    from->setMaterialScheme("heights");
    from->setVisibilityMask(ShadowCaster);
    MakeHeights();
    copy = FullScreen::MakePass("copyTile", "Copy.frag", {}, {"scene"});
    way = {};
}

void MoonShadow::Close() {
    wholeMap = oneTile = nullptr;
    range = drawn = {};
}

Ogre::Vector4 MoonShadow::drawnPart() {
    return Ogre::Vector4(float(drawn.x0), float(drawn.y0), float(drawn.x1), float(drawn.y1)) / float(across);
}

void MoonShadow::Update(const Vector3& eye) {
    const Atmosphere& air = Atmosphere::current();
    Vector3 wanted = air.towardsMoon(air.moonLift);
    if (wanted.y < 0.05f)
        wanted = Vector3(wanted.x, 0.05f, wanted.z)
                     .Normalized();  // a moon below the ground lights nothing from there
    // The ground may glide to another height for a second, and the map has room above and below.
    if ((wanted - way).Length() > 0.002f || std::abs(air.ground - ground) > 4) TurnTo(wanted, air.ground);

    Ogre::Vector3 at = ToOgre(eye);
    viewer->setPosition(at);
    float x = at.dotProduct(right) / tileSize, y = at.dotProduct(down) / tileSize;
    if (drawn.Empty() || std::abs(x - float(centreX)) > 0.7f) centreX = int(std::lround(x));
    if (drawn.Empty() || std::abs(y - float(centreY)) > 0.7f) centreY = int(std::lround(y));
    MoveTo({centreX - across / 2, centreY - across / 2, centreX + across / 2, centreY + across / 2});
    // A card may lose what it drew while the machine sleeps: after a second or two all of that is new.
    if (Graphics::now->hasCard) {
        static unsigned next = 0;
        (&stale[0][0])[next++ % (across * across)] = true;
    }
    int budget = TilesNow();
    if (drawn.Empty()) {  // a new place
        std::fill(&stale[0][0], &stale[0][0] + across * across, true);
        drawn = {centreX, centreY, centreX, centreY + 1};
    }
    // In turns, as both may have work for a while.
    static bool growsFirst = false;
    growsFirst = !growsFirst;
    if (growsFirst) Grow(budget);
    Refresh(budget);
    Grow(budget);

    // To the map: right, down, height; one unit is the whole map, which then begins again.
    float scale = 1 / (tileSize * across);
    Ogre::Vector3 r = right * scale, d = down * scale;
    Graphics::now->Set("shadowView", Ogre::Matrix4(r.x, r.y, r.z, 0, d.x, d.y, d.z, 0, 0, 1 / heightRange, 0,
                                                   (0.08f - ground - lowest) / heightRange, 0, 0, 0, 1));
}

void MoonShadow::Touch(const Ogre::AxisAlignedBox& where) {
    if (where.isNull() || range.Empty()) return;
    auto tiles = [&](const Ogre::Vector3& axis) {  // the first and the last
        Ogre::Vector3 half = where.getHalfSize();
        float middle = where.getCenter().dotProduct(axis), reach = half.absDotProduct(axis);
        return std::pair(int(std::floor((middle - reach) / tileSize)),
                         int(std::floor((middle + reach) / tileSize)));
    };
    auto [x0, x1] = tiles(right);
    auto [y0, y1] = tiles(down);
    for (int y = std::max(y0, range.y0); y <= std::min(y1, range.y1 - 1); y++)
        for (int x = std::max(x0, range.x0); x <= std::min(x1, range.x1 - 1); x++)
            stale[Wrap(y)][Wrap(x)] = true;
}

}  // namespace Engine
