#include "ui/widgets/buttons/InfoButton.h"

#include "toolkit/controls/Button.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

namespace {
constexpr const char* ButtonClass = "info-button__button";
}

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
    AddSubscription(button->On<toolkit::PointerUpEvent>([this](auto&) {
        if (const auto callback = _callback) callback();
    }));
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
    const auto data = std::make_shared<TrovTooltipData>();
    data->Title = title;
    data->Description = description;
    data->Position = position;
    _tooltip = nullptr;
    _tooltip = std::make_unique<TooltipDecorator<TrovBasicTooltip>>(*this, tooltipId, data);
}

void InfoButton::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("style", &InfoButton::SetStyle);
}

}  // namespace ui
