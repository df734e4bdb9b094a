#pragma once

namespace Module {

void AddDataClasses();  // the classes of this room that content may name

// Gives core what it needs from here: preferences, and the key of the icon index. Once, at the start.
void ConnectDataToCore();

}  // namespace Module
