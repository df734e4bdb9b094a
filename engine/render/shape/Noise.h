/*
 * Gives repeatable noise from 0 to 1: Cell hashes a grid point, Smooth blends the four around a
 * place, and Layers sums finer and finer grids.
 */
#pragma once

#include <cmath>
#include <cstdint>

namespace Engine {

// Cloudy chance over a plane that repeats after 1 in u and v.
class Noise {
public:
    static float Cell(int x, int y, int seed = 0) {
        // Unsigned, so overflow wraps round by rule instead of being undefined.
        uint32_t n = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u + uint32_t(seed) * 2246822519u;
        n = (n ^ (n >> 13)) * 1274126177u;
        n ^= n >> 16;
        n *= 2654435761u;
        n ^= n >> 15;
        return float(n & 0xffffff) / 16777215.0f;
    }
    static float Smooth(float x, float y, int periodX, int periodY, int seed) {
        int xi = int(std::floor(x)), yi = int(std::floor(y));
        float fx = x - float(xi), fy = y - float(yi);
        fx = fx * fx * (3 - 2 * fx), fy = fy * fy * (3 - 2 * fy);
        auto wrap = [](int a, int p) {
            // The remainder of a negative number is negative: -1 % 4 gives -1, brought back to 3.
            a %= p;
            return a < 0 ? a + p : a;
        };
        auto at = [&](int i, int j) { return Cell(wrap(xi + i, periodX), wrap(yi + j, periodY), seed); };
        float a = at(0, 0), b = at(1, 0), c = at(0, 1), d = at(1, 1);
        return a + (b - a) * fx + (c - a) * fy + (a - b - c + d) * fx * fy;
    }
    // Layers of it, each twice as fine and half as strong.
    static float Layers(float u, float v, int cellsX, int cellsY, int layers, int seed) {
        float sum = 0, strength = 0.5f, all = 0;
        for (int i = 0; i < layers; i++) {
            sum += strength * Smooth(u * float(cellsX), v * float(cellsY), cellsX, cellsY, seed + i * 17);
            all += strength;
            strength *= 0.5f;
            // Cells and period double together, so each layer still closes after 1. Dividing by
            // all, 0.75 for two layers, keeps the sum within 1.
            cellsX *= 2, cellsY *= 2;
        }
        return sum / all;
    }
};

}  // namespace Engine
