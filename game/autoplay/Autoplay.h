#pragma once

// Players that test the game: one does what a script says, one plays at random, one looks for the end of any
// level, one for places that nobody gets out of, one for parts that screens can't do without.
namespace Autoplay {

void AddAutoplay();  // their steps of scripted runs

}  // namespace Autoplay
