/*
 * Fills a modal from its data in one of two variants, depending on whether the rewards went to the
 * inbox, and reports its end through one of two callbacks. `Redirect` sets a flag and closes the
 * modal; when the closing animation has ended, `OnCloseAnimationComplete` reads the flag to choose
 * the callback. Both overrides run the base class first, which clears old buttons in one and
 * removes the overlay in the other.
 */
#include "ui/modals/InventoryFullModal.h"

#include "engagement/links/LinkRoutingManager.h"
#include "toolkit/controls/Label.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/ModalCloseButton.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/items/RewardCard.h"

namespace ui {

InventoryFullModalData::InventoryFullModalData(InventoryOverflowType type,
                                               economy::PresentationEntries overflow)
    : ModalType(type), OverflowRewards(std::move(overflow)) {
    Title = InventoryStrings::OverflowModalTitle;
}

void InventoryFullModal::OnInit() {
    ModalBase::OnInit();
    // The modal may be shown again, and a redirect from the last time must not choose the callback
    // this time.
    _isRedirected = false;
    const auto data = std::dynamic_pointer_cast<const InventoryFullModalData>(Data());
    if (!data) return;
    const bool isInInbox = data->ModalType == InventoryOverflowType::OverflowWithWarning;
    SetDescription(isInInbox ? InventoryStrings::OverflowModalDescription
                             : InventoryStrings::OverflowModalNoSpaceDescription);
    SetVisible(ButtonClose, isInInbox);
    auto* const warning = Q<toolkit::Label>("modal-warning");
    if (warning) warning->SetText(InventoryStrings::OverflowModalWarning);
    SetVisible(warning, isInInbox);
    // Without room in the inbox the list is empty, which still clears cards left from an earlier
    // showing.
    ShowRewards(Q("reward__item-list"),
                isInInbox ? data->OverflowRewards : economy::PresentationEntries());
    if (!Buttons) return;
    const auto viewInventory = [this] { Redirect("inventory"); };
    using Style = StandardButtonStyle;
    if (isInInbox) {
        Buttons->AddButton(Style::Secondary, InventoryStrings::ViewInventory, viewInventory);
        Buttons->AddButton(Style::Primary, InventoryStrings::GoToInbox,
                           [this] { Redirect("inbox"); });
    } else {
        Buttons->AddButton(Style::Secondary, InventoryStrings::Cancel, [this] { Close(); });
        Buttons->AddButton(Style::Primary, InventoryStrings::ViewInventory, viewInventory);
    }
}

void InventoryFullModal::Redirect(const std::string& link) {
    // Must be set before `Close`, because the flag is read when the closing animation ends.
    _isRedirected = true;
    Close();
    // Return home first, because other screens may be open, such as the result of a fight.
    auto* const screens = ScreenManager::Instance();
    const std::string home = "HomeMenuScreen";
    if (screens && screens->StackContains(home)) screens->ClearToScreen(home);
    using engagement::LinkRoutingManager;
    // Comes last, so that clearing the stack can't remove a screen that the link has opened.
    if (LinkRoutingManager::IsInitialized()) LinkRoutingManager::Instance().ProcessOrKeep(link);
}

void InventoryFullModal::OnCloseAnimationComplete() {
    ModalBase::OnCloseAnimationComplete();
    const auto data = std::dynamic_pointer_cast<const InventoryFullModalData>(Data());
    if (!data) return;
    // After "inbox" or "inventory" the flag is set and `OnModalRedirect` is chosen; after the
    // cancel button it is still false, which chooses `OnModalClosed`. Either may be empty.
    const auto& closed = _isRedirected ? data->OnModalRedirect : data->OnModalClosed;
    if (closed) closed();
}

}  // namespace ui
