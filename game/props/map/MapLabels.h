#pragma once

#include <vector>

#include "engine/ui/RectTransform.h"

// Keeps what is written on the map clear of its signs and of each other: who would lie over something else
// moves aside, as little as it takes.
class MapLabels {
public:
    // In pixels. The first ones stay rather than those after them. Who has to move keeps off pictures, too.
    static std::vector<Engine::Vector2> Aside(std::vector<Engine::Rect> signs,
                                              const std::vector<Engine::Rect>& labels,
                                              const std::vector<Engine::Rect>& pictures = {});

    // Those that are seen.
    void Arrange(const std::vector<Engine::Rect>& signs,
                 const std::vector<Engine::Ref<Engine::RectTransform>>& labels,
                 const std::vector<Engine::Rect>& pictures);
    void PutBack();  // all to their own places

    static Engine::Rect Around(const Engine::RectTransform& element);  // of writing only what is written

private:
    struct Moved {
        Engine::Ref<Engine::RectTransform> label;
        Engine::Vector2 way;
    };
    std::vector<Moved> moved;
};
