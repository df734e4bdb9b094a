#pragma once

#include "engine/object/Component.h"

namespace Module {
using namespace Engine;

// An opening of a room. It follows the doors that have its id as their creator's.
class AudioRoomPortal : public Component {
    LAMPLIT_OBJECT(AudioRoomPortal, (Component), portalId, enable)

public:
    int portalId = 1;
    bool enable = false;  // it stands open

    void EventOpen(int portalId, bool open);
    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace Module
