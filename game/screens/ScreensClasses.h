#pragma once

void AddScreenClasses();  // the screens of this room, and what stands in them
