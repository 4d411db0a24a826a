/*
 * Fills rows with buttons in two ways. `StandardButtonRow` is filled by calls, and its public
 * methods all end in one private template that creates, configures and records a button. They
 * differ only in the class of the button and in the extra data they set. `ButtonFlexRow` is driven
 * by data instead: it hands the list of buttons to a list view and keeps no pointers to them.
 */
#include "ui/widgets/buttons/StandardButtonRow.h"

#include "engine/device/Log.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemListView.h"

namespace ui {

// The definition is in this source file, so the template can only be used here. `configure` runs
// last, after the common values are set, and can therefore override them. It is called before the
// method returns, which is why the callers' lambdas may capture their parameters by reference.
template <class T>
T* StandardButtonRow::Add(StandardButtonStyle style, const std::string& label, Callback callback,
                          StandardButtonSize size, bool isEnabled,
                          const std::function<void(StandardButtonData&)>& configure) {
    auto& button = AddInstance<T>(*this);
    const auto data = button.SetUp(style, label, std::move(callback), size);
    data->SetIsEnabled(isEnabled);
    configure(*data);
    // A plain pointer to an element in the row. Remove buttons through `ClearButtons`, so that
    // this list and the row stay in step.
    _buttons.push_back(&button);
    return &button;
}

StandardButton* StandardButtonRow::AddButton(StandardButtonStyle style, const std::string& label,
                                             Callback callback, StandardButtonSize size,
                                             bool isEnabled, const std::string& fallbackText,
                                             const std::string& icon) {
    return Add<StandardButton>(style, label, std::move(callback), size, isEnabled,
                               [&](StandardButtonData& data) {
                                   data.SetFallbackText(fallbackText);
                                   data.SetIcon(icon);
                               });
}

StandardButton* StandardButtonRow::AddButton(const StandardButtonConfig& config) {
    // The presence of a cost decides the class of the button. Either way the size is Medium, and
    // the label and callback are copied, so one config can serve for several buttons.
    if (!config.Cost) {
        return AddButton(config.Style, config.Label, config.Callback, Medium, config.IsEnabled);
    }
    return AddCostButton(config.Style, config.Label, config.Callback, config.Cost, Medium,
                         config.IsEnabled);
}

StandardButtonWithCost* StandardButtonRow::AddCostButton(StandardButtonStyle style,
                                                         const std::string& label,
                                                         Callback callback,
                                                         std::optional<CostData> cost,
                                                         StandardButtonSize size, bool isEnabled) {
    return Add<StandardButtonWithCost>(
        style, label, std::move(callback), size, isEnabled,
        [&](StandardButtonData& data) { data.SetCost(std::move(cost)); });
}

StandardButtonWithInnerIcon* StandardButtonRow::AddInnerIconButton(
    StandardButtonStyle style, const std::string& label, Callback callback,
    const std::string& innerIcon, StandardButtonSize size, bool isEnabled) {
    return Add<StandardButtonWithInnerIcon>(
        style, label, std::move(callback), size, isEnabled,
        [&](StandardButtonData& data) { data.SetInnerIcon(innerIcon); });
}

// Empties the row and the list together. Pointers returned by the add methods or taken from
// `GetButtons` should not be used afterwards, because the row no longer holds those elements.
void StandardButtonRow::ClearButtons() {
    Clear();
    _buttons.clear();
}

void ButtonFlexRow::Bind() {
    // Looked up once for both callbacks. If the document has no such list, changes of the data
    // show nothing.
    auto* const list = Q<ItemFlexView>("button-flex-row__list");
    RegisterPropertyChangeCallback("TemplateKey", [list](ButtonFlexRowData& data) {
        if (list) list->SetItemTemplateKey(data.TemplateKey());
    });
    RegisterPropertyChangeCallback("Buttons", [list](ButtonFlexRowData& data) {
        // A change of `Buttons` gives the list a whole new source instead of editing the old one.
        if (list) list->SetItemsSource(toolkit::MakeItems(data.Buttons()));
    });
}

}  // namespace ui
