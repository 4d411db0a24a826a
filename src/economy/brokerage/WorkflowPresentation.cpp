/*
 * Finds the workflow type named by an entry's id and turns its presentable into a single
 * presentation entry, with "icon-workflow" as the icon if none is configured; without a type or a
 * presentable the result is empty.
 */
#include "economy/brokerage/WorkflowPresentation.h"

#include "platform/services/WorkflowsManager.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"
#include "zek/assets/temporal/common/workflow.pb.h"

namespace economy {

base::Task<std::optional<PresentationEntries>> WorkflowPresentation::TryGetPresentationEntry(
    BrokerageEntryPtr entry, double quantity) {
    const auto type = _workflows.FindWorkflowType(entry->ID());
    if (!type || !type->has_presentable()) co_return std::nullopt;
    const auto& shown = type->presentable();
    co_return PresentationEntries{std::make_shared<StandardPresentationEntry>(
        entry, shown.icon().empty() ? "icon-workflow" : shown.icon(), quantity, Name(shown),
        Description(shown))};
}

}  // namespace economy
