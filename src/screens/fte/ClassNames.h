#pragma once

#include <string>

#include "base/Fields.h"
#include "toolkit/core/Element.h"

namespace ui {

/// Sets `value` to `next`, and replaces the element's class "<prefix><old name>" with "<prefix><new
/// name>".
template <class T>
void SwapClass(toolkit::Element& element, const std::string& prefix, T& value, T next) {
    element.RemoveClass(prefix + base::TextOf(value));
    value = next;
    element.AddClass(prefix + base::TextOf(value));
}

}  // namespace ui
