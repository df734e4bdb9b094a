#include "engine/render/Cut.h"

#include <cmath>
#include <map>

namespace Engine {

std::vector<Pin<Mesh>> CutUp(const Mesh& mesh, float size) {
    std::map<std::pair<int, int>, Pin<Mesh>> cells;
    for (auto& section : mesh.sections) {
        std::map<Mesh*, std::pair<size_t, std::map<uint32_t, uint32_t>>>
            laid;  // this section's part in each cell, old to new vertices
        for (size_t i = 0; i + 2 < section.indices.size(); i += 3) {
            Vector3 middle;
            for (size_t k = 0; k < 3; k++) middle += section.vertices[section.indices[i + k]].position / 3;
            auto& cell = cells[{int(std::floor(middle.x / size)), int(std::floor(middle.z / size))}];
            if (!cell) cell = New<Mesh>();
            auto [known, fresh] =
                laid.try_emplace(cell.Get(), cell->sections.size(), std::map<uint32_t, uint32_t>{});
            if (fresh) cell->sections.push_back({section.material, {}, {}});
            auto& part = cell->sections[known->second.first];
            for (size_t k = 0; k < 3; k++) {
                uint32_t old = section.indices[i + k];
                auto [place, added] = known->second.second.try_emplace(old, uint32_t(part.vertices.size()));
                if (added) part.vertices.push_back(section.vertices[old]);
                part.indices.push_back(place->second);
            }
        }
    }
    std::vector<Pin<Mesh>> parts;
    for (auto& [place, cell] : cells) parts.push_back(cell);
    return parts;
}

}  // namespace Engine
