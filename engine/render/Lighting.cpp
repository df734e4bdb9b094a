#include "engine/render/Lighting.h"

#include <cstring>

#include "engine/render/PixelValues.h"

namespace Engine {

constexpr float faintest = 0.01f;  // nobody would see it, and every pixel would pay for it

namespace {

struct Square {
    struct {
        float strength, number;
    } lamps[Lighting::mostLamps];  // the strongest first

    // As one number: what shaders read is dearer to them than what they work out.
    float Two(int first) const { return lamps[first].number + lamps[first + 1].number * 4096; }
};
Square squares[Lighting::across][Lighting::across];
int firstX = 0, firstZ = 0;  // in squares from the middle of the world
float eyeX = 0, eyeZ = 0;

int SquareOf(float metres) {
    return int(std::floor(metres / Lighting::squareSize));
}

}  // namespace

// Most of them lie ahead.
void Lighting::Begin(const Ogre::Vector3& eye, const Ogre::Vector3& forward) {
    constexpr float behind = 12, ahead = across * squareSize / 2 - behind;  // metres
    eyeX = eye.x, eyeZ = eye.z;
    firstX = SquareOf(eye.x + forward.x * ahead) - across / 2;
    firstZ = SquareOf(eye.z + forward.z * ahead) - across / 2;
    std::memset(squares, 0, sizeof squares);
}

void Lighting::Add(size_t number, const Ogre::Vector3& at, const Ogre::Vector3& colour, float range,
                   float core) {
    auto each = [&](float middle, int first, auto act) {  // of the squares in reach, and how far away it lies
        int from = std::max(SquareOf(middle - range) - first, 0);
        int to = std::min(SquareOf(middle + range) - first, across - 1);
        for (int i = from; i <= to; i++) {
            float start = float(first + i) * squareSize;
            act(i, std::max({start - middle, middle - start - squareSize, 0.0f}));
        }
    };
    each(at.z, firstZ, [&](int z, float awayZ) {
        each(at.x, firstX, [&](int x, float awayX) {
            float away = awayX * awayX + awayZ * awayZ, reach = 1 - away / (range * range);
            float strength = (colour.x + colour.y + colour.z) * reach * reach / (away + core);
            if (reach <= 0 || strength < faintest) return;
            std::pair<float, float> lamp(strength, float(number));
            for (auto& [other, its] : squares[z][x].lamps)
                if (other < lamp.first) std::swap(other, lamp.first), std::swap(its, lamp.second);
        });
    });
}

void Lighting::Tell() {
    PixelValues::SetLast(PixelValues::AmbientAbove, float(firstX) * squareSize - eyeX);
    PixelValues::SetLast(PixelValues::AmbientBelow, float(firstZ) * squareSize - eyeZ);
    size_t place = PixelValues::Squares;
    for (auto& row : squares)
        for (auto& square : row)
            PixelValues::Set(place++, {square.Two(0), square.Two(2), square.Two(4)}, square.Two(6));
}

}  // namespace Engine
