/*
 * Sets a boolean property of an element by whether a list has items. `Update` reads the value at
 * the path, `HasItems` reduces it to yes or no, and `ShowWhenEmpty` flips the answer.
 */
#include "ui/core/utils/ListDisplayBinding.h"

#include "toolkit/core/Convert.h"
#include "toolkit/core/Element.h"

namespace ui {
namespace {

bool HasItems(const toolkit::Value& value) {
    if (const auto* items = std::get_if<toolkit::ItemsPtr>(&value)) {
        return *items && (*items)->Count() > 0;
    }
    // Data that isn't an `IBindableListContainer` counts as empty, because the cast then gives
    // null.
    const auto* data = std::get_if<toolkit::DataPtr>(&value);
    const auto* list = data ? dynamic_cast<const IBindableListContainer*>(data->get()) : nullptr;
    return list && list->Count() > 0;
}

}  // namespace

toolkit::BindingResult ListDisplayBinding::Update(const toolkit::BindingContext& context) {
    const toolkit::Value value = toolkit::GetValue(context.Source, context.Path);
    // A missing source or value isn't the same as an empty list: the property keeps its state
    // until there is something to count.
    if (!context.Source || std::holds_alternative<std::monostate>(value)) {
        return toolkit::BindingResult::Pending();
    }
    // The comparison flips the answer if `ShowWhenEmpty` is set: no items gives false != true,
    // which is true.
    if (context.Target.SetProperty(context.Property, HasItems(value) != ShowWhenEmpty)) return {};
    return toolkit::BindingResult::Failure("ListDisplayBinding couldn't set '" +
                                           std::string(context.Property) + "'");
}

bool ListDisplayBinding::SetAttribute(std::string_view name, const toolkit::Value& value) {
    const auto flag = toolkit::ConvertTo<bool>(value);
    if (name != "show-when-empty" || !flag) return false;
    ShowWhenEmpty = *flag;
    return true;
}

}  // namespace ui
