#include "ui/widgets/buttons/InfoButton.h"

#include "toolkit/controls/Button.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

namespace {

constexpr const char* ButtonClass = "info-button__button";

using Tooltip = std::unique_ptr<TooltipDecorator<TrovBasicTooltip>>;

void Explain(Tooltip& tooltip, toolkit::Element& button, const std::string& id,
             const std::string& title, const std::string& description, UIPosition position) {
    const auto data = std::make_shared<TrovTooltipData>();
    data->Title = title;
    data->Description = description;
    data->Position = position;
    tooltip = nullptr;  // before there is a new one of that id
    tooltip = std::make_unique<TooltipDecorator<TrovBasicTooltip>>(button, id, data);
}

}  // namespace

void InfoButton::ApplicationBind() {
    auto* button = Q<toolkit::Button>(ButtonClass);
    if (!button) {
        const auto made = std::make_shared<toolkit::Button>();
        made->SetName(ButtonClass);
        made->AddClass("invisible-button");
        made->AddClass(ButtonClass);
        Add(made);
        button = made.get();
    }
    _press.SetTarget(button);
}

void InfoButton::SetStyle(ButtonStyle style) {
    static const std::map<ButtonStyle, std::string> classes = {
        {ButtonStyle::STYLED_1, "style_1"},
        {ButtonStyle::STYLED_2, "style_2"},
        {ButtonStyle::REGULAR, "style_3"},
        {ButtonStyle::REGULAR_SMALL, "style_4"}};
    SwapInClassList(*this, style, classes);
}

void InfoButton::SetTooltipData(const std::string& tooltipId, const std::string& title,
                                const std::string& description, UIPosition position) {
    Explain(_tooltip, *this, tooltipId, title, description, position);
}

void InfoButton::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("style", &InfoButton::SetStyle);
}

void ButtonIconRound::SetButtonStyle(ButtonIconRoundStyle style) {
    static const std::map<ButtonIconRoundStyle, std::string> classes = {
        {ButtonIconRoundStyle::INFO, "button-icon-round--info"},
        {ButtonIconRoundStyle::INSPECT, "button-icon-round--inspect"}};
    SwapInClassList(*this, style, classes);
}

void ButtonIconRound::SetButtonSize(ButtonIconRoundSize size) {
    static const std::map<ButtonIconRoundSize, std::string> classes = {
        {ButtonIconRoundSize::LARGE, "button-icon-round--large"},
        {ButtonIconRoundSize::MEDIUM, "button-icon-round--medium"},
        {ButtonIconRoundSize::SMALL, "button-icon-round--small"}};
    SwapInClassList(*this, size, classes);
}

void ButtonIconRound::SetTooltipData(const std::string& tooltipId, const std::string& title,
                                     const std::string& description, UIPosition position) {
    Explain(_tooltip, *this, tooltipId, title, description, position);
}

void ButtonIconRound::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithSubscriptions::DeclareAttributes(attributes);
    attributes.Add("button-style", &ButtonIconRound::SetButtonStyle);
    attributes.Add("button-size", &ButtonIconRound::SetButtonSize);
}

}  // namespace ui
