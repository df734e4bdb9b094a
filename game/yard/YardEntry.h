#pragma once

#include "framework/core/GameEntry.h"

namespace Yard {

using namespace Engine;
using namespace Module;

// Runs the framework's services for the yard, and stays when the yard is left.
class YardEntry : public GameEntry<YardEntry> {
    LAMPLIT_OBJECT(YardEntry, (GameEntry<YardEntry>))

public:
    static void Begin();  // unless an entry object is there already
    void Back() override {}
    void OnPause() override {}
    void OnContinue() override {}
    void OnFrame() override;
};

}  // namespace Yard
