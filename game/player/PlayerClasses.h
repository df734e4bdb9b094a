#pragma once

void AddPlayerClasses();  // the classes of this room that content may name, and its battle system
