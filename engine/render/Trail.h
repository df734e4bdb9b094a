#pragma once

#include <deque>

#include "engine/render/LiveRenderer.h"

namespace Engine {

// A ribbon that its object draws behind it through the air.
class Trail : public LiveRenderer {
    LAMPLIT_OBJECT(Trail, (LiveRenderer), life, width, endWidth, color, endColor, step, emitting, Clear)

public:
    float life = 0.4f;  // seconds until a place is forgotten
    float width = 0.1f, endWidth = 0;
    Color color, endColor{1, 1, 1, 0};
    float step = 0.05f;  // metres between two places
    bool emitting = true;

    // After it was put elsewhere: nothing leads there from where it was.
    void Clear() { places.clear(); }
    size_t length() const { return places.size(); }

    void Lay(std::vector<MeshVertex>& corners, const Eye& eye) const override;
    void OnAfterFrame() override;
    void OnDisabled() override;

private:
    struct Place {
        Vector3 at;
        float age;
    };
    std::vector<Place> Line() const;  // from the object back to the oldest place

    std::deque<Place> places;  // the latest first
};

}  // namespace Engine
