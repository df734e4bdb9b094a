#pragma once

#include <optional>

#include "game/flow/BattleTypes.h"
#include "game/flow/MapPiece.h"

// How the world lies on the map's paper: north is up, and everywhere a metre is as long. Places on the paper
// count from its middle.
class MapSheet {
public:
    static constexpr float unitsPerMetre = 40;
    static constexpr Vector2 margin{700, 420};  // of empty paper around what is drawn

    struct Drawn {
        std::string picture, title, knownBy;
        Vector3 place;
        Vector2 size;
        bool lies = false;
        float heading = 0;
        Vector2 extent;  // towards east and north
        Vector2 reach;

        bool Contains(const Vector3& point) const;  // a landmark, and who stands there is at it
    };
    void Draw(const MapPiece& piece);                    // from now on, also when its scene goes
    void Include(const Vector3& place, Vector2 extent);  // so much of the world is on the paper, too
    const std::vector<Drawn>& drawn() const { return things; }

    bool isEmpty() const { return !low; }
    Vector2 size() const;  // of the paper, at least as large as the screen
    // Never beyond what is drawn.
    Vector2 ToPaper(const Vector3& place) const;
    Vector3 ToWorld(Vector2 point) const;
    bool Holds(Vector2 point) const;  // else there is only empty paper

    // Where a scaled paper may lie, so that it covers the whole window; both held by their middle.
    static Vector2 Clamp(Vector2 position, Vector2 paper, Vector2 window);

private:
    Vector2 Middle() const { return (*low + high) / 2; }
    std::vector<Drawn> things;
    std::optional<Vector2> low;  // corners of what is drawn: x and z
    Vector2 high;
};
