/*
 * Fills the purchase dialog and keeps the prices on its buttons in step with the chosen amount.
 * `OnInit` wires the selector, then passes the screen data through the same setters that the
 * document's attributes use. Steps from the selector and from the Max button meet in
 * `OnSelectorAmountUpdated`, which recalculates the costs of the buttons remembered in `_prices`.
 * A pressed button reads the amount at that moment, runs `Buy` and closes the modal. The item is
 * first shown as a plain picture, which a card may replace once it has loaded.
 */
#include "screens/store/ModalPurchaseConfirmation.h"

#include "screens/store/StoreItem.h"
#include "screens/store/StoreListItem.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"
#include "ui/widgets/brokerage/BrokerageItemCard.h"
#include "ui/widgets/buttons/ShapeButtons.h"
#include "ui/widgets/inputs/Selector.h"

namespace ui {

namespace {

// The upper end of the selector if the offer has no limit.
constexpr int MostAtOnce = 1000;

}  // namespace

void ModalPurchaseConfirmation::OnInit() {
    ModalBase::OnInit();
    WriteText(*this, "purchase-modal__available-label", StoreStrings::Limit);
    WriteText(*this, "purchase-modal__owned-label", InventoryStrings::Owned);
    WriteText(*this, "purchase-modal__saved-label", StoreStrings::OfferSaved);
    MustQ<MinMaxSelector>(*this).SelectorButtonCallback = [this](int step) {
        OnSelectorAmountUpdated(step);
    };
    auto& max = MustQFromInstance<SelectorButton>(*this, "purchase-modal__max-button");
    max.SetLabel(CommonStrings::Max);
    max.ButtonCallback = [this] {
        // The callback takes a step, not a target: with 5 available and 2 chosen, it gets 3. At
        // the maximum, or with the -1 of an unlimited offer, nothing happens.
        if (_availableCount > Amount()) OnSelectorAmountUpdated(_availableCount - Amount());
    };

    const auto data = std::dynamic_pointer_cast<PurchaseData>(Data());
    if (!data) return;
    SetOwnedCount(data->OwnedCount);
    SetAvailableCount(data->AvailableCount);
    SetCanPurchaseMultiple(data->CanPurchaseMultiple);
    SetHasPurchaseLimit(data->HasPurchaseLimit);
    SetIsSaved(data->IsSaved);
    AddButtons(data->ButtonData);
    ShowItem(*data);
}

// The callback holds a copy of the button's data but asks for the amount only when pressed.
// Buttons without a cost are shown but not remembered, as they have no price to update.
void ModalPurchaseConfirmation::AddButtons(const PricingButtons& buttons) {
    _prices.clear();
    if (!Buttons) return;
    for (const PricingButtonData& button : buttons) {
        auto* const shown = AddPricingButton(*Buttons, button, [this, button] {
            Buy(button, Amount());
            Close();
        });
        if (button.CostData) _prices.push_back({button, shown->GetOrCreateData()});
    }
}

// A button's own callback takes precedence and isn't told the amount. Otherwise the callback of
// the screen data gets the amount and the button's pricing.
void ModalPurchaseConfirmation::Buy(const PricingButtonData& button, int32_t amount) {
    const auto data = std::dynamic_pointer_cast<PurchaseData>(Data());
    if (button.Callback) {
        button.Callback();
    } else if (data && data->StorePurchaseCallback) {
        data->StorePurchaseCallback(amount, button.OfferPricing);
    }
}

// The selector only counts if several can be bought at once; otherwise the amount is 1.
int32_t ModalPurchaseConfirmation::Amount() {
    return _canPurchaseMultiple ? Q<MinMaxSelector>()->Amount() : 1;
}

void ModalPurchaseConfirmation::OnSelectorAmountUpdated(int step) {
    auto& selector = MustQ<MinMaxSelector>(*this);
    // Stepping down from 1 would give 0 and is ignored. The upper end isn't checked here, since
    // `ResetSelector` has passed it to the selector.
    if (selector.Amount() + step > 0) selector.UpdateAmount(step);
    for (const PriceButton& button : _prices) {
        if (!button.Data.OfferPricing) continue;
        const auto cost =
            StoreListItemFactory::CreateCostData(*button.Data.OfferPricing, selector.Amount());
        // `Shown` is the data behind the visible button, so the button needn't be rebuilt. If no
        // cost can be made for the amount, the previous one stays.
        if (cost) button.Shown->SetCost(cost->Cost);
    }
}

// Runs after a change of either the count or the permission to buy several, so the two can be set
// in any order. A count of 5 gives the range 1 to 5; -1 gives 1 to 1000 and hides the Max button,
// as there is no limit to jump to.
void ModalPurchaseConfirmation::ResetSelector() {
    if (!_canPurchaseMultiple) return;
    auto& selector = MustQ<MinMaxSelector>(*this);
    selector.SetMin(1);
    selector.SetMax(_availableCount < 0 ? MostAtOnce : _availableCount);
    selector.SetAmount(1);
    SetVisible(Q("purchase-modal__max-button"), _availableCount > 1);
}

void ModalPurchaseConfirmation::SetOwnedCount(int count) {
    WriteText(*this, "purchase-modal__owned-count-label", StringUtils::FormatNumber(count));
}

void ModalPurchaseConfirmation::SetAvailableCount(int count) {
    _availableCount = count;
    if (count > 0) WriteText(*this, "purchase-modal__available-count", std::to_string(count));
    ResetSelector();
}

void ModalPurchaseConfirmation::SetCanPurchaseMultiple(bool can) {
    // Must be set before `ResetSelector`, which does nothing while it is false.
    _canPurchaseMultiple = can;
    ResetSelector();
    MustQ(*this, "purchase-modal__container").EnableClass("purchase-modal--multiple", can);
}

void ModalPurchaseConfirmation::SetHasPurchaseLimit(bool has) {
    MustQ(*this, "purchase-modal__item-container").EnableClass("purchase-modal--has-limit", has);
}

void ModalPurchaseConfirmation::SetIsSaved(bool saved) {
    MustQ(*this, "purchase-modal__container").EnableClass("purchase-modal--is-saved", saved);
}

void ModalPurchaseConfirmation::ShowItem(const PurchaseData& data) {
    auto* const item = TryQFromInstance<StoreItem>(*this, "purchase-modal__store-item");
    if (item) item->SetData(data.AddressableIconName, data.Quantity);
    Element* const slot = Q("purchase-modal__brokerage-slot");
    auto* const card = slot ? slot->Q<BrokerageItemCard>() : nullptr;
    // Start with the picture, which stays if there are no rewards, if the first is a character, or
    // if no card arrives.
    ui::Hide(slot);
    ui::Show(item);
    if (!card || !data.OfferRewards || data.OfferRewards->BrokerageEntries().empty() ||
        StoreUtils::IsCharacterReward(*data.OfferRewards->BrokerageEntries().front())) {
        return;
    }
    base::FireAndForget<BrokerageItemCardDataPtr>(
        CardOf(data.OfferRewards), {},
        WhileLatest(
            *this, _card,
            [slot, card, item, quantity = data.Quantity](const BrokerageItemCardDataPtr& shown) {
                if (!shown) return;
                // Opening details from the card is turned off while it stands in this dialog.
                shown->SuppressDetailsModal = true;
                shown->SetQuantity(quantity);
                card->SetDataSource(shown);
                ui::Hide(item);
                ui::Show(slot);
            }));
}

// Finds the card that stands for the rewards, or null to keep the picture. If the conversion
// yields no cards, the first entry's provider is asked, so the list must not be empty; `ShowItem`
// checks that. The list is taken by value so that it outlives the waits.
base::Task<BrokerageItemCardDataPtr> ModalPurchaseConfirmation::CardOf(
    economy::BrokerageListPtr rewards) {
    auto& manager = BrokerageCardDataManager::Get();
    const auto cards = co_await manager.ConvertToBrokerageItemCardDataAsync(rewards);
    if (cards.size() == 1) co_return cards.front();
    // For a container with several items, its own picture says more than a card.
    if (!cards.empty()) co_return nullptr;
    co_return co_await manager.TryGetProviderCardAsync(rewards->BrokerageEntries().front());
}

void ModalPurchaseConfirmation::DeclareAttributes(toolkit::Attributes& attributes) const {
    ModalBase::DeclareAttributes(attributes);
    attributes.Add("owned-count", &ModalPurchaseConfirmation::SetOwnedCount);
    attributes.Add("available-count", &ModalPurchaseConfirmation::SetAvailableCount);
    attributes.Add("has-purchase-limit", &ModalPurchaseConfirmation::SetHasPurchaseLimit);
    attributes.Add("can-purchase-multiple", &ModalPurchaseConfirmation::SetCanPurchaseMultiple);
    attributes.Add("is-saved", &ModalPurchaseConfirmation::SetIsSaved);
}

}  // namespace ui
