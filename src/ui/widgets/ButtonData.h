/*
 * Holds the state and callbacks of buttons apart from the elements that show them. Values declared
 * with UI_PROP are changed through setters, while the callbacks are plain fields that are assigned
 * directly.
 */
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "ui/foundation/items/ItemVisualElementData.h"

namespace ui {

/// What a button does.
class BaseButtonData : public ItemVisualElementData {
public:
    // Receives the data of the button, so one function can serve several buttons.
    std::function<void(BaseButtonData&)> OnClick;
    std::function<void(BaseButtonData&)> OnDisabledClick;

    UI_PROP(bool, IsEnabled, true)
    UI_PROP(bool, IsVisible, true)
};

enum class StandardButtonStyle { Unknown, Primary, Secondary, Tertiary, Destructive };

/// A button with a text.
class StandardButtonData : public BaseButtonData {
public:
    // Leaves the label empty and the style Unknown until they are set.
    StandardButtonData() = default;
    StandardButtonData(std::string label, StandardButtonStyle style,
                       std::function<void(BaseButtonData&)> onClick)
        : StandardButtonData() {
        SetLabelText(std::move(label));
        SetStyle(style);
        OnClick = std::move(onClick);
    }

    UI_PROP(std::string, LabelText)
    UI_PROP(StandardButtonStyle, Style, StandardButtonStyle::Unknown)
};
using StandardButtons = std::vector<std::shared_ptr<StandardButtonData>>;

}  // namespace ui
