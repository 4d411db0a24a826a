#include "ui/widgets/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/widgets/items/Cost.h"
#include "ui/widgets/items/CostsRow.h"

namespace ui {

void RegisterItemElements(toolkit::ElementRegistry& registry) { registry.Add<Cost, CostsRow>(); }

}  // namespace ui
