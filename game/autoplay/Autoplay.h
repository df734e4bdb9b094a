#pragma once

// Players that test the game, each a class of its own. "Scripted runs" in docs/architecture.md tells what
// they do: one follows a script, one plays at random, others look for what can be wrong everywhere.
namespace Autoplay {

void AddAutoplay();  // their steps of scripted runs

}  // namespace Autoplay
