/*
 * Asks for confirmation before a rune is sold and shows what the sale brings. `OnInit` sets up an
 * empty reward list and the buttons, so the dialog works at once; `OnInitAsync` then fetches the
 * prices, converts the matching one into rewards and fills the list. Both take the rune and its
 * callback from the screen data.
 */
#include "ui/modals/SalvageRuneModal.h"

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/gamestore/GamestoreManager.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/gears/GearsUtils.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/items/RewardCard.h"

namespace ui {

SalvageRuneModalScreenData::SalvageRuneModalScreenData(heroes::GearPtr rune,
                                                       std::function<void()> confirmed)
    : Rune(std::move(rune)), OnSalvageConfirmClicked(std::move(confirmed)) {
    // Without a rune, as in the data from `MakeData`, the title is left unset.
    if (Rune) {
        Title = StringUtils::Format(InventoryStrings::SalvageItem, Rune->Now()->Presentable.Name);
    }
    Description = InventoryStrings::SalvageDescription;
    IsInSnapshots = false;  // the rune may have been sold by then
}

void SalvageRuneModal::OnInit() {
    ModalBase::OnInit();
    // Empties the list first, so that a reused modal doesn't show the proceeds of the previous
    // rune while the new ones are loading.
    ShowRewards(Q("salvage-rune-modal__item-list"), {});
    const auto data = std::dynamic_pointer_cast<const SalvageRuneModalScreenData>(Data());
    if (!data || !Buttons) return;
    Buttons->AddButton(StandardButtonStyle::Secondary, Text{"ID_COMMON_BUTTONS_BASE_NOT_NOW"},
                       [this] { Close(); });
    // Holds the data that was current when the button was added, so the callback belongs to the
    // same rune as the button.
    Buttons->AddButton(StandardButtonStyle::Primary, CommonStrings::ConfirmText, [this, data] {
        if (data->OnSalvageConfirmClicked) data->OnSalvageConfirmClicked();
        Close();
    });
}

base::Task<> SalvageRuneModal::OnInitAsync() {
    // Keeps the modal alive across both waits below.
    const auto self = shared_from_this();
    const auto data = std::dynamic_pointer_cast<const SalvageRuneModalScreenData>(Data());
    auto* const store = GameUIManager::ManagerOfType<economy::GamestoreManager>();
    if (!data || !data->Rune || !store) co_return;
    const auto prices = co_await store->GetPrices(heroes::GearsManager::GearBrokerType,
                                                  data->Rune->Now()->TemplateID);
    const std::string id = heroes::GearsUtils::GetGearPriceId(*data->Rune);
    // The prices are requested by template, so the one for this particular rune still has to be
    // picked by its price id.
    const auto price =
        std::ranges::find_if(prices, [&](const auto& price) { return price->i_d() == id; });
    auto* const presentations =
        GameUIManager::ManagerOfType<economy::BrokeragePresentationManager>();
    // If the rune has no sell price, the list stays empty and the buttons keep working.
    if (!presentations || price == prices.end() || !(*price)->has_sell_price()) co_return;
    // Shares ownership of the price entry while pointing at the sell price within it, which stays
    // valid without a copy.
    const std::shared_ptr<const economy::BrokerageListAsset::Message> message(
        *price, &(*price)->sell_price());
    const auto rewards = co_await presentations->ConvertToPresentation(
        economy::BrokerageListPtr(std::make_shared<economy::BrokerageListAsset>(message)),
        heroes::GearsUtils::NewGearContext(data->Rune->ID()));
    // The modal may have been opened for another rune in the meantime.
    if (rewards && Data() == data) ShowRewards(Q("salvage-rune-modal__item-list"), *rewards);
}

}  // namespace ui
