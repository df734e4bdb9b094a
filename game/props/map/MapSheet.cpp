#include "game/props/map/MapSheet.h"

#include <cmath>

#include "engine/math/Scalar.h"

// Turned sideways it is as wide as it is deep.
static Vector2 Extent(Vector2 size, float heading) {
    float across = std::abs(std::cos(heading * toRadians)), along = std::abs(std::sin(heading * toRadians));
    return {size.x * across + size.y * along, size.x * along + size.y * across};
}

bool MapSheet::Drawn::Contains(const Vector3& point) const {
    Vector3 way = point - place;
    return std::abs(way.x) < reach.x / 2 && std::abs(way.z) < reach.y / 2;
}

void MapSheet::Draw(const MapPiece& piece) {
    auto& at = piece.transform();
    float heading = at.eulerAngles().y;
    Drawn thing{piece.picture, piece.title, piece.knownBy, at.position(),
                piece.size,    piece.lies,  heading,       Extent(piece.size, heading),
                piece.reach};
    for (auto& known : things)  // its scene is back
        if (known.place == thing.place && known.picture == thing.picture && known.title == thing.title)
            return;
    things.push_back(thing);
    if (thing.title.empty() && !piece.goesOn) Include(thing.place, thing.extent);
}

void MapSheet::Include(const Vector3& place, Vector2 extent) {
    Vector2 middle{place.x, place.z}, from = middle - extent / 2, to = middle + extent / 2;
    if (!low) low = from, high = to;
    low = Vector2{std::min(low->x, from.x), std::min(low->y, from.y)};
    high = Vector2{std::max(high.x, to.x), std::max(high.y, to.y)};
}

Vector2 MapSheet::size() const {
    Vector2 land = low ? (high - *low) * unitsPerMetre : Vector2{};
    return land + margin * 2;
}

Vector2 MapSheet::ToPaper(const Vector3& place) const {
    if (!low) return {};
    Vector2 on{std::clamp(place.x, low->x, high.x), std::clamp(place.z, low->y, high.y)};
    return (on - Middle()) * unitsPerMetre;
}

Vector3 MapSheet::ToWorld(Vector2 point) const {
    if (!low) return {};
    Vector2 on = point / unitsPerMetre + Middle();
    return {on.x, 0, on.y};
}

bool MapSheet::Holds(Vector2 point) const {
    if (!low) return false;
    Vector3 place = ToWorld(point);
    return place.x >= low->x && place.x <= high.x && place.z >= low->y && place.z <= high.y;
}

Vector2 MapSheet::Clamp(Vector2 position, Vector2 paper, Vector2 window) {
    Vector2 free{std::max(0.0f, (paper.x - window.x) / 2), std::max(0.0f, (paper.y - window.y) / 2)};
    return {std::clamp(position.x, -free.x, free.x), std::clamp(position.y, -free.y, free.y)};
}
