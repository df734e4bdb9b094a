#pragma once

#include <functional>

#include "engine/render/Material.h"

namespace Module {
using namespace Engine;

// An asset that holds one material, so that it can be swapped without touching what uses it.
class MatLoader : public Asset {
    LAMPLIT_OBJECT(MatLoader, (Asset), material)

public:
    Pin<Material> material;
    // "Mat/<name>.asset"; absent when there is none.
    static void LoadMaterial(const std::string& name, std::function<void(const Pin<Material>&)> callback);
};

}  // namespace Module
