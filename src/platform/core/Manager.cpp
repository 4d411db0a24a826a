#include "platform/core/Manager.h"

#include "platform/core/Root.h"

namespace platform {

Manager::Manager(platform::Root& root, std::string name)
    : _root(root), _logger(root.LoggerFactory().CreateLogger(name)), _name(std::move(name)) {}

void Manager::Initialize() {
    Init();
    IsInitializedSubject.OnNext(true);
}

}  // namespace platform
