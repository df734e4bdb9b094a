/*
 * Declares the one call that registers the monster classes.
 */
#pragma once

void AddMonstersClasses();
