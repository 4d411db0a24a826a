/*
 * Collects the workflow types from the config data in a map as they arrive, and finds them there
 * by their exact key or else by their wildcard.
 */
#include "platform/services/WorkflowsManager.h"

#include "zek/assets/temporal/common/workflow.pb.h"

namespace platform {

void WorkflowsManager::Init() {
    _assets.emplace(*this);
    _subscription = _assets->AllValues().Subscribe([this](const auto& types) {
        for (const auto& type : types) {
            _types.Set(type->workflow_name() + "." + type->lookup(), type);
        }
    });
}

base::Task<> WorkflowsManager::Shut() {
    _subscription.End();
    co_return;
}

std::shared_ptr<const WorkflowsManager::WorkflowType> WorkflowsManager::FindWorkflowType(
    const std::string& id) const {
    if (const auto exact = _types.Find(id)) return *exact;
    // Without a dot `find` returns `npos` and `substr` keeps the whole id, so "a" leads to "a.*",
    // as "a.b.c" does.
    return _types.Find(id.substr(0, id.find('.')) + ".*").value_or(nullptr);
}

}  // namespace platform
