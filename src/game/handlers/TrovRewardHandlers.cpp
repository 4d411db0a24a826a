/*
 * Handles messages that give the player something: objectives, battle passes, brokerage choices
 * and promo codes, and also stores wishlists. The claims and promo codes await a manager and pass
 * the exchange on as a ledger message, so the player sees what was received. Battle pass actions
 * instead boil down to one success flag for the callback. An exception in a battle pass action
 * reaches the same callback as false, through the OnError option of the registration.
 */
#include "base/CompositeFormat.h"
#include "base/Text.h"
#include "economy/brokerage/BrokerageChoicesManager.h"
#include "economy/drops/WishlistsManager.h"
#include "economy/objectives/ObjectivesManager.h"
#include "economy/offers/OffersManager.h"
#include "economy/promocodes/PromoCodesManager.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/UIMessageOperator.h"
#include "pursuits/battlepasses/BattlepassesManager.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/SocialMessages.h"
#include "zek/services/objectives/game/v1/objectives.pb.h"

namespace game {
namespace {

using economy::ExchangeResultPtr;
using economy::objectives::ObjectivesManager;
using pursuits::BattlepassesManager;
using ui::TrovBattlepassMessage;

// Picks the manager call for the claim type and returns its task without awaiting it. ID names an
// objective for a single claim and a category for ClaimCategory, and ClaimAll doesn't use it.
base::Task<ObjectivesManager::ClaimObjectivesResponsePtr> Claim(
    const ui::TrovClaimObjectiveMessage& message) {
    using enum ui::TrovClaimObjectiveMessage::ClaimType;
    auto& objectives = ManagerOf<ObjectivesManager>();
    switch (message.Type) {
        // Inside this function the name means the enumerator brought in by `using enum`, which
        // hides the function of the same name.
        case Claim:
            return objectives.ClaimObjective(message.ID);
        case ClaimCategory:
            return objectives.ClaimObjectivesByCategory(message.ID);
        case ClaimAll:
            return objectives.ClaimAll();
    }
    // The switch has no default, so a value outside the three types ends up here instead of
    // running off the end of the function.
    throw base::ArgumentError("Unrecognized claim type");
}

base::Task<> OnClaimObjective(ui::TrovClaimObjectiveMessage message) {
    const auto reply = co_await Claim(message);
    // A missing reply and a reply without an exchange are both treated as nothing to show, not as
    // an error.
    if (!reply || !reply->has_exchange_result()) co_return;
    co_await UIMessageOperator::Process(ui::TrovTransactionLedgerMessage(
        std::make_shared<const economy::ExchangeResult>(reply->exchange_result())));
}

// Judges a purchase by its entries: a null result or one with zero entries counts as failed, and a
// single entry is enough for success.
bool GaveAnything(const ExchangeResultPtr& result) {
    return result && !result->TransactionEntries().empty();
}

/// Unlocks the premium battle pass and returns true on success. Without a price, a debug call
/// unlocks it for free.
base::Task<bool> UnlockPremium(TrovBattlepassMessage message) {
    if (message.OfferInstance && message.Pricing) {
        // The quantity is fixed at 1, because the pass is unlocked once, unlike levels, which are
        // bought in the quantity of the message.
        co_return GaveAnything(co_await ManagerOf<economy::OffersManager>().PurchaseOffer(
            message.OfferInstance, message.Pricing->ID(), 1));
    }
    engine::Log::Error("OfferInstance or Pricing is null in UnlockPremium message");
    co_return GaveAnything(co_await ManagerOf<BattlepassesManager>().DebugUnlockPremium());
}

base::Task<bool> UnlockLevels(TrovBattlepassMessage message) {
    if (message.Price) {
        co_return GaveAnything(co_await ManagerOf<economy::GamestoreManager>().Buy(
            message.Price->i_d(), message.Quantity));
    }
    engine::Log::Error("Price is null in UnlockLevels message");
    co_return GaveAnything(co_await ManagerOf<BattlepassesManager>().DebugAddLevels(
        static_cast<uint32_t>(message.Quantity)));
}

// Returns true once the claim and its ledger have gone through, even if the ledger is empty. That
// differs from the two unlock functions, which need at least one entry.
base::Task<bool> ClaimBattlepass() {
    auto& battlepasses = ManagerOf<BattlepassesManager>();
    const auto active = battlepasses.ActiveBattlepass();
    // Without an active battle pass there is no ID to claim for. The sender hears false, and no
    // ledger is sent.
    if (!active) co_return false;
    co_await UIMessageOperator::Process(ui::TrovTransactionLedgerMessage(
        co_await battlepasses.ClaimAllRewards(active->BattlepassID())));
    co_return true;
}

base::Task<> OnBattlepass(TrovBattlepassMessage message) {
    using Type = TrovBattlepassMessage::BattlepassType;
    // Only the chosen branch runs. A type other than ClaimAll and UnlockPremium is treated as
    // UnlockLevels, so a new type needs its own branch here.
    const bool succeeded = message.Type == Type::ClaimAll        ? co_await ClaimBattlepass()
                           : message.Type == Type::UnlockPremium ? co_await UnlockPremium(message)
                                                                 : co_await UnlockLevels(message);
    // Reached only without an exception. Otherwise OnError calls the callback with false.
    if (message.Callback) message.Callback(succeeded);
}

base::Task<> OnResolveChoice(ui::TrovResolveChoiceMessage message) {
    co_await ManagerOf<economy::BrokerageChoicesManager>().ResolveChoice(message.ChoiceID,
                                                                         message.Selected);
    // A choice that couldn't be resolved throws above, so the callback stands for success.
    if (message.Callback) message.Callback();
}

base::Task<> OnPromoCode(ui::TrovPromoCodeMessage message) {
    const auto given =
        co_await ManagerOf<economy::PromoCodesManager>().RedeemPromoCode(message.Code);
    // A redemption may return nothing. The ledger message is then sent with a null result, and the
    // code still counts as redeemed.
    co_await UIMessageOperator::Process(
        ui::TrovTransactionLedgerMessage(given ? given->Gives() : nullptr));
    // Comes after the ledger has been processed, so the sender may rely on that order.
    if (message.OnSuccess) message.OnSuccess();
}

base::Task<> OnSetWishlist(ui::TrovSetWishlistMessage message) {
    return ManagerOf<economy::WishlistsManager>().SetWishlist(message.WishlistID, message.Slots);
}

}  // namespace

void TrovRewardHandlers(Operator& registry) {
    registry.On<ui::TrovClaimObjectiveMessage>(OnClaimObjective);
    registry.On<TrovBattlepassMessage>(OnBattlepass, {.OnError = TellCallback(false)});
    registry.On<ui::TrovAchievementMessage>([](const ui::TrovAchievementMessage& message) {
        engine::Log::Information("Achievement save not implemented: " +
                                 base::Join(message.PinnedAchievements, ", "));
    });
    registry.On<ui::TrovResolveChoiceMessage>(OnResolveChoice);
    registry.On<ui::TrovPromoCodeMessage>(OnPromoCode);
    registry.On<ui::TrovSetWishlistMessage>(OnSetWishlist);
}

}  // namespace game
