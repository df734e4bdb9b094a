#pragma once

#include "engine/object/Component.h"

// For developers: writes down what a pad does.
class PadInputLogger : public Engine::Component {
    LAMPLIT_OBJECT(PadInputLogger, (Engine::Component))

public:
    void OnFrame() override;
};
