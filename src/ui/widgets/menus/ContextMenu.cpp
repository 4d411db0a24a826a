/*
 * Opens a menu at a tapped position, keeps it within the safe area, and closes it after an action
 * or a tap on the scrim. Open wraps the actions of the buttons, hands the buttons to the
 * ContextMenu element and places it; the geometry event that Bind subscribes to places it again
 * once its size is known. The handlers and the wrapped actions refer to the popup, so it has to
 * outlive them. ContextMenuButtonItem is a separate button that keeps its own text.
 */
#include "ui/widgets/menus/ContextMenu.h"

#include <algorithm>

#include "toolkit/controls/Label.h"
#include "toolkit/core/Attributes.h"
#include "toolkit/core/Panel.h"
#include "ui/foundation/elements/SafeArea.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

namespace {
constexpr PressLook Look{.DownSound = AudioEvents::Select, .DisabledSound = AudioEvents::NonActive};
}

void ContextMenuPopup::Bind(base::DisposableCollection& subs) {
    Close();
    subs.Add(MustQ(_screen, "context-scrim").On<toolkit::PointerUpEvent>([this](auto& up) {
        up.StopPropagation();
        Close();
    }));
    subs.Add(MustQ(_screen, "context-menu").On<toolkit::GeometryEvent>([this](auto&) { Place(); }));
}

void ContextMenuPopup::Open(toolkit::Vector2 position, const StandardButtons& buttons) {
    for (const auto& button : buttons) {
        button->OnClick = [this, act = std::move(button->OnClick)](BaseButtonData& data) {
            // The action may drop the last other reference to the screen, which Close still needs.
            const auto hold = _screen.shared_from_this();
            act(data);
            Close();
        };
    }
    const auto data = std::make_shared<ContextMenuData>();
    data->SetButtons(toolkit::MakeItems(buttons));
    MustQFromInstance<ContextMenu>(_screen, "context-menu").SetDataSource(data);
    _position = position;
    Place();
    ui::Show(_screen.Q("context-menu"));
    ui::Show(_screen.Q("context-scrim"));
    PlayAudioEvent(AudioEvents::Click);
}

void ContextMenuPopup::Close() {
    ui::Hide(_screen.Q("context-menu"));
    ui::Hide(_screen.Q("context-scrim"));
}

void ContextMenuPopup::Place() {
    toolkit::Element& menu = *_screen.Q("context-menu");
    // The position is kept in panel coordinates, while left and top count from the parent.
    const toolkit::Vector2 place = menu.Parent()->PanelToLocal(_position);
    const toolkit::Rect room = menu.Parent()->Layout(), size = menu.Layout();
    const SafeAreaRectOffset safe = SafeAreaHandler::GetSafeArea(*menu.GetPanel());
    const float right = room.width - safe.Right - size.width;
    const float bottom = room.height - safe.Bottom - size.height;
    // With a room of 1000, safe offsets of 40 and a menu of 300, `right` is 660, so a tap at 800
    // gives 660 and one at 10 gives 40. For a menu of 950, `right` is 10; the max raises it to 40,
    // since std::clamp needs an upper bound that isn't below the lower one.
    menu.InlineStyle().SetLeft(std::clamp(place.x, safe.Left, std::max(safe.Left, right)));
    menu.InlineStyle().SetTop(std::clamp(place.y, safe.Top, std::max(safe.Top, bottom)));
}

ContextMenuButtonItem::ContextMenuButtonItem() : ButtonOfParts("button", Look) {
    SetStyle(ContextButtonStyle::PRIMARY);
}

void ContextMenuButtonItem::Bind() {
    ButtonOfParts::Bind();
    // The text may have been set before the label was there.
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
