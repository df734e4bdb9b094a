#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/core/objects/Targets.h"

using namespace Module;

// A picture with its lit piece, and how many.
class RewardLine : public Component {
    LAMPLIT_OBJECT(RewardLine, (Component), icon, lit, count)

public:
    static constexpr bool bindsByName = true;
    Ref<Image> icon, lit;
    Ref<Text> count;

    void Show(IconObject& thing, const std::string& text);
};
