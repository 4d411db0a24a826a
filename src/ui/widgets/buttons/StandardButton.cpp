/*
 * Shows the properties of a button's data as style classes, texts, images, a red dot and a short
 * explanation for disabled clicks. `Bind` registers a callback for each property, and the derived
 * classes add theirs after calling it. Style and size exist both in the data and as fields from
 * the document, which count when there is no suitable data. A disabled click only sets
 * `IsPopLocked`; its callback shows the explanation, and two timers take it back.
 */
#include "ui/widgets/buttons/StandardButton.h"

#include "ui/foundation/UserInterface.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/LocalizedLabel.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/base/RedDotBadge.h"
#include "ui/widgets/items/Cost.h"

namespace ui {

namespace {

constexpr const char* PopLockedClass = "standard-button--pop-locked";

// A new style needs an entry here, and a new size one in the map below, to get its class.
const std::map<StandardButtonStyle, std::string> StyleToClass = {
    {StandardButtonStyle::Primary, "button--primary"},
    {StandardButtonStyle::Secondary, "button--secondary"},
    {StandardButtonStyle::Tertiary, "button--tertiary"},
    {StandardButtonStyle::Destructive, "button--destructive"}};
const std::map<StandardButtonSize, std::string> SizeToClass = {
    {StandardButtonSize::Small, "button--small"},
    {StandardButtonSize::Medium, "button--medium"},
    {StandardButtonSize::Large, "button--large"}};

}  // namespace

void StandardButton::Bind() {
    // The parts are looked up once and captured as plain pointers, so they must exist when `Bind`
    // runs and must not be replaced while the callbacks are registered.
    auto* const icon = Part<AsyncImage>("button__icon");
    auto* const label = Part<LocalizedLabel>("button__label");
    ApplyStyle(_style);
    RegisterPropertyChangeCallback(
        "Icon", [icon](StandardButtonData& data) { ShowIcon(icon, data.Icon()); });
    RegisterPropertyChangeCallback("LabelText", [this, label](StandardButtonData& data) {
        // Only `LabelText` decides about this class; a fallback text has no influence on it.
        EnableClass("button--no-label", data.LabelText().empty());
        if (label) label->SetLocalizationKey(data.LabelText());
    });
    RegisterPropertyChangeCallback("FallbackText", [label](StandardButtonData& data) {
        if (label) label->FallbackText = data.FallbackText();
    });
    RegisterPropertyChangeCallback("Style",
                                   [this](StandardButtonData& data) { ApplyStyle(data.Style()); });
    RegisterPropertyChangeCallback("Size",
                                   [this](StandardButtonData& data) { ApplySize(data.Size()); });
    RegisterPropertyChangeCallback("IsPopLocked",
                                   [this](StandardButtonData& data) { ApplyIsPopLocked(data); });
    // Both properties lead to the same method, because the badge needs the keys and the count
    // setting together.
    for (const char* const property : {"NotificationKeys", "ShowNotificationCount"}) {
        RegisterPropertyChangeCallback(property,
                                       [this](StandardButtonData& data) { FollowDots(data); });
    }
    ButtonBase::Bind();
}

std::shared_ptr<StandardButtonData> StandardButton::SetUp(StandardButtonStyle style,
                                                          const std::string& label,
                                                          ButtonAction clicked,
                                                          StandardButtonSize size) {
    // Style and size go into the data only. The fields `_style` and `_size` keep the document's
    // values, which return when the data is taken away.
    return CreateAndConfigureData([&](StandardButtonData& data) {
        data.SetStyle(style);
        data.SetSize(size);
        data.SetLabelText(label);
        data.OnClick = std::move(clicked);
    });
}

void StandardButton::FollowDots(const StandardButtonData& data) {
    auto* badge = Q<NotificationBadge>();
    // Without keys no badge is created. An existing badge still goes on to the end with empty
    // keys, so that it stops following the former ones.
    if (!badge && !data.NotificationKeys().empty()) {
        // The badge is added on demand, because few buttons need one.
        const auto instance = UserInterface::Current().Documents().Instantiate("NotificationBadge");
        if (!instance) return;
        instance->AddClass("layer");
        // The badge lies over the button as a layer and would otherwise catch its clicks.
        instance->SetPicking(toolkit::Picking::Ignore);
        Add(instance);
        badge = instance->Q<NotificationBadge>();
    }
    if (!badge) return;
    _dots = FollowRedDots(*badge, data.NotificationKeys(), data.ShowNotificationCount());
}

void StandardButton::SetButtonStyle(StandardButtonStyle style) {
    if (style == _style) return;
    // The field serves as the default for data created later, and the present data is updated too,
    // so that both agree.
    ApplyStyle(_style = style);
    if (auto* const data = DataSourceOfType()) data->SetStyle(style);
}

void StandardButton::SetButtonSize(StandardButtonSize size) {
    if (size == _size) return;
    ApplySize(_size = size);
    if (auto* const data = DataSourceOfType()) data->SetSize(size);
}

void StandardButton::ApplyStyle(StandardButtonStyle style) {
    SwapInClassList(*this, style, StyleToClass);
}

void StandardButton::ApplySize(StandardButtonSize size) {
    SwapInClassList(*this, size, SizeToClass);
}

void StandardButton::ApplyAttributeDefaults(StandardButtonData& data) const {
    data.SetStyle(_style);
    data.SetSize(_size);
}

bool StandardButton::OnDataSourceChanged(BaseButtonData* data) {
    // The data may be null or of another type. Both give null here, and the document's values
    // apply: a button shown as Large by its data goes back to Small if `_size` is Small.
    const auto* const shown = dynamic_cast<StandardButtonData*>(data);
    ApplyStyle(shown ? shown->Style() : _style);
    ApplySize(shown ? shown->Size() : _size);
    return ButtonBase::OnDataSourceChanged(data);
}

void StandardButton::OnDisabledClick(BaseButtonData& data) {
    auto& shown = static_cast<StandardButtonData&>(data);
    // Setting the property is enough, as the callback from `Bind` does the rest.
    if (shown.PopperWhenDisabled()) shown.SetIsPopLocked(true);
    ButtonBase::OnDisabledClick(data);
}

// Runs when the lock is set and again when it ends. After a click at 0 ms, the class goes on and
// the tooltip appears; at 350 ms the class goes off; at 1500 ms the tooltip disappears. Another
// click at 800 ms replaces the tooltip and moves its end to 2300 ms.
void StandardButton::ApplyIsPopLocked(const StandardButtonData& data) {
    EnableClass(PopLockedClass, data.IsPopLocked());
    // The end of the lock must return before `ClearTooltip`, or the tooltip would vanish after 350
    // ms.
    if (!data.IsPopLocked()) return;
    ClearTooltip();
    // Without a text, the class and its timer still work, but no tooltip is made.
    if (!data.PopperText().empty()) {
        const auto tooltip = std::make_shared<TrovTooltipData>();
        tooltip->Description = data.PopperText();
        _tooltip = std::make_unique<TooltipDecorator<TrovBasicTooltip>>(
            *this, "Tooltip", tooltip,
            TooltipOptions{.ShowInstantly = true, .FullscreenOverlay = false});
    }
    _lockEnd = Schedule([this](auto) {
        // The data is looked up when the timer fires, since the button may have been given other
        // data by then.
        if (auto* const shown = DataSourceOfType()) shown->SetIsPopLocked(false);
    });
    _lockEnd->StartingIn(350);
    _tooltipEnd = Schedule([this](auto) { ClearTooltip(); });
    _tooltipEnd->StartingIn(1500);
}

// Stops both timers as well as the tooltip. With `_lockEnd` paused, nothing resets `IsPopLocked`
// any more, so the caller must start a new timer or reset it itself. The timers are null until the
// first lock.
void StandardButton::ClearTooltip() {
    for (const auto& item : {_lockEnd, _tooltipEnd}) {
        if (item) item->Pause();
    }
    _tooltip = nullptr;
}

void StandardButton::OnDestroy() {
    // The subscription and the timers refer to this button's parts and data, so they stop before
    // the base class cleans up.
    _dots.End();
    ClearTooltip();
    // Otherwise the explanation would be shown again at the next attach.
    if (auto* const data = DataSourceOfType()) data->SetIsPopLocked(false);
    ButtonBase::OnDestroy();
}

void StandardButton::DeclareAttributes(toolkit::Attributes& attributes) const {
    ButtonBase::DeclareAttributes(attributes);
    attributes.Add("button-style", &StandardButton::SetButtonStyle);
    attributes.Add("button-size", &StandardButton::SetButtonSize);
}

void StandardButtonWithCost::Bind() {
    // Registers the common callbacks first; the ones below only add the price properties.
    StandardButton::Bind();
    auto* const cost = Q<ui::Cost>();
    auto* const anchor = Q<toolkit::Label>("button__anchor-cost-label");
    auto* const owned = Q<toolkit::Label>("button__owned-label");
    RegisterPropertyChangeCallback("Cost", [cost](StandardButtonData& data) {
        if (cost) cost->SetData(data.Cost());
    });
    RegisterPropertyChangeCallback("AnchorCost", [this, anchor](StandardButtonData& data) {
        // The class is set on the button itself, so style sheets can react to an earlier price
        // even if the label for it is absent.
        EnableClass("button--has-anchor-cost", !data.AnchorCost().empty());
        if (anchor) anchor->SetText(data.AnchorCost());
    });
    RegisterPropertyChangeCallback("OwnedLabel", [owned](StandardButtonData& data) {
        // An empty text hides the label, so that it takes no part in the look of the button.
        SetVisible(owned, !data.OwnedLabel().empty());
        if (owned) owned->SetText(data.OwnedLabel());
    });
}

void StandardButtonWithInnerIcon::Bind() {
    StandardButton::Bind();
    auto* const icon = Q<AsyncImage>("button__inner-icon");
    RegisterPropertyChangeCallback("InnerIcon", [this, icon](StandardButtonData& data) {
        // Follows the data in both directions: clearing `InnerIcon` removes the class again.
        EnableClass("button--inner-icon", !data.InnerIcon().empty());
        ShowIcon(icon, data.InnerIcon());
    });
}

}  // namespace ui
