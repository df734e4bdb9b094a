/*
 * Runs work on a thread of its own that takes turns with its caller through two semaphores.
 * Because one side is blocked at a time, the plain flags need no lock.
 */
#include "engine/asset/Slices.h"

namespace Engine {

Slices::Slices(std::function<void()> work)
    : thread([this, work = std::move(work)] {
          goesOn.acquire();
          try {
              if (!stops) work();
          } catch (const Stopped&) {
          }
          isOver = true;
          rests.release();
      }) {}

Slices::~Slices() {
    stops = true;
    while (Continue()) continue;
    thread.join();
}

bool Slices::Continue() {
    if (isOver) return false;
    goesOn.release();
    rests.acquire();
    return !isOver;
}

void Slices::Rest() {
    rests.release();
    goesOn.acquire();
    // Unwinds the work's stack, so its destructors run before the thread is joined.
    if (stops) throw Stopped();
}

}  // namespace Engine
