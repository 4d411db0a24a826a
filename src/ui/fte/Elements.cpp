/*
 * Registers the element types of the tutorial in one call on the given registry.
 */
#include "ui/fte/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/fte/FTEGameplayPips.h"
#include "ui/fte/FTEHighlight.h"
#include "ui/fte/FTEPortraitDialogue.h"

namespace ui {

void RegisterTutorialElements(toolkit::ElementRegistry& registry) {
    // A new element type of this folder has to be added here.
    registry.Add<FTEArrowPointer, FTEGameplayPipCounter, FTEGameplayPipHint, FTEGameplayPipStep,
                 FTEHighlight, FTEPortraitDialogue>();
}

}  // namespace ui
