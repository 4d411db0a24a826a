#pragma once

#include "toolkit/core/Data.h"

namespace ui {

/// A view-model that can take the place of a list in a `ListDisplayBinding`.
class IBindableListContainer {
public:
    virtual ~IBindableListContainer() = default;
    virtual int32_t Count() const = 0;
};

/// Shows an element only while the list at the given path has items or, with "show-when-empty",
/// only while it has none:
///
///     <ListDisplayBinding property="display" data-source-path="Items"/>
class ListDisplayBinding : public toolkit::Binding {
public:
    bool ShowWhenEmpty = false;

    toolkit::BindingResult Update(const toolkit::BindingContext& context) override;
    bool SetAttribute(std::string_view name, const toolkit::Value& value) override;
};

}  // namespace ui
