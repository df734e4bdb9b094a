#include "game/lessons/LessonsClasses.h"

void AddLessonsClasses() {}
