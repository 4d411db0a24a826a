/*
 * Adds the tutorial's custom elements to a toolkit registry in one call, so that the registry
 * knows all of these types together.
 */
#include "screens/fte/Elements.h"

#include "screens/fte/FTEGameplayPips.h"
#include "screens/fte/FTEHighlight.h"
#include "screens/fte/FTEPortraitDialogue.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterTutorialElements(toolkit::ElementRegistry& registry) {
    registry.Add<FTEArrowPointer, FTEGameplayPipCounter, FTEGameplayPipHint, FTEGameplayPipStep,
                 FTEHighlight, FTEPortraitDialogue>();
}

}  // namespace ui
