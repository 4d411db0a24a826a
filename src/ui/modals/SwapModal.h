#pragma once

#include "ui/modals/ModalBase.h"

namespace ui {

/// Base class of modals that compare an item with its replacement. Derived classes fill
/// "swap-modal__left-container" and "swap-modal__right-container", either of which may be missing.
class SwapModal : public ModalBase {
protected:
    Element* LeftContainer() { return Q("swap-modal__left-container"); }
    Element* RightContainer() { return Q("swap-modal__right-container"); }
};

}  // namespace ui
