#pragma once

namespace Module {

void AddUIClasses();  // the classes of this room that content may name
void JoinUI();        // hands core what it needs from the screens; by the entry object at start

}  // namespace Module
