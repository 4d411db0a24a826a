#pragma once

#include "simulation/core/Components.h"

namespace simulation {

/// All component types of the game, for fights and for the front end.
const ComponentTable& TrovComponents();

}  // namespace simulation
