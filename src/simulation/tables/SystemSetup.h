#pragma once

#include <memory>
#include <vector>

namespace simulation {

class System;

/// The systems of each kind of simulation. Updates and signals follow the order of these lists.
namespace SystemSetup {
std::vector<std::unique_ptr<System>> CreateGameplaySystems();
std::vector<std::unique_ptr<System>> CreateFESystems();
}  // namespace SystemSetup

}  // namespace simulation
