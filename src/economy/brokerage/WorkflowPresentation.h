#pragma once

#include "economy/brokerage/BrokeragePresentation.h"

namespace platform {
class WorkflowsManager;
}

namespace economy {

/// Presents entries that start a workflow on the server. The entry's id is that of the workflow.
class WorkflowPresentation : public IBrokeragePresentationProvider {
public:
    static constexpr const char* BrokerType = "workstart";

    explicit WorkflowPresentation(const platform::WorkflowsManager& workflows)
        : _workflows(workflows) {}

    base::Task<std::optional<PresentationEntries>> TryGetPresentationEntry(
        BrokerageEntryPtr entry, double quantity) override;

private:
    const platform::WorkflowsManager& _workflows;
};

}  // namespace economy
