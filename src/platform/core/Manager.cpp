/*
 * Sets up a manager's logger, keeps it alive together with its root on request, and announces when
 * its initialization is done.
 */
#include "platform/core/Manager.h"

#include "platform/core/Root.h"

namespace platform {

// `_logger` is declared before `_name`, so it reads `name` before the move.
Manager::Manager(platform::Root& root, std::string name)
    : _root(root), _logger(root.LoggerFactory().CreateLogger(name)), _name(std::move(name)) {}

std::shared_ptr<void> Manager::Hold() {
    struct Held {
        std::shared_ptr<platform::Root> Root;
        std::shared_ptr<platform::Manager> Manager;
    };
    return std::make_shared<Held>(_root.shared_from_this(), shared_from_this());
}

void Manager::Initialize() {
    Init();
    // Comes last, so observers never see true if `Init` throws.
    IsInitializedSubject.OnNext(true);
}

}  // namespace platform
