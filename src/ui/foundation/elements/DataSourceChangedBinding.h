#pragma once

#include <functional>

#include "ui/foundation/elements/VisualElementData.h"

namespace ui {

using VisualElementDataPtr = std::shared_ptr<VisualElementData>;

/// Detects when the data source of an element, its own or an inherited one, is replaced by another
/// object. A source that isn't a `VisualElementData` counts as null.
class DataSourceChangedBinding : public toolkit::Binding {
public:
    using Changed =
        std::function<void(const VisualElementDataPtr& previous, const VisualElementDataPtr& next)>;

    DataSourceChangedBinding() = default;
    /// `previous` is the source that is already known. `activated` is called with it when the
    /// binding is activated.
    DataSourceChangedBinding(VisualElementDataPtr previous,
                             std::function<void(const VisualElementDataPtr&)> activated,
                             Changed changed)
        : _previous(std::move(previous)),
          _activated(std::move(activated)),
          _changed(std::move(changed)) {}

    /// Forgets the current source, so that the next update reports any source as new.
    void ClearCachedSource() { _previous = nullptr; }

    void OnActivated(const toolkit::BindingContext& context) override;
    toolkit::BindingResult Update(const toolkit::BindingContext& context) override;

private:
    VisualElementDataPtr _previous;
    std::function<void(const VisualElementDataPtr&)> _activated;
    Changed _changed;
};

}  // namespace ui
