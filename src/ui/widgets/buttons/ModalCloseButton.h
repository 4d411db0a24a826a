#pragma once

#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

/// The round button that closes a modal. Its parts are "close-button", in it the cross "x", and the
/// button "btn-close" over both.
class ModalCloseButton : public ButtonOfParts {
public:
    ModalCloseButton();

    /// Gives the button the other look of the two.
    void SetAlt(bool alt) { EnableClass("alt", alt); }

protected:
    void AddShowTweens(engine::Sequence& sequence, float delay) override;
    void AddHideTweens(engine::Sequence& sequence, float delay) override;
};

}  // namespace ui
