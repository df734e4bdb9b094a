#pragma once

#include <functional>

namespace Engine {

// Does `work` for each number below `count`, on all cores at once, and returns when all is done. What one of
// them throws, the caller gets.
void OnAllCores(int count, const std::function<void(int)>& work);

}  // namespace Engine
