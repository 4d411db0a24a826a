#include "ui/widgets/menus/ContextMenu.h"

#include "toolkit/controls/Label.h"
#include "toolkit/core/Attributes.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

namespace {
constexpr PressLook Look{.DownSound = AudioEvents::Select, .DisabledSound = AudioEvents::NonActive};
}

ContextMenuButtonItem::ContextMenuButtonItem() : ButtonOfParts("button", Look) {
    SetStyle(ContextButtonStyle::PRIMARY);
}

void ContextMenuButtonItem::Bind() {
    ButtonOfParts::Bind();
    SetLabel(_text);
}

void ContextMenuButtonItem::SetData(ContextButtonStyle style, const std::string& label,
                                    PressHandler::Callback callback, const std::string& id) {
    SetStyle(style);
    SetLabel(label);
    SetCallback(std::move(callback));
    Id = id;
}

void ContextMenuButtonItem::SetStyle(ContextButtonStyle style) {
    static const std::map<ContextButtonStyle, std::string> classes = {
        {ContextButtonStyle::PRIMARY, "primary"},
        {ContextButtonStyle::SECONDARY, "secondary"},
        {ContextButtonStyle::TERTIARY, "tertiary"}};
    SwapInClassList(*this, style, classes);
}

void ContextMenuButtonItem::SetLabel(const std::string& text) {
    _text = text;
    WriteText(*this, "button-label", text);
}

void ContextMenuButtonItem::SetIsEnabled(bool enabled) {
    Press.IsEnabled = enabled;
    EnableClass("disabled", !enabled);
}

void ContextMenuButtonItem::DeclareAttributes(toolkit::Attributes& attributes) const {
    ButtonOfParts::DeclareAttributes(attributes);
    attributes.Add("button-style", &ContextMenuButtonItem::SetStyle);
    attributes.Add("text", &ContextMenuButtonItem::SetLabel);
    attributes.Add("is-enabled", &ContextMenuButtonItem::SetIsEnabled);
}

}  // namespace ui
