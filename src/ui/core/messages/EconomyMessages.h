#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "economy/brokerage/BrokerageManager.h"
#include "economy/brokerage/ExchangeResult.h"
#include "economy/gamestore/GamestoreManager.h"
#include "economy/offers/Offers.h"
#include "monetization/assets/offers/common/offers.fwd.h"
#include "ui/core/messages/ErrorContexts.h"
#include "ui/core/utils/InventoryUnits.h"
#include "ui/foundation/screens/IUIMessage.h"

namespace google::protobuf {
class Struct;
}

namespace ui {

struct TrovUseInventoryItemMessage : IUIMessage {
    TrovUseInventoryItemMessage(std::string itemId, int64_t quantity,
                                std::shared_ptr<const google::protobuf::Struct> context = {})
        : ItemID(std::move(itemId)), Quantity(quantity), Context(std::move(context)) {}
    std::string ItemID;
    int64_t Quantity;
    std::shared_ptr<const google::protobuf::Struct> Context;
};

/// One after the other.
struct TrovMultiUseInventoryItemMessage : IUIMessage {
    explicit TrovMultiUseInventoryItemMessage(std::vector<TrovUseInventoryItemMessage> items)
        : Items(std::move(items)) {}
    std::vector<TrovUseInventoryItemMessage> Items;
};

struct TrovMissionMultiUseInventoryItemMessage : IUIMessage {
    TrovMissionMultiUseInventoryItemMessage(std::string missionId,
                                            std::vector<TrovUseInventoryItemMessage> items)
        : MissionID(std::move(missionId)), Items(std::move(items)) {}
    std::string MissionID;
    std::vector<TrovUseInventoryItemMessage> Items;
};

/// Sells through the game store. Without `OnSold` the player is shown what came of it.
struct TrovGamestoreSellMessage : IUIMessage {
    using PriceQuantity = economy::GamestoreManager::PriceQuantity;
    using Sold = std::function<void(const economy::ExchangeResultPtr&)>;

    explicit TrovGamestoreSellMessage(std::vector<PriceQuantity> priceQuantities, Sold onSold = {})
        : PriceQuantities(std::move(priceQuantities)), OnSold(std::move(onSold)) {}
    TrovGamestoreSellMessage(std::string priceId, double quantity,
                             const economy::GamestoreManager::PriceContext& context = {},
                             Sold onSold = {})
        : PriceQuantities{economy::GamestoreManager::NewPriceQuantity(std::move(priceId), quantity,
                                                                      context)},
          OnSold(std::move(onSold)) {}
    std::vector<PriceQuantity> PriceQuantities;
    Sold OnSold;
};

/// Sells as much of it as the player still has, all at once, and shows what came of it.
struct TrovSellInventoryItemsMessage : IUIMessage {
    explicit TrovSellInventoryItemsMessage(std::vector<InventoryUnitSelection> itemsToSell)
        : ItemsToSell(std::move(itemsToSell)) {}
    std::vector<InventoryUnitSelection> ItemsToSell;
};

struct TrovZEKPurchaseGameStoreItems : IUIMessage {
    TrovZEKPurchaseGameStoreItems(std::string priceId, double quantity,
                                  std::function<void()> onPurchaseSuccess = {})
        : PriceID(std::move(priceId)),
          Quantity(quantity),
          OnPurchaseSuccess(std::move(onPurchaseSuccess)) {}
    std::string PriceID;
    double Quantity;
    std::function<void()> OnPurchaseSuccess;
    bool ShowLedger = false;
};

/// Buys an offer, in the way that the pricing says, or keeps it for later.
struct TrovOfferMessage : IUIMessage, INsfReplayable {
    enum class OfferType : int32_t { Purchase, SaveForLater, UnsaveForLater };
    using OfferContext = monetization::assets::offers::common::OfferContext;

