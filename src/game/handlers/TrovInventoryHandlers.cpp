/*
 * Carries out the UI's requests to use, sell, equip and upgrade items by awaiting the manager in
 * charge. Errors aren't handled here but leave through the returned task. Using a single item and
 * selling are followed by a ledger message with the outcome, while using several items at once is
 * not.
 */
#include <algorithm>

#include "economy/gamestore/GamestoreManager.h"
#include "economy/inventory/InventoryManager.h"
#include "game/client/ZEK.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/UIMessageOperator.h"
#include "google/protobuf/struct.pb.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersManager.h"
#include "missions/state/MissionManager.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/HeroMessages.h"

namespace game {
namespace {

using economy::GamestoreManager, economy::InventoryManager, heroes::CharactersManager;

base::Task<> OnUseItem(ui::TrovUseInventoryItemMessage message) {
    const auto result =
        co_await ManagerOf<InventoryManager>().UseItem(message.ItemID, message.Quantity);
    co_await UIMessageOperator::Process(ui::TrovTransactionLedgerMessage(result));
}

/// Uses the items one after the other. Stops at the first error.
base::Task<> Use(std::vector<ui::TrovUseInventoryItemMessage> items) {
    // With three items and an error at the second, the first stays used and the third isn't tried.
    for (const auto& item : items) {
        std::optional<google::protobuf::Struct> data;
        // Copied, because the call below moves the data away and the item itself is const.
        if (item.Context) data = *item.Context;
        co_await ManagerOf<InventoryManager>().UseItem(item.ItemID, item.Quantity, std::move(data));
    }
}

base::Task<> OnUseItems(ui::TrovMultiUseInventoryItemMessage message) { return Use(message.Items); }

base::Task<> OnUseItemsForMission(ui::TrovMissionMultiUseInventoryItemMessage message) {
    // Kept as a task instead of being awaited directly, so that an error doesn't end the function
    // before the refresh.
    const auto used = Use(message.Items);
    co_await used.Ended();
    // Refresh the mission even after an error, because some of the items may have been used.
    const auto refreshed = ManagerOf<missions::MissionManager>().RefreshMission(message.MissionID);
    co_await refreshed.Ended();
    // Errors are passed on only now. If both steps failed, the sender gets the error from using
    // the items, not the one from the refresh.
    used.Get();
    refreshed.Get();
}

/// Returns how many of the items the player still has.
int64_t CountOf(const ui::InventoryUnit& unit) {
    if (unit.BrokerType == heroes::GearsManager::GearBrokerType) {
        // An id stands for a single piece of gear, so the comparison gives a count of 1 or 0.
        return ManagerOf<heroes::GearsManager>().TryGetGear(unit.ModelId) != nullptr;
    }
    const auto item = ManagerOf<InventoryManager>().GetItem(unit.ModelId);
    return item ? item->Quantity() : 0;
}

base::Task<> OnSellItems(ui::TrovSellInventoryItemsMessage message) {
    // Taken once, so that all lines of the sale are based on the same prices.
    const auto prices = co_await base::FirstAsync(ManagerOf<GamestoreManager>().Pricings());
    std::vector<GamestoreManager::PriceQuantity> lines;
    for (const auto& [unit, selected] : message.ItemsToSell) {
        // The player may have fewer items by now than when they were selected. With 5 selected and
        // 3 left, 3 are sold. Gear that is already gone gives 0 and is skipped, as is a unit
        // without a price.
        const auto amount = std::min<int64_t>(selected, CountOf(unit));
        const auto price = ui::SellPriceOf(unit, prices);
        if (amount < 1 || !price) continue;
        lines.push_back(GamestoreManager::NewPriceQuantity(
            price->i_d(), static_cast<double>(amount), unit.PriceContext));
    }
    // Having nothing left to sell isn't an error. The store isn't called and no ledger message
    // follows.
    if (lines.empty()) co_return;
    // Call the manager directly instead of sending another message, so that errors reach the
    // sender.
    const auto result = co_await ManagerOf<GamestoreManager>().Sell(std::move(lines));
    co_await UIMessageOperator::Process(
        ui::TrovTransactionLedgerMessage(result ? result->Gives() : nullptr));
}

base::Task<> OnEquipGear(ui::TrovGearEquipMessage message) {
    co_await ManagerOf<CharactersManager>().EquipGear(message.CharacterId, message.GearId,
                                                      message.SocketId, message.PayBindCost);
    // Reached only if the gear was equipped, because an error leaves the function at the
    // `co_await`. Unequipping works the same way.
    if (message.Callback) message.Callback();
}

base::Task<> OnUnequipGear(ui::TrovGearUnequipMessage message) {
    co_await ManagerOf<CharactersManager>().UnequipGear(message.CharacterId, message.GearId);
    if (message.Callback) message.Callback();
}

base::Task<> OnUpgradeGear(ui::TrovGearUpgradeMessage message) {
    co_await ManagerOf<heroes::GearsManager>().UseXPItems(
        message.GearID, message.ConsumedItems, message.ExpectedLevel, message.ExpectedXP);
}

}  // namespace

void TrovInventoryHandlers(Operator& registry) {
    registry.On<ui::TrovUseInventoryItemMessage>(OnUseItem);
    registry.On<ui::TrovMultiUseInventoryItemMessage>(OnUseItems);
    registry.On<ui::TrovMissionMultiUseInventoryItemMessage>(OnUseItemsForMission);
    registry.On<ui::TrovSellInventoryItemsMessage>(OnSellItems);
    registry.On<ui::TrovGearEquipMessage>(OnEquipGear);
    registry.On<ui::TrovGearUnequipMessage>(OnUnequipGear);
    registry.On<ui::TrovGearUpgradeMessage>(OnUpgradeGear);
}

}  // namespace game
