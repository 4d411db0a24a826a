#pragma once

#include <optional>

struct SDL_SysWMmsg;

namespace engine {

/// How many seconds ago the window system saw the press, release or movement of the pointer that
/// the message tells of. None for other messages, and where its clock isn't this machine's.
std::optional<double> AgeOf(const SDL_SysWMmsg& message);

}  // namespace engine
