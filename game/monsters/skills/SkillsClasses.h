#pragma once

// What monsters do, what they throw, and what hurts without them.
void AddSkillsClasses();
