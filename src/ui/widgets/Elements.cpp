/*
 * Registers the elements of the widget families with one call, handing the same registry to each
 * family's function in turn; a family without a line here is not registered by this call.
 */
#include "ui/widgets/Elements.h"

namespace ui {

void RegisterWidgetElements(toolkit::ElementRegistry& registry) {
    RegisterBannerElements(registry);
    RegisterBaseElements(registry);
    RegisterBrokerageElements(registry);
    RegisterButtonElements(registry);
    RegisterGearElements(registry);
    RegisterHeroElements(registry);
    RegisterInputElements(registry);
    RegisterInventoryElements(registry);
    RegisterItemElements(registry);
    RegisterMenuElements(registry);
    RegisterSpecialMoveElements(registry);
    RegisterStatElements(registry);
    RegisterTextElements(registry);
    RegisterToastElements(registry);
}

}  // namespace ui
