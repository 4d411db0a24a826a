#pragma once

namespace engine {

/// Lets content name the engine's own components. Part of the program's start.
void RegisterComponents();

}  // namespace engine
