#pragma once

namespace engine {

// Gives free memory back to the system, which the library else keeps for later: some milliseconds, best behind a loading page.
void GiveBackHeap();

}  // namespace engine
