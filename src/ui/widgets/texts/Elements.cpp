/*
 * Registers the text widgets' element types in one place, which is why it includes the header of
 * each of them.
 */
#include "ui/widgets/Elements.h"

#include "toolkit/controls/Documents.h"
#include "ui/widgets/texts/AnimatedContainer.h"
#include "ui/widgets/texts/AnimatedValueLabel.h"
#include "ui/widgets/texts/ComicBubble.h"
#include "ui/widgets/texts/ComicBurst.h"
#include "ui/widgets/texts/ComicLabel.h"
#include "ui/widgets/texts/LineHeightLabel.h"
#include "ui/widgets/texts/Requirement.h"
#include "ui/widgets/texts/RichTextElement.h"
#include "ui/widgets/texts/RichTextSegments.h"
#include "ui/widgets/texts/RuneSetBonusRow.h"
#include "ui/widgets/texts/RuneTooltip.h"
#include "ui/widgets/texts/SimpleProgressBar.h"
#include "ui/widgets/texts/Spinner.h"
#include "ui/widgets/texts/StatElement.h"
#include "ui/widgets/texts/TimerLabel.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {

void RegisterTextElements(toolkit::ElementRegistry& registry) {
    // A new element type has to be added to one of these two lists, along with its header. Some
    // types share a header with another one, such as `ScreenBackground`, which is declared with
    // `AnimatedContainer`. `Explanation` isn't listed, because it is a plain helper that holds a
    // reference to a widget and no element itself.
    registry.Add<AnimatedContainer, AnimatedValueLabel, ComicBubble, ComicBurst, ComicLabel,
                 LineHeightLabel, OutlinedLabel, Requirement, RequirementList, ScreenBackground,
                 Spinner, StatElement, TeamPower, TimerLabel, TimerLabelRibbon, TimerText>();
    registry.Add<RichTextElement, RichTextSegmentChange, RichTextSegmentKeyword,
                 RichTextSegmentLattixTag, RichTextSegmentPlaintext, RuneSetBonusRow, RuneTooltip,
                 SimpleProgressBar, TrovBasicTooltip, TrovObjectivesTooltip>();
}

}  // namespace ui
