#include "ui/widgets/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/widgets/texts/SimpleProgressBar.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {

void RegisterTextElements(toolkit::ElementRegistry& registry) {
    registry.Add<SimpleProgressBar, TrovBasicTooltip>();
}

}  // namespace ui
