/*
 * Adds TrovToast to the element registry that the caller passes in.
 */
#include "ui/widgets/Elements.h"

#include "toolkit/controls/Documents.h"
#include "ui/widgets/toasts/TrovToast.h"

namespace ui {

void RegisterToastElements(toolkit::ElementRegistry& registry) { registry.Add<TrovToast>(); }

}  // namespace ui
