/*
 * Writes a detail's texts into labels found by name, and hands `ReplaceClass` the row's own
 * `_iconClass` as well as the new icon class.
 */
#include "ui/modals/HeroInspectDetailRowA.h"

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void HeroInspectDetailRowA::SetIcon(const std::string& iconClass) {
    ReplaceClass(Q("icon"), _iconClass, iconClass);
}

void HeroInspectDetailRowA::SetTitle(const std::string& title) { WriteText(*this, "title", title); }

void HeroInspectDetailRowA::SetDescription(const std::string& description) {
    WriteText(*this, "detail-description", description);
}

}  // namespace ui
