#pragma once

namespace game {

// End the game, where the remote configuration lets the player quit.
void TryQuit();                                       // asks first
void TryQuitWithoutAsking();

}  // namespace game
