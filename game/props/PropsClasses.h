#pragma once

void AddPropsClasses();  // what stands in levels and can be used
void AddPropsActions();  // for scripted runs
void AddTinyGames();
