#pragma once

#include <memory>
#include <optional>
#include <string>

#include "base/ConcurrentMap.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "zek/assets/temporal/common/workflow.fwd.h"

namespace platform {

/// Knows how the workflows are shown that run on the server.
class WorkflowsManager : public Manager {
public:
    using WorkflowType = zek::assets::temporal::common::WorkflowType;

    explicit WorkflowsManager(platform::Root& root) : Manager(root, "temporal") {}
    void Init() override;
    base::Task<> Shut() override;

    /// `id` is "<workflow>.<lookup>" or the workflow alone; a type with the lookup "*" stands for
    /// all that have none of their own. Null if there is none. Any thread.
    std::shared_ptr<const WorkflowType> FindWorkflowType(const std::string& id) const;

private:
    /// By "<workflow>.<lookup>". What the config data no longer has stays, since workflows of that
    /// type may still run.
    base::ConcurrentMap<std::string, std::shared_ptr<const WorkflowType>> _types;
    std::optional<TypedAssetBehaviorSubject<WorkflowType>> _assets;
    base::Subscription _subscription;
};

}  // namespace platform
