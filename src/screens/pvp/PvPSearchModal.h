#pragma once

#include "ui/modals/ModalConfirmation.h"

namespace ui {

struct PvPSearchModalData : ModalConfirmationScreenData {
    PvPSearchModalData();
};

/// Stands over the hub while the server looks for an opponent. All that the player can do is to
/// give up.
class PvPSearchModal : public ModalConfirmation {
protected:
    void OnInit() override;
};

}  // namespace ui
