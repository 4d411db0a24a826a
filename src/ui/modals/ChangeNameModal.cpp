#include "ui/modals/ChangeNameModal.h"

#include "base/Text.h"
#include "economy/inventory/InventoryManager.h"
#include "engine/device/Log.h"
#include "player/services/username/game/v1/username.pb.h"
#include "pursuits/username/UsernameManager.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

namespace {

using pursuits::UsernameException;

std::string TextOf(UsernameException::UsernameError error) {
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
    data->OnConfirmClicked = [] {};
    return data;
}

void ChangeNameModal::OnInit() {
    Data()->ShowCostsOnButton = true;
    _isWaiting = false;
    _error.clear();
    ModalTextInput::OnInit();
    if (auto* const label = Q<toolkit::Label>("warning-message")) {
        label->SetText(PlayerProfileStrings::NameWarning);
    }
}

void ChangeNameModal::OnAttach() {
    ModalTextInput::OnAttach();
    const auto* const inventory = GameUIManager::ManagerOfType<economy::InventoryManager>();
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
    const int left = MaxChars - static_cast<int>(base::CountCharacters(text));
    SetCounter(std::to_string(left), left < 0);
    _error.clear();
    Update();
}

void ChangeNameModal::Update() {
    const bool mustBuy = _vouchers == 0 && !_isWaiting;  // else it was the one for this change
    const std::string error =
        !_error.empty() || !mustBuy ? _error : std::string(PlayerProfileStrings::NotEnoughVouchers);
    if (auto* const label = Q<toolkit::Label>("description")) {
        label->SetText(error.empty() ? StringsBase::GetString(Data()->Description) : error);
        label->EnableClass("error", !error.empty());
    }
    if (!ConfirmButton()) return;
    const auto button = ConfirmButton()->GetOrCreateData();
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
    button->SetOwnedLabel(std::string(PlayerProfileStrings::Owned) + ": " +
                          std::to_string(_vouchers.value_or(0)));
    button->SetIsEnabled(_vouchers && !_isWaiting && (_error.empty() || _mayTryAgain) &&
                         length >= MinChars && length <= MaxChars);
}

void ChangeNameModal::OnConfirm() {
    if (_isWaiting) return;
    if (_vouchers == 0) {
        return GameUIManager::SendUIMessage(
            TrovZEKMessageShowNsf(economy::InventoryManager::ItemBrokerType, TokenId, 1));
    }
    base::FireAndForget(ChangeName(std::string(base::Trim(Text()))));
}

base::Task<> ChangeNameModal::ChangeName(std::string name) {
    const auto self = shared_from_this();
    auto* const usernames = GameUIManager::ManagerOfType<pursuits::UsernameManager>();
    if (!usernames) co_return;
    _isWaiting = true;
    Update();
    std::string error;
    try {
        co_await usernames->SetUsernameWithItem(name);
    } catch (const UsernameException& refusal) {
        error = TextOf(refusal.Error);
        _mayTryAgain = false;
    } catch (...) {
        engine::Log::Exception(std::current_exception(), "The change of the name");
        error = PlayerProfileStrings::NameErrorTimeout;
        _mayTryAgain = true;
    }
    if (!error.empty()) {
        _isWaiting = false;
        _error = error;
        Update();
        co_return;
    }
    if (!GetPanel()) co_return;  // it was closed meanwhile
    const auto changed = Data()->OnConfirmClicked;
    if (auto* const screens = ScreenManager::Instance()) screens->CloseOverlay(*this);
    if (changed) changed();
}

}  // namespace ui
