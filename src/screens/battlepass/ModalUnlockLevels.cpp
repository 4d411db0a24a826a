/*
 * Lets the player pick a number of battle pass levels and passes the purchase to a callback.
 * `ButtonsFor` turns store prices into buttons that show the cost of one level. Each change of the
 * amount then rewrites the goal level, multiplies the costs on the buttons and starts a balance
 * check that enables or disables them. The check's answers are matched to the buttons by position,
 * so both lists must keep the same order.
 */
#include "screens/battlepass/ModalUnlockLevels.h"

#include "economy/brokerage/BrokerageManager.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "engine/device/Log.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using economy::BrokerageManager;
using Price = economy::GamestoreManager::PricePtr;

namespace {

economy::BrokerageListPtr CostOf(const Price& price) {
    using List = economy::BrokerageListAsset;
    // The pointer refers to the message inside the price but shares ownership of the whole price,
    // so the message stays valid for as long as the pointer is held.
    return std::make_shared<const List>(
        std::shared_ptr<const List::Message>(price, &price->buy_price()));
}

/// Whether the player can pay each of the prices that many times.
base::Task<std::vector<bool>> CanPay(std::vector<Price> prices, int32_t amount) {
    std::vector<bool> can;
    auto* const brokerage = GameUIManager::ManagerOfType<BrokerageManager>();
    for (const Price& price : prices) {
        BrokerageManager::TakeResult result;
        if (brokerage) result = co_await brokerage->CanTake(CostOf(price), true);
        // The request covers one level, so the amount is multiplied in here: 100 requested for 3
        // levels needs a balance of 300. An empty list of balances, like a missing balance, counts
        // as payable.
        can.push_back(std::ranges::all_of(result.Balances, [amount](const auto& balance) {
            return !balance || balance->Balance >= balance->Requested * amount;
        }));
    }
    co_return can;
}

}  // namespace

ModalUnlockLevelsScreenData::ModalUnlockLevelsScreenData() {
    Title = BattlePassStrings::UnlockLevelsTitleText;
    Description = BattlePassStrings::UnlockLevelsDescText;
    HasPurchaseLimit = true;
}

base::Task<PricingButtons> ModalUnlockLevels::ButtonsFor(std::vector<Price> prices) {
    PricingButtons buttons;
    auto* const presentations =
        GameUIManager::ManagerOfType<economy::BrokeragePresentationManager>();
    if (!presentations) co_return buttons;
    for (const Price& price : prices) {
        // The `try` sits inside the loop so that a price that fails loses only its own button.
        try {
            const auto shown = co_await presentations->ConvertToPresentation(CostOf(price));
            if (!shown || shown->empty()) continue;
            buttons.push_back(
                {.Label = BattlePassStrings::BuyText,
                 .CostData = CostData{StringUtils::FormatNumber(shown->front()->Quantity),
                                      shown->front()->Icon},
                 .GameStorePrice = price});
        } catch (...) {
            engine::Log::Exception(std::current_exception(), "Showing the price of a level");
        }
    }
    co_return buttons;
}

void ModalUnlockLevels::OnInit() {
    ModalPurchaseConfirmation::OnInit();
    // The goal starts at one level, before the selector has been moved: from level 5 the label
    // shows 6.
    ShowGoal(1);
}

void ModalUnlockLevels::ShowGoal(int32_t amount) {
    if (const auto* const data = LevelsData()) {
        WriteText(*this, "purchase-modal__callout-label",
                  StringUtils::Format(BattlePassStrings::UnlockLevelsAdvanceText,
                                      data->StartingLevel + amount));
    }
}

void ModalUnlockLevels::Buy(const PricingButtonData& button, int32_t amount) {
    const auto* const data = LevelsData();
    if (data && data->GameStorePurchaseCallback) {
        data->GameStorePurchaseCallback(button.GameStorePrice, amount);
    }
}

void ModalUnlockLevels::OnSelectorAmountUpdated(int step) {
    ModalPurchaseConfirmation::OnSelectorAmountUpdated(step);
    const int32_t amount = Amount();
    ShowGoal(amount);
    if (Element* const goal = Q("purchase-modal__callout-label")) {
        _animGoal.Begin()->Insert(0, MarbolenTween::ScaleFromTo(*goal, 0.15f, 1.08f, 1));
    }
    std::vector<Price> prices;
    for (const PriceButton& button : PriceButtons()) {
        // The price is recorded before the `continue`, so a button without cost entries still
        // takes up its index in the answers.
        const Price& price = prices.emplace_back(button.Data.GameStorePrice);
        const auto cost = CostOf(price)->BrokerageEntries();
        if (cost.empty()) continue;
        // This starts from the cost of one level, not from the number shown, so repeated changes
        // don't compound.
        button.Shown->SetCost(
            CostData{StringUtils::FormatNumber(economy::WholeQuantity(cost.front()->Q()) * amount),
                     button.Data.CostData->Icon});
    }
    // The prices are moved into the coroutine, since the local vector is gone when this method
    // returns.
    base::FireAndForget<std::vector<bool>>(
        CanPay(std::move(prices), amount), {},
        WhileLatest(*this, _balances, [this](const std::vector<bool>& can) {
            for (size_t i = 0; i < can.size(); ++i) {
                PriceButtons()[i].Shown->SetIsEnabled(can[i]);
            }
        }));
}

}  // namespace ui
