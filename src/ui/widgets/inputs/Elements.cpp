#include "ui/widgets/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/widgets/inputs/TrovToggle.h"

namespace ui {

void RegisterInputElements(toolkit::ElementRegistry& registry) { registry.Add<TrovToggle>(); }

}  // namespace ui
