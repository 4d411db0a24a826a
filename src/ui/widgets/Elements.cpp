#include "ui/widgets/Elements.h"

namespace ui {

void RegisterWidgetElements(toolkit::ElementRegistry& registry) {
    RegisterBaseElements(registry);
    RegisterButtonElements(registry);
    RegisterHeroElements(registry);
    RegisterInputElements(registry);
    RegisterItemElements(registry);
    RegisterMenuElements(registry);
    RegisterTextElements(registry);
}

}  // namespace ui
