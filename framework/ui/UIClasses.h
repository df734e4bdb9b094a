#pragma once

namespace Module {

void AddUIClasses();  // the classes of this room that content may name, and what core needs from it

}  // namespace Module
