#pragma once

#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

struct StandardButtonConfig {
    StandardButtonStyle Style;
    std::string Label;
    ButtonAction Callback;
    std::optional<CostData> Cost;
    bool IsEnabled = true;
};

/// A row of buttons that are added by code. Each is an instance of the layout document with the
/// name of its class.
class StandardButtonRow : public VisualElementWithSubscriptions {
public:
    using Callback = ButtonAction;
    static constexpr StandardButtonSize Medium = StandardButtonSize::Medium;

    StandardButtonRow() { AddClass("standard-button-row"); }

    StandardButton* AddButton(StandardButtonStyle style, const std::string& label,
                              Callback callback, StandardButtonSize size = Medium,
                              bool isEnabled = true, const std::string& fallbackText = {},
                              const std::string& icon = {});
    StandardButton* AddButton(const StandardButtonConfig& config);
    StandardButtonWithCost* AddCostButton(StandardButtonStyle style, const std::string& label,
                                          Callback callback, std::optional<CostData> cost,
                                          StandardButtonSize size = Medium, bool isEnabled = true);
    StandardButtonWithInnerIcon* AddInnerIconButton(StandardButtonStyle style,
                                                    const std::string& label, Callback callback,
                                                    const std::string& innerIcon,
                                                    StandardButtonSize size = Medium,
                                                    bool isEnabled = true);
    void ClearButtons();
    /// The buttons in the order in which they were added.
    const std::vector<StandardButton*>& GetButtons() const { return _buttons; }

private:
    template <class T>
    T* Add(StandardButtonStyle style, const std::string& label, Callback callback,
           StandardButtonSize size, bool isEnabled,
           const std::function<void(StandardButtonData&)>& configure);

    std::vector<StandardButton*> _buttons;
};

/// The data of a row of buttons, with one element for each button.
class ButtonFlexRowData : public VisualElementData {
    UI_PROP(StandardButtons, Buttons)
    UI_PROP(std::string, TemplateKey, "StandardButton")
};

/// A row of buttons that is created from data, in the `ItemFlexView` "button-flex-row__list".
class ButtonFlexRow : public VisualElementWithEditorConfigSwitch<ButtonFlexRowData> {
protected:
    void Bind() override;
};

}  // namespace ui
