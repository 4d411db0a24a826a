#include "ui/widgets/stats/StatsBlock.h"

#include "toolkit/look/Documents.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void StatsBlock::ClearStats() {
    if (Element* const content = Q("content")) content->Clear();
}

void StatsBlock::AddStat(const std::shared_ptr<StatsLineData>& data) {
    Element* const content = Q("content");
    const toolkit::TemplatePtr layout = UserInterface::Current().Documents().Layout("StatsLine");
    if (!content || !layout) return;
    const toolkit::ElementPtr instance = layout->Instantiate();
    if (auto* const line = instance->Q<StatsLine>()) line->SetDataSource(data);
    instance->AddClass("stat");
    content->Add(instance);
}

}  // namespace ui
