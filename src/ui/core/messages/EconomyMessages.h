/*
 * Defines the requests that screens send about the player's goods: using, selling, buying and
 * claiming. The messages carry data and do no work themselves; a handler elsewhere reads the
 * fields and reports back through the callbacks, if the message has them. Constructors take
 * strings and lists by value and move them into the fields, so a sender can hand over its own.
 * Callbacks with a default of `{}` are empty unless the sender gives one, and calling an empty
 * `std::function` throws, so they have to be tested first.
 */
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
// A declaration is enough here, because the messages hold the struct only through a shared
// pointer. Code that looks inside it must include the Protobuf header.
class Struct;
}

namespace ui {

// Also serves as the entry type of the two messages below, so each entry there has its own
// quantity and context. The context is null unless given.
struct TrovUseInventoryItemMessage : IUIMessage {
    TrovUseInventoryItemMessage(std::string itemId, int64_t quantity,
                                std::shared_ptr<const google::protobuf::Struct> context = {})
        : ItemID(std::move(itemId)), Quantity(quantity), Context(std::move(context)) {}
    std::string ItemID;
    int64_t Quantity;
    std::shared_ptr<const google::protobuf::Struct> Context;
};

/// Uses the items one after the other.
struct TrovMultiUseInventoryItemMessage : IUIMessage {
    explicit TrovMultiUseInventoryItemMessage(std::vector<TrovUseInventoryItemMessage> items)
        : Items(std::move(items)) {}
    std::vector<TrovUseInventoryItemMessage> Items;
};

// Like `TrovMultiUseInventoryItemMessage`, but the list belongs to one mission, whose id goes with
// it.
struct TrovMissionMultiUseInventoryItemMessage : IUIMessage {
    TrovMissionMultiUseInventoryItemMessage(std::string missionId,
                                            std::vector<TrovUseInventoryItemMessage> items)
        : MissionID(std::move(missionId)), Items(std::move(items)) {}
    std::string MissionID;
    std::vector<TrovUseInventoryItemMessage> Items;
};

/// Sells through the game store. If there is no `OnSold`, the player is shown the result.
struct TrovGamestoreSellMessage : IUIMessage {
    using PriceQuantity = economy::GamestoreManager::PriceQuantity;
    using Sold = std::function<void(const economy::ExchangeResultPtr&)>;

