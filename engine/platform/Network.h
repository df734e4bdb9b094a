#pragma once

namespace Engine {

// For tests and scripts, whose servers stand on this machine: from now on there is a network, or none.
void PretendNetwork(bool isThere);

}  // namespace Engine
