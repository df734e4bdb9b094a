#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Engine {

// What a reader stumbles over on the screen as it stands: texts that are broader or higher than their place,
// leave the screen or are cut off, lie on each other, or run over the edge of a control. Each line names the
// elements.
std::vector<std::string> CrowdedTexts();

// The same at the screen sizes that people have, a few frames for each; true when it is done. With a name,
// each control is chosen in turn whose name begins so, or whose parent is called so. Faults go to the log as
// errors. Scripts say "texts" or "texts BagItem".
std::function<bool()> CheckTexts(const std::string& name);

}  // namespace Engine
