#pragma once

#include <memory>
#include <optional>
#include <string>

#include "base/ConcurrentMap.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "zek/assets/temporal/common/workflow.fwd.h"

namespace platform {

/// Describes how to display the workflows that run on the server.
class WorkflowsManager : public Manager {
public:
    using WorkflowType = zek::assets::temporal::common::WorkflowType;

    explicit WorkflowsManager(platform::Root& root) : Manager(root, "temporal") {}
    void Init() override;
    base::Task<> Shut() override;

    /// Returns the type of a workflow, or null. `id` is "<workflow>.<lookup>" or just "<workflow>".
    /// A type with the lookup "*" is used for all lookups without a type of their own. Thread-safe.
    std::shared_ptr<const WorkflowType> FindWorkflowType(const std::string& id) const;

private:
    /// By "<workflow>.<lookup>". Types are kept when they disappear from the config data, because
    /// workflows of that type may still be running.
    base::ConcurrentMap<std::string, std::shared_ptr<const WorkflowType>> _types;
    std::optional<TypedAssetBehaviorSubject<WorkflowType>> _assets;
    base::Subscription _subscription;
};

}  // namespace platform
