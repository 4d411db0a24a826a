/*
 * Fills single launcher rows: the two control functions write the label, set the initial value
 * without a notification and then attach a handler for later changes.
 */
#include "devtools/launcher/OptionRow.h"

namespace devtools {

toolkit::Element& AddRow(toolkit::Element& parent, const char* document, const char* name) {
    toolkit::Element& row = ui::AddInstance(parent, document);
    row.SetName(name);
    return row;
}

toolkit::TextField& CreateTextFieldWithLabel(toolkit::Element& instance, const std::string& label,
                                             int maxLength, const std::string& text,
                                             std::function<void(const std::string&)> onChanged) {
    ui::WriteText(instance, "label", label);
    auto& field = ui::MustQ<toolkit::TextField>(instance);
    field.SetMaxLength(maxLength);
    field.SetValueWithoutNotify(text);
    field
        .On<toolkit::ChangeEvent<std::string>>(
            [onChanged = std::move(onChanged)](const auto& change) { onChanged(change.New); })
        .Keep();
    return field;
}

toolkit::Toggle& CreateToggleWithLabel(toolkit::Element& instance, const std::string& label,
                                       const engine::BoolPref& setting, bool& value) {
    ui::WriteText(instance, "label", label);
    auto& toggle = ui::MustQ<toolkit::Toggle>(instance);
    // The saved preference replaces whatever `value` held before, so both agree from the start.
    value = setting;
    toggle.SetValueWithoutNotify(value);
    toggle
        .On<toolkit::ChangeEvent<bool>>([setting, &value](const auto& change) {
            value = change.New;
            setting.SetValue(value);
        })
        .Keep();
    return toggle;
}

}  // namespace devtools
