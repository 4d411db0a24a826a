#include "ui/foundation/elements/DataSourceChangedBinding.h"

namespace ui {

void DataSourceChangedBinding::OnActivated(const toolkit::BindingContext&) {
    if (_activated) _activated(_previous);
}

toolkit::BindingResult DataSourceChangedBinding::Update(const toolkit::BindingContext& context) {
    const auto next = std::dynamic_pointer_cast<VisualElementData>(context.Source);
    if (next != _previous) {
        // The callback may call `ClearCachedSource`; the new source is cached all the same.
        const auto previous = _previous;
        if (_changed) _changed(previous, next);
        _previous = next;
    }
    return {};
}

}  // namespace ui
