#pragma once

#include <memory>
#include <vector>

namespace platform {
class Manager;
class Root;
}  // namespace platform

namespace game {

/// The managers of the platform's client, in the order in which they are made and initialised.
const std::vector<std::shared_ptr<platform::Manager> (*)(platform::Root&)>& ManagerTypes();

}  // namespace game
