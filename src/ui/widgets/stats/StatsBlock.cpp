/*
 * Empties the list or appends a `StatsLine` bound to the given data; adding requires the element
 * "content", while clearing does without it.
 */
#include "ui/widgets/stats/StatsBlock.h"

#include "toolkit/controls/Documents.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void StatsBlock::ClearStats() {
    if (Element* const content = Q("content")) content->Clear();
}

void StatsBlock::AddStat(const std::shared_ptr<StatsLineData>& data) {
    Element& instance = AddInstance(MustQ(*this, "content"), "StatsLine");
    instance.AddClass("stat");
    MustQ<StatsLine>(instance).SetDataSource(data);
}

}  // namespace ui
