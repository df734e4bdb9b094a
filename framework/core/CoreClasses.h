#pragma once

namespace Module {

void AddCoreClasses();  // the classes of this room that content may name, and the names of the game's layers

}  // namespace Module
