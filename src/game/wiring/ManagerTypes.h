#pragma once

#include <memory>
#include <vector>

namespace platform {
class Manager;
class Root;
}  // namespace platform

namespace game {

/// Returns the factories of the client's managers, in the order in which the managers are created
/// and initialized.
const std::vector<std::shared_ptr<platform::Manager> (*)(platform::Root&)>& ManagerTypes();

}  // namespace game
