#pragma once

#include "engine/object/Component.h"

namespace Module {
using namespace Engine;

// A plain model that stands for a detailed one until somebody sees it. It needs a Shape or another renderer
// of its own, and no children.
class ItemProxy : public Component {
    LAMPLIT_OBJECT(ItemProxy, (Component), lodPath)

public:
    std::string lodPath;  // the detailed template

    void LoadPrefab(bool destroy);  // and ends the plain one
    void OnStart() override;

private:
    void Seen(bool visible);
    bool isLoading = false;
};

}  // namespace Module
