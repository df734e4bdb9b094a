/*
 * Declares the one function that registers the growth part of the game.
 */
#pragma once

void AddGrowthClasses();
