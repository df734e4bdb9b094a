#pragma once

void AddWeaponClasses();  // what templates of weapons may name
