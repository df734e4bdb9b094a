#pragma once

void AddProgressionClasses();  // the items of this room, the bag's part of the game, and what tests ask of it
