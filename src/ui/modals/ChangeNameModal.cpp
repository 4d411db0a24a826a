/*
 * Runs the dialog for a new name, from typing to the answer of the server. The number of vouchers,
 * the typed text and the last error are the shared state, and `Update` derives the label and the
 * button from them whenever one changes. Confirming either sends the name or, without vouchers,
 * leads to the offer for them. A success closes the dialog and then calls the callback in its
 * data.
 */
#include "ui/modals/ChangeNameModal.h"

#include "base/Text.h"
#include "economy/inventory/InventoryManager.h"
#include "player/services/username/game/v1/username.pb.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/LabelFormat.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

namespace {

// The default covers each value without a text of its own, so codes that are added later read as a
// timeout.
std::string TextOf(SetUsernameMessage::UsernameError error) {
    namespace errors = player::services::username::game::v1;
    switch (error) {
        case errors::USERNAME_ERROR_TOO_SHORT:
            return StringUtils::Format(PlayerProfileStrings::NameErrorTooShort,
                                       ChangeNameModal::MinChars);
        case errors::USERNAME_ERROR_TOO_LONG:
            return StringUtils::Format(PlayerProfileStrings::NameErrorTooLong,
                                       ChangeNameModal::MaxChars);
        case errors::USERNAME_ERROR_INVALID_CHARS:
            return PlayerProfileStrings::NameErrorInvalidChars;
        case errors::USERNAME_ERROR_FILTERED:
            return PlayerProfileStrings::NameErrorRestricted;
        case errors::USERNAME_ERROR_NOT_CHANGED:
            return PlayerProfileStrings::NameErrorNoChange;
        case errors::USERNAME_ERROR_EXHAUSTED:
            return PlayerProfileStrings::NameErrorTaken;
        default:
            return PlayerProfileStrings::NameErrorTimeout;
    }
}

}  // namespace

ScreenDataPtr ChangeNameModal::MakeData() const {
    auto data = std::make_shared<ModalTextInputScreenData>(MaxChars);
    data->Title = StringUtils::ToUpper(std::string(PlayerProfileStrings::ChangeName));
    data->Description =
        StringUtils::Format(PlayerProfileStrings::NameRequirements, MinChars, MaxChars);
    data->ConfirmButtonText = PlayerProfileStrings::Change;
    // Does nothing unless the caller replaces it. `OnChanged` also copes with an empty function.
    data->OnConfirmClicked = [] {};
    return data;
}

void ChangeNameModal::OnInit() {
    Data()->ShowCostsOnButton = true;
    // Nothing from an earlier showing may remain, or the dialog would open with an old error or
    // would never offer vouchers.
    _error.clear();
    _isChanged = false;
    ModalTextInput::OnInit();
    WriteText(*this, "warning-message", PlayerProfileStrings::NameWarning);
}

void ChangeNameModal::OnAttach() {
    ModalTextInput::OnAttach();
    const auto* const inventory = GameUIManager::ManagerOfType<economy::InventoryManager>();
    // Without an inventory the count stays unset, so `Update` keeps the button disabled and
    // doesn't offer vouchers.
    if (!inventory) return;
    AddSubscription(inventory->ObserveItem(TokenId).ObserveOnMainThread().Subscribe(
        [this](const economy::InventoryManager::ItemPtr& vouchers) {
            if (!vouchers) return;
            _vouchers = vouchers->Quantity();
            _voucherIcon = vouchers->Icon();
            Update();
        }));
}

void ChangeNameModal::OnInputTextUpdated(const std::string& text) {
    // Counts characters and not bytes. A text of 12 characters leaves 3; one of 17 gives -2, which
    // marks the counter as exceeded.
    const int left = MaxChars - static_cast<int>(base::CountCharacters(text));
    SetCounter(std::to_string(left), left < 0);
    // An error belongs to the name that was submitted, so any edit removes it and allows another
    // attempt.
    _error.clear();
    Update();
}

void ChangeNameModal::Update() {
    const auto button = ConfirmButton() ? ConfirmButton()->GetOrCreateData() : nullptr;
    // While a change is pending or done, the count can be 0 because the change has used the last
    // voucher.
    const bool mustBuy = _vouchers == 0 && !_isChanged && !(button && button->IsResting());
    // An error from the server takes precedence over the hint about missing vouchers. If neither
    // applies, this is empty and the label shows the description.
    const std::string error =
        !_error.empty() || !mustBuy ? _error : std::string(PlayerProfileStrings::NotEnoughVouchers);
    if (auto* const label = Q<toolkit::Label>("description")) {
        label->SetText(error.empty() ? StringsBase::GetString(Data()->Description) : error);
        label->EnableClass("error", !error.empty());
    }
    if (!button) return;
    // Buying doesn't depend on the typed text, so the button is enabled whatever its length. The
    // cost and the owned count are removed because they belong to the change of name.
    if (mustBuy) {
        button->SetLabelText(PlayerProfileStrings::BuyVouchers);
        button->SetCost(std::nullopt);
        button->SetOwnedLabel("");
        button->SetIsEnabled(true);
        return;
    }
    const size_t length = base::CountCharacters(Text());
    button->SetLabelText(Data()->ConfirmButtonText);
    button->SetCost(CostData{"1", _voucherIcon});
    button->SetOwnedLabel(
        Labeled(PlayerProfileStrings::Owned, std::to_string(_vouchers.value_or(0))));
    // Lengths of 3 and 15 pass, 2 and 16 don't. After an error the unchanged name can be sent only
    // if `_mayTryAgain` is set. An unset count also disables the button.
    button->SetIsEnabled(_vouchers && (_error.empty() || _mayTryAgain) && length >= MinChars &&
                         length <= MaxChars);
}

base::Task<> ChangeNameModal::OnConfirm() {
    if (_vouchers == 0) {
        return GameUIManager::Ask(
            TrovZEKMessageShowNsf(economy::InventoryManager::ItemBrokerType, TokenId, 1));
    }
    using Error = SetUsernameMessage::UsernameError;
    // Both callbacks use `this`, and the answer can arrive after the dialog has gone, so they are
    // bound to its being shown.
    return GameUIManager::Ask(SetUsernameMessage(std::string(base::Trim(Text())),
                                                 WhileShown(*this, [this] { OnChanged(); }),
                                                 WhileShown(*this, [this](Error error) {
                                                     // `Error()` is the zero value of the enum. Only then
                                                     // may the same name be sent again; any other error
                                                     // disables the button until the text changes.
                                                     _mayTryAgain = error == Error();
                                                     _error = TextOf(error);
                                                     Update();
                                                 })));
}

void ChangeNameModal::OnChanged() {
    // The callback is copied first, so that it doesn't depend on the data once the dialog closes.
    const auto changed = Data()->OnConfirmClicked;
    // Set before closing, because the inventory can report the used voucher while the dialog is
    // still visible, and a count of 0 would then show the offer.
    _isChanged = true;
    Close();
    if (changed) changed();
}

}  // namespace ui
