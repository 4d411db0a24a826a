#pragma once

#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

/// The round button that closes a modal: "close-button" with the cross "x" inside, and the button
/// "btn-close" on top.
class ModalCloseButton : public ButtonOfParts {
public:
    ModalCloseButton();

    /// Switches between the normal and the alternative look.
    void SetAlt(bool alt) { EnableClass("alt", alt); }

protected:
    void AddShowTweens(engine::Sequence& sequence, float delay) override;
    void AddHideTweens(engine::Sequence& sequence, float delay) override;
};

}  // namespace ui