    TrovOfferMessage(OfferType type, OfferContext context, economy::OfferInstancePtr instance,
                     std::string pricingId, int32_t quantity = 1)
        : Type(type),
          Instance(std::move(instance)),
          PricingId(std::move(pricingId)),
          Context(std::move(context)),
          Quantity(quantity) {}
    OfferType Type;
    economy::OfferInstancePtr Instance;
    std::string PricingId;
    OfferContext Context;
    int32_t Quantity;
    std::function<void(bool)> Callback;  ///< whether that succeeded
};

/// Offers the player what is missing.
struct TrovZEKMessageShowNsf : IUIMessage {
    TrovZEKMessageShowNsf(std::string brokerType, std::string brokerId, double quantityNeeded,
                          std::function<void()> onPurchaseSuccess = {},
                          std::function<void()> onCancel = {})
        : BrokerType(std::move(brokerType)),
          BrokerID(std::move(brokerId)),
          QuantityNeeded(quantityNeeded),
          OnPurchaseSuccess(std::move(onPurchaseSuccess)),
          OnCancel(std::move(onCancel)) {}
    std::string BrokerType;
    std::string BrokerID;
    double QuantityNeeded;
    std::function<void()> OnPurchaseSuccess;
    std::function<void()> OnCancel;
};

/// Whether the player can pay.
struct TrovCheckBrokerageCanTake : IUIMessage {
    TrovCheckBrokerageCanTake(
        economy::BrokerageListPtr costs,
        std::function<void(const economy::BrokerageManager::TakeResult&)> onResult)
        : Costs(std::move(costs)), OnResult(std::move(onResult)) {}
    economy::BrokerageListPtr Costs;
    std::function<void(const economy::BrokerageManager::TakeResult&)> OnResult;
};

/// Shows the player what an exchange gave. None shows nothing.
struct TrovTransactionLedgerMessage : IUIMessage {
    explicit TrovTransactionLedgerMessage(economy::ExchangeResultPtr transaction)
        : Transaction(std::move(transaction)) {}
    economy::ExchangeResultPtr Transaction;
};

struct TrovResolveChoiceMessage : IUIMessage {
    TrovResolveChoiceMessage(std::string choiceId, std::vector<int32_t> selected,
                             std::function<void()> callback)
        : ChoiceID(std::move(choiceId)),
          Selected(std::move(selected)),
          Callback(std::move(callback)) {}
    std::string ChoiceID;
    std::vector<int32_t> Selected;
    std::function<void()> Callback;
};

struct TrovClaimObjectiveMessage : IUIMessage {
    enum class ClaimType : int32_t { Claim, ClaimCategory, ClaimAll };
    explicit TrovClaimObjectiveMessage(ClaimType type, std::string id = {})
        : Type(type), ID(std::move(id)) {}
    ClaimType Type;
    std::string ID;  ///< of the objective or the category
};

/// Claims or buys in the active battle pass. The callback hears whether it succeeded.
struct TrovBattlepassMessage : IUIMessage {
    using OfferContextPtr =
        std::shared_ptr<const monetization::assets::offers::common::OfferContext>;
    enum class BattlepassType : int32_t { ClaimAll, UnlockPremium, UnlockLevels };

    explicit TrovBattlepassMessage(BattlepassType type, std::function<void(bool)> callback = {})
        : Type(type), Callback(std::move(callback)) {}
    const BattlepassType Type;
    std::function<void(bool)> Callback;
    // For levels.
    int32_t Quantity = 0;
    economy::GamestoreManager::PricePtr Price;
    // For the premium track.
    economy::OfferInstancePtr OfferInstance;
    OfferContextPtr OfferContext;
    economy::PricingPtr Pricing;
};

/// Asks for something of the inbox.
struct AbstractBulletinMessage : IUIMessage {
    explicit AbstractBulletinMessage(std::vector<std::string> bulletinIds)
        : BulletinIDs(std::move(bulletinIds)) {}
    std::vector<std::string> BulletinIDs;
};
struct TrovMarkAsReadBulletinMessage : AbstractBulletinMessage {
    using AbstractBulletinMessage::AbstractBulletinMessage;
};
struct TrovClaimBulletinMessage : AbstractBulletinMessage {
    using AbstractBulletinMessage::AbstractBulletinMessage;
};
struct TrovDeleteBulletinMessage : AbstractBulletinMessage {
    using AbstractBulletinMessage::AbstractBulletinMessage;
};

struct TrovPromoCodeMessage : IUIMessage {
    explicit TrovPromoCodeMessage(std::string code, std::function<void()> onSuccess = {})
        : Code(std::move(code)), OnSuccess(std::move(onSuccess)) {}
    std::string Code;
    std::function<void()> OnSuccess;
};

struct TrovSetWishlistMessage : IUIMessage {
    TrovSetWishlistMessage(std::string wishlistId, std::vector<std::string> slots)
        : WishlistID(std::move(wishlistId)), Slots(std::move(slots)) {}
    std::string WishlistID;
    std::vector<std::string> Slots;
};

}  // namespace ui
