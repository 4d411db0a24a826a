/*
 * Lets callers register the brokerage screens without including the registry.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterBrokerageScreens(toolkit::ElementRegistry& registry);

}  // namespace ui
