#pragma once

#include <string>

#include "toolkit/core/Element.h"

namespace ui {

/// Gives an element the class "<prefix><name of the value>" in the place of the old value's.
template <class T>
void SwapClass(toolkit::Element& element, const std::string& prefix, T& value, T next) {
    const auto classOf = [&prefix](T of) {
        for (const auto& known : EnumNamesOf(of)) {
            if (known.Value == static_cast<int64_t>(of)) return prefix + known.Name;
        }
        return prefix;
    };
    element.RemoveClass(classOf(value));
    value = next;
    element.AddClass(classOf(value));
}

}  // namespace ui
