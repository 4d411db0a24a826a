#pragma once

#include <memory>
#include <vector>

namespace simulation {

class System;

/// The systems of each kind of simulation. Their order is that of every tick and of every signal.
namespace SystemSetup {
std::vector<std::unique_ptr<System>> CreateGameplaySystems();
std::vector<std::unique_ptr<System>> CreateFESystems();
}  // namespace SystemSetup

}  // namespace simulation
