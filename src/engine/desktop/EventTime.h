#pragma once

#include <optional>

struct SDL_SysWMmsg;

namespace engine {

/// Returns how many seconds ago the window system registered a press, release or movement of the
/// pointer. Empty for other messages, or if the window system uses another machine's clock.
std::optional<double> AgeOf(const SDL_SysWMmsg& message);

}  // namespace engine
