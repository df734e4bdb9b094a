#pragma once

#include "engine/object/Callback.h"
#include "engine/object/SceneObject.h"

// On scenery: what the map draws of it. Kit pieces have one already, so that whatever is built of them is on
// the map by itself. With a `title` it writes a name, for a place of the level:
//     {"name": "Temple", "position": [4, 1, 30], "MapPiece": {"title": "3921"}}
// With a `reach` it is a landmark, which shines while the player is there.
class MapPiece : public Engine::Component {
    LAMPLIT_OBJECT(MapPiece, (Engine::Component), picture, size, lies, goesOn, title, knownBy, reach)

public:
    static inline Engine::Event<const MapPiece&> onStart;  // its scene has come

    std::string picture;         // of Art/map.asset
    Engine::Vector2 size{1, 1};  // metres, across and deep
    bool lies = false;           // seen from above and turned with it; else it stands upright on the paper
    bool goesOn = false;         // the map may end before it does
    std::string title;           // key of a text
    std::string knownBy;         // drawn once this preference is 1
    Engine::Vector2 reach;       // metres, across and deep: who is within is there
    void OnStart() override { onStart(*this); }
};
