#pragma once

struct SDL_Keysym;

namespace engine {

/// Converts a key of the window system to a code that `Key` describes, or 0. On keyboards with
/// another alphabet, letters have the codes that they have on an English keyboard, so that the
/// game's keys and shortcuts work there, too.
int CodeOf(const SDL_Keysym& key);

}  // namespace engine