    explicit TrovGamestoreSellMessage(std::vector<PriceQuantity> priceQuantities, Sold onSold = {})
        : PriceQuantities(std::move(priceQuantities)), OnSold(std::move(onSold)) {}
    // Shorthand for a single price: it builds the one `PriceQuantity` itself, so handlers find a
    // list of one and needn't distinguish the two constructors.
    TrovGamestoreSellMessage(std::string priceId, double quantity,
                             const economy::GamestoreManager::PriceContext& context = {},
                             Sold onSold = {})
        : PriceQuantities{economy::GamestoreManager::NewPriceQuantity(std::move(priceId), quantity,
                                                                      context)},
          OnSold(std::move(onSold)) {}
    std::vector<PriceQuantity> PriceQuantities;
    Sold OnSold;
};

/// Sells items in one transaction, at most as many of each as the player still has, and shows the
/// result.
struct TrovSellInventoryItemsMessage : IUIMessage {
    // Stores the selection as given. The limit to what the player still has isn't applied here, so
    // a quantity in the message may be larger than what is sold.
    explicit TrovSellInventoryItemsMessage(std::vector<InventoryUnitSelection> itemsToSell)
        : ItemsToSell(std::move(itemsToSell)) {}
    std::vector<InventoryUnitSelection> ItemsToSell;
};

// Has a callback for success alone, so the sender doesn't learn of a failure through this message.
struct TrovZEKPurchaseGameStoreItems : IUIMessage {
    TrovZEKPurchaseGameStoreItems(std::string priceId, double quantity,
                                  std::function<void()> onPurchaseSuccess = {})
        : PriceID(std::move(priceId)),
          Quantity(quantity),
          OnPurchaseSuccess(std::move(onPurchaseSuccess)) {}
    std::string PriceID;
    double Quantity;
    std::function<void()> OnPurchaseSuccess;
    // Not a constructor parameter: a sender that wants it must set it before sending.
    bool ShowLedger = false;
};

/// Buys an offer at one of its prices, or adds it to or removes it from the saved offers.
struct TrovOfferMessage : IUIMessage, INsfReplayable {
    // The message can be sent a second time after the player has bought missing funds, so a
    // handler should leave its fields intact rather than move them out.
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
    // Empty after construction, as the constructor doesn't take it. Set it before sending to hear
    // the outcome.
    std::function<void(bool)> Callback;  ///< receives whether it succeeded
};

/// Asks the player whether to buy the missing currency or items.
struct TrovZEKMessageShowNsf : IUIMessage {
    // The two callbacks stand for the two answers. A sender that waits for the player should give
    // both, or it won't hear of a refusal.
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

/// Checks whether the player can pay the costs.
struct TrovCheckBrokerageCanTake : IUIMessage {
    TrovCheckBrokerageCanTake(
        economy::BrokerageListPtr costs,
        std::function<void(const economy::BrokerageManager::TakeResult&)> onResult)
        : Costs(std::move(costs)), OnResult(std::move(onResult)) {}
    economy::BrokerageListPtr Costs;
    // Receives the result by reference, so copy what is needed after the call.
    std::function<void(const economy::BrokerageManager::TakeResult&)> OnResult;
};

/// Shows the player the result of a transaction. Null shows nothing.
struct TrovTransactionLedgerMessage : IUIMessage {
    explicit TrovTransactionLedgerMessage(economy::ExchangeResultPtr transaction)
        : Transaction(std::move(transaction)) {}
    economy::ExchangeResultPtr Transaction;
};

// The callback has no default and takes no argument, so it can't tell the sender which outcome
// occurred.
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
    // The id can be left out for `ClaimAll`, which names no single target. `Claim` needs the id of
    // an objective and `ClaimCategory` that of a category.
    explicit TrovClaimObjectiveMessage(ClaimType type, std::string id = {})
        : Type(type), ID(std::move(id)) {}
    ClaimType Type;
    std::string ID;  ///< the id of the objective or category
};

/// Claims the rewards of the active battle pass, or buys its premium track or levels. The callback
/// receives whether it succeeded.
struct TrovBattlepassMessage : IUIMessage {
    using OfferContextPtr =
        std::shared_ptr<const monetization::assets::offers::common::OfferContext>;
    enum class BattlepassType : int32_t { ClaimAll, UnlockPremium, UnlockLevels };

    // Takes only what the three types have in common. The sender then fills the group of fields
    // for its type; for `ClaimAll` there is none.
    explicit TrovBattlepassMessage(BattlepassType type, std::function<void(bool)> callback = {})
        : Type(type), Callback(std::move(callback)) {}
    // Being const, it keeps the type fixed while the other fields are filled in, and it also means
    // that one message can't be assigned to another.
    const BattlepassType Type;
    std::function<void(bool)> Callback;
    // For `UnlockLevels`.
    int32_t Quantity = 0;
    // Goes with `Quantity`, which starts at 0 and therefore has to be set as well to ask for
    // levels.
    economy::GamestoreManager::PricePtr Price;
    // For `UnlockPremium`.
    economy::OfferInstancePtr OfferInstance;
    // A shared pointer that is null until set, whereas `TrovOfferMessage` holds its context by
    // value.
    OfferContextPtr OfferContext;
    economy::PricingPtr Pricing;
};

/// The base of requests that concern messages in the inbox.
struct AbstractBulletinMessage : IUIMessage {
    // Takes a list even for a single message, which is then a list of one.
    explicit AbstractBulletinMessage(std::vector<std::string> bulletinIds)
        : BulletinIDs(std::move(bulletinIds)) {}
    std::vector<std::string> BulletinIDs;
};
// This and the next two add no fields and inherit the constructor. Their type alone says what to
// do with the messages, so handlers have to tell them apart by it.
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
    // A rejected code isn't reported through the message, since there is only a callback for
    // success.
    explicit TrovPromoCodeMessage(std::string code, std::function<void()> onSuccess = {})
        : Code(std::move(code)), OnSuccess(std::move(onSuccess)) {}
    std::string Code;
    std::function<void()> OnSuccess;
};

struct TrovSetWishlistMessage : IUIMessage {
    // Carries the slots as one list and keeps their order.
    TrovSetWishlistMessage(std::string wishlistId, std::vector<std::string> slots)
        : WishlistID(std::move(wishlistId)), Slots(std::move(slots)) {}
    std::string WishlistID;
    std::vector<std::string> Slots;
};

}  // namespace ui
