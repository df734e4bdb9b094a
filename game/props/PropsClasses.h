#pragma once

void AddPropsClasses();  // what stands in levels and can be used
void AddPropsAids();     // for scripted runs
void AddTinyGames();
