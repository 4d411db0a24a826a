/*
 * Declares the functions that make the widgets' elements known to a registry: one for all widgets
 * together and one for each family, which the first calls.
 */
#pragma once

namespace toolkit {
// A forward declaration is enough, since the functions take the registry by reference.
class ElementRegistry;
}

namespace ui {

// Calls each of the functions below once; a new family needs its declaration here and its call
// there.
void RegisterWidgetElements(toolkit::ElementRegistry& registry);

// Each of these is defined in the folder of its family.
void RegisterBannerElements(toolkit::ElementRegistry& registry);
void RegisterBaseElements(toolkit::ElementRegistry& registry);
void RegisterBrokerageElements(toolkit::ElementRegistry& registry);
void RegisterButtonElements(toolkit::ElementRegistry& registry);
void RegisterGearElements(toolkit::ElementRegistry& registry);
void RegisterHeroElements(toolkit::ElementRegistry& registry);
void RegisterInputElements(toolkit::ElementRegistry& registry);
void RegisterInventoryElements(toolkit::ElementRegistry& registry);
void RegisterItemElements(toolkit::ElementRegistry& registry);
void RegisterMenuElements(toolkit::ElementRegistry& registry);
void RegisterSpecialMoveElements(toolkit::ElementRegistry& registry);
void RegisterStatElements(toolkit::ElementRegistry& registry);
void RegisterTextElements(toolkit::ElementRegistry& registry);
void RegisterToastElements(toolkit::ElementRegistry& registry);

}  // namespace ui
