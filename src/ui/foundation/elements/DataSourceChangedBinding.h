#pragma once

#include <functional>

#include "ui/foundation/elements/VisualElementData.h"

namespace ui {

using VisualElementDataPtr = std::shared_ptr<VisualElementData>;

/// Tells when the data source that holds for an element, its own or an inherited one, becomes
/// another object. A source of another kind counts as none.
class DataSourceChangedBinding : public toolkit::Binding {
public:
    using Changed =
        std::function<void(const VisualElementDataPtr& previous, const VisualElementDataPtr& next)>;

    DataSourceChangedBinding() = default;
    /// `activated` gets the source that is known already.
    DataSourceChangedBinding(VisualElementDataPtr previous,
                             std::function<void(const VisualElementDataPtr&)> activated,
                             Changed changed)
        : _previous(std::move(previous)),
          _activated(std::move(activated)),
          _changed(std::move(changed)) {}

    /// The next source that it sees is new, whichever it is.
    void ClearCachedSource() { _previous = nullptr; }

    void OnActivated(const toolkit::BindingContext& context) override;
    toolkit::BindingResult Update(const toolkit::BindingContext& context) override;

private:
    VisualElementDataPtr _previous;
    std::function<void(const VisualElementDataPtr&)> _activated;
    Changed _changed;
};

}  // namespace ui
