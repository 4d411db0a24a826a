#pragma once

#include "ui/modals/ModalConfirmation.h"

namespace ui {

struct PvPSearchModalData : ModalConfirmationScreenData {
    PvPSearchModalData();
};

/// Shown over the hub while the server looks for an opponent. The player can only cancel the
/// search.
class PvPSearchModal : public ModalConfirmation {
protected:
    void OnInit() override;
};

}  // namespace ui
