#pragma once

void AddGameDataClasses();  // the classes of this room that content may name
