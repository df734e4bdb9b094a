#pragma once

namespace Module {

void AddKitClasses();  // the classes of this room that content may name

}  // namespace Module
