#pragma once

#include "engine/object/Component.h"

namespace Engine {

// The ear, where its object is. One is live at a time: the latest that was enabled.
class AudioListener : public Component {
    LAMPLIT_OBJECT(AudioListener, (Component))

public:
    static Ref<AudioListener> live();

    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace Engine
