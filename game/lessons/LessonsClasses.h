#pragma once

void AddLessonsClasses();
