#pragma once

#include <string>

#include "base/Fields.h"
#include "toolkit/core/Element.h"

namespace ui {

/// Gives an element the class "<prefix><name of the value>" in the place of the old value's.
template <class T>
void SwapClass(toolkit::Element& element, const std::string& prefix, T& value, T next) {
    element.RemoveClass(prefix + base::TextOf(value));
    value = next;
    element.AddClass(prefix + base::TextOf(value));
}

}  // namespace ui
