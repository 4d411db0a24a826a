#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

/// Registers the elements and bindings of this module, which layout documents refer to by class
/// name.
void RegisterElements(toolkit::ElementRegistry& registry);

/// Registers the interface's components, so that scenes can refer to them. Called once at startup.
void RegisterComponents();

}  // namespace ui
