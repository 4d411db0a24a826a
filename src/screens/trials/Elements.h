/*
 * Declares the registration of the trial elements without pulling in their headers.
 */
#pragma once

namespace toolkit {
class ElementRegistry;
}

namespace ui {

void RegisterTrialElements(toolkit::ElementRegistry& registry);

}  // namespace ui
