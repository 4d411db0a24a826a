#include "ui/widgets/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/widgets/texts/RichTextElement.h"
#include "ui/widgets/texts/RichTextSegments.h"
#include "ui/widgets/texts/RuneSetBonusRow.h"
#include "ui/widgets/texts/SimpleProgressBar.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {

void RegisterTextElements(toolkit::ElementRegistry& registry) {
    registry.Add<RichTextElement, RichTextSegmentChange, RichTextSegmentKeyword,
                 RichTextSegmentLattixTag, RichTextSegmentPlaintext, RuneSetBonusRow,
                 SimpleProgressBar, TrovBasicTooltip>();
}

}  // namespace ui
