#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "ui/foundation/items/ItemVisualElementData.h"
#include "ui/widgets/buttons/ButtonAction.h"
#include "ui/widgets/items/CostData.h"

namespace ui {

/// The state and the actions of a button.
class BaseButtonData : public ItemVisualElementData,
                       public std::enable_shared_from_this<BaseButtonData> {
public:
    ButtonAction OnClick;
    std::function<void(BaseButtonData&)> OnDisabledClick;

    UI_PROP(bool, IsEnabled, true)
    /// True while the task that the last click started is running. Until it ends, the button can't
    /// be pressed.
    UI_PROP(bool, IsResting, false)
    bool CanBePressed() const { return IsEnabled() && !IsResting(); }
    UI_PROP(bool, IsLocked, false)
    UI_PROP(bool, IsVisible, true)
};

class IconButtonData : public BaseButtonData {
    UI_PROP(std::string, Icon)
};

enum class StandardButtonStyle : int32_t { Unknown, Primary, Secondary, Tertiary, Destructive };
ENUM_NAMES(StandardButtonStyle, Unknown, Primary, Secondary, Tertiary, Destructive)
enum class StandardButtonSize : int32_t { Unset, Small, Medium, Large };
ENUM_NAMES(StandardButtonSize, Unset, Small, Medium, Large)

/// The data of a button with a text, which may be a text id.
class StandardButtonData : public BaseButtonData {
public:
    StandardButtonData() = default;
    StandardButtonData(std::string label, StandardButtonStyle style, ButtonAction onClick)
        : StandardButtonData() {
        SetLabelText(std::move(label));
        SetStyle(style);
        OnClick = std::move(onClick);
    }

    UI_PROP(std::string, LabelText)
    UI_PROP(std::string, FallbackText)
    UI_PROP(std::string, Icon)
    UI_PROP(StandardButtonStyle, Style, StandardButtonStyle::Primary)
    UI_PROP(StandardButtonSize, Size, StandardButtonSize::Small)
    /// Whether a press on the disabled button explains why it is disabled, with `PopperText`.
    UI_PROP(bool, PopperWhenDisabled, false)
    UI_PROP(std::string, PopperText)
    UI_PROP(bool, IsPopLocked, false)
    /// The keys of the red dots that the button's badge combines.
    UI_PROP(std::vector<std::string>, NotificationKeys)
    UI_PROP(bool, ShowNotificationCount, false)
    // Only some buttons show the following properties.
    UI_PROP(std::optional<CostData>, Cost)
    UI_PROP(std::string, AnchorCost)
    UI_PROP(std::string, OwnedLabel)
    UI_PROP(std::string, InnerIcon)
};
using StandardButtons = std::vector<std::shared_ptr<StandardButtonData>>;

}  // namespace ui
