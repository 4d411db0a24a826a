#pragma once

#include "base/DisposableCollection.h"
#include "ui/widgets/base/TrovVisualElement.h"
#include "ui/widgets/buttons/ButtonData.h"
#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

/// The actions of a context menu, with a `StandardButtonData` for each button.
class ContextMenuData : public VisualElementData {
    UI_PROP(toolkit::ItemsPtr, Buttons)
};

/// Its document binds an item view to the buttons.
class ContextMenu : public VisualElementWithEditorConfigSwitch<ContextMenuData> {};

/// A `ContextMenu` that opens where the player has tapped, within the panel. The document of the
/// screen must contain it as "context-menu", and below that "context-scrim", which covers
/// everything else. A tap on the scrim closes the menu, as does each of its buttons.
class ContextMenuPopup {
public:
    explicit ContextMenuPopup(toolkit::Element& screen) : _screen(screen) {}

    /// Closes the menu and connects its events. Must be called when the screen is bound.
    void Bind(base::DisposableCollection& subs);
    /// `position` is in panel coordinates.
    void Open(toolkit::Vector2 position, const StandardButtons& buttons);
    void Close();

private:
    void Place();

    toolkit::Element& _screen;
    toolkit::Vector2 _position;
};

enum class ContextButtonStyle : int32_t { PRIMARY, SECONDARY, TERTIARY };
ENUM_NAMES(ContextButtonStyle, PRIMARY, SECONDARY, TERTIARY)

/// A plain text button: the label "button-label" with the button "button" on top.
class ContextMenuButtonItem : public ButtonOfParts {
public:
    ContextMenuButtonItem();

    std::string Id;

    void SetData(ContextButtonStyle style, const std::string& label,
                 PressHandler::Callback callback, const std::string& id);
    void SetStyle(ContextButtonStyle style);
    void SetLabel(const std::string& text);
    bool IsEnabled() const { return Press.IsEnabled; }
    void SetIsEnabled(bool enabled);
    void SetCallback(PressHandler::Callback callback) { ButtonCallback = std::move(callback); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;

private:
    std::string _text;
};

}  // namespace ui
