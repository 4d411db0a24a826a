#pragma once

#include "toolkit/core/Element.h"

namespace ui {

/// The function for an answer that may come late: it does nothing once the element has left its
/// panel.
template <class F>
auto WhileShown(toolkit::Element& element, F f) {
    return [weak = element.weak_from_this(), f = std::move(f)](const auto&... answer) {
        const auto self = weak.lock();
        if (self && self->GetPanel()) f(answer...);
    };
}

}  // namespace ui
