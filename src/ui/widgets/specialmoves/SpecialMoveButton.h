#pragma once

#include "ui/widgets/buttons/AnimatedButtonBase.h"
#include "ui/widgets/specialmoves/SpecialMoveWidget.h"

namespace ui {

enum class SpecialMoveButtonState : int32_t { Normal, Empty, Add };
ENUM_NAMES(SpecialMoveButtonState, Normal, Empty, Add)

enum class SpecialMoveStatus : int32_t { Empty, Checked, Locked };
ENUM_NAMES(SpecialMoveStatus, Empty, Checked, Locked)

/// A button for a special move: one of a list, or the content of a slot, which may be empty. Its
/// status box shows whether the move is selected or can't be selected.
class SpecialMoveButton : public SpecialMoveWidget<AnimatedButtonBase> {
public:
    void SetState(SpecialMoveButtonState state);
    void SetSelected(bool selected) { EnableClass("special-move-button--selected", selected); }
    void SetHasStatusBox(bool has) { EnableClass("special-move-button--has-status-box", has); }
    void SetStatus(SpecialMoveStatus status);
    void SetNotification(bool hasNotification);
    void ClearNotification() { SetNotification(false); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// A special move on a card of its own, for players who don't have it yet.
class SpecialMovePreviewButton : public SpecialMoveWidget<TrovVisualElement> {
private:
    PressHandler _press;

public:
    SpecialMovePreviewButton();

    PressHandler::Callback& SelectedCallback = _press.OnClick;

    /// Whether the move can only be won in one place.
    void SetExclusiveBackground(bool isExclusive) {
        EnableClass("special-move-preview-button--exclusive", isExclusive);
    }
    void SetNotification(bool hasNotification);
    void ClearNotification() { SetNotification(false); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override { _press.SetTarget(this); }
};

}  // namespace ui
