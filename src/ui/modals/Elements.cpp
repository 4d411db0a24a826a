/*
 * Registers the element types of the dialogs, including the base types that other dialogs build
 * on, in one call on the given registry.
 */
#include "ui/modals/Elements.h"

#include "toolkit/controls/Documents.h"
#include "ui/modals/ChangeNameModal.h"
#include "ui/modals/GameStatsModal.h"
#include "ui/modals/HeroInspectDetailRowA.h"
#include "ui/modals/InventoryFullModal.h"
#include "ui/modals/ModalItemConfirmation.h"
#include "ui/modals/NewBundleModal.h"
#include "ui/modals/ProcessingModal.h"
#include "ui/modals/RebindModal.h"
#include "ui/modals/SalvageRuneModal.h"
#include "ui/modals/SimpleDialog.h"
#include "ui/modals/SubmitTicketModal.h"
#include "ui/modals/TrovBasicModal.h"

namespace ui {

void RegisterModalElements(toolkit::ElementRegistry& registry) {
    // `ModalBase`, `ModalConfirmation`, `ModalTextInput` and `BindingStats` come with the headers
    // of other types. They need entries here like the rest.
    registry.Add<BindingStats, ChangeNameModal, GameStatsModal, HeroInspectDetailRowA,
                 InventoryFullModal, ModalBase, ModalConfirmation, ModalItemConfirmation,
                 ModalTextInput, NewBundleModal, ProcessingModal, RebindModal, SalvageRuneModal,
                 SimpleDialog, SubmitTicketModal, TrovBasicModal>();
}

}  // namespace ui
