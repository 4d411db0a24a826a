#pragma once

#include "ui/modals/ModalBase.h"

namespace ui {

/// The base of modals that show one thing and what would take its place. Those who derive fill
/// "swap-modal__left-container" and "swap-modal__right-container", either of which may be missing.
class SwapModal : public ModalBase {
protected:
    Element* LeftContainer() { return Q("swap-modal__left-container"); }
    Element* RightContainer() { return Q("swap-modal__right-container"); }
};

}  // namespace ui
