/*
 * Handles purchases with real money in two steps. Create checks the offer, finds the product in
 * the store's list and saves an intent with the items in the player's state. Complete finds that
 * intent once the payment is reported, gives the items through the brokerage service, counts the
 * offer and records the transaction id. That record is what keeps a payment that is reported twice
 * from being delivered twice.
 */
#include "localserver/InAppPurchaseService.h"

#include <algorithm>

#include "base/Guid.h"
#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/OffersService.h"
#include "localserver/Server.h"
#include "localserver/economy.pb.h"
#include "monetization/assets/iap/client/products.pb.h"
#include "monetization/services/iap/game/v1/iap.methods.h"

namespace localserver {

using namespace monetization::services::iap::game::v1;
using monetization::assets::iap::client::Product;
using monetization::assets::iap::client::ProductList;

InAppPurchaseService::InAppPurchaseService(Server& server)
    : _server(server),
      _assets(server.Get<AssetsService>()),
      _brokerage(server.Get<BrokerageService>()),
      _offers(server.Get<OffersService>()) {
    server.Handle(InAppPurchaseServiceMethods::CreatePurchaseIntent,
                  [this](const auto& request, Player& player) { return Create(player, request); });
    server.Handle(InAppPurchaseServiceMethods::CancelPurchaseIntent,
                  [](const CancelPurchaseIntentRequest& request, Player& player) {
                      auto& intents = *player.State<Payments>().mutable_intents();
                      const auto intent = intents.find(request.purchase_intent_id());
                      if (intent == intents.end()) throw BadRequest("there is no such purchase");
                      // Keep the intent, because the payment may still arrive and is then valid.
                      intent->second.set_is_cancelled(true);
                      return CancelPurchaseIntentResponse();
                  });
    server.Handle(
        InAppPurchaseServiceMethods::CompletePurchaseIntent,
        [this](const auto& request, Player& player) { return Complete(player, request); });
}

CreatePurchaseIntentResponse InAppPurchaseService::Create(
    Player& player, const CreatePurchaseIntentRequest& request) {
    const auto& wanted = request.purchase_offer_request();
    const auto offer = _offers.Check(player, wanted);
    const auto& price = OffersService::FindPricing(offer, wanted.pricing_id()).price();
    if (price.type() != "rmt") throw BadRequest("this has no price in real money");
    // The product lists are stored by app and store: for the store number 2, the key is the bundle
    // id followed by "/2".
    const auto products =
        _assets.Find<ProductList>(request.app_bundle_id() + "/" + std::to_string(request.store()));
    if (!products) throw BadRequest("nothing is sold in this store");
    // The price names the product by the id in the config data. The store's own id for it is saved
    // in the intent, for Complete to match.
    const auto product = std::ranges::find(products->products(), price.i_d(), &Product::id);
    if (product == products->products().end()) throw BadRequest("there is no such product");

    CreatePurchaseIntentResponse response;
    response.set_purchase_intent_id(base::NewGuid());
    response.set_app_account_token(base::NewGuid());
    response.set_obfuscated_account_id(player.Id());
    // Indexing the map creates the intent. It keeps a copy of the items, so the player later gets
    // what was offered now, even if the offer has changed by then.
    auto& intent = (*player.State<Payments>().mutable_intents())[response.purchase_intent_id()];
    *intent.mutable_offer() = wanted;
    intent.set_store_product_id(product->store_product_id());
    *intent.mutable_items() = offer.items();
    return response;
}

CompletePurchaseIntentResponse InAppPurchaseService::Complete(
    Player& player, const CompletePurchaseIntentRequest& request) {
    if (request.receipt().empty() || request.store_transaction_id().empty()) {
        throw BadRequest("the purchase has no receipt or no transaction id");
    }
    // Looks through the transactions of all players, because a payment counts once on the whole
    // server. A repeated report gets an empty response instead of an error, and nothing is given
    // again.
    for (const std::string& id : _server.Players.Ids()) {
        const auto& done = _server.Players.Find(id)->State<Payments>().transactions();
        if (std::ranges::find(done, request.store_transaction_id()) != done.end()) return {};
    }
    auto& payments = player.State<Payments>();
    auto& intents = *payments.mutable_intents();
    auto intent = intents.find(request.purchase_intent_id_hint());
    // With a hint, a cancelled intent is found too. Without one, the first intent for the store's
    // product that isn't cancelled is taken.
    if (request.purchase_intent_id_hint().empty()) {
        intent = std::ranges::find_if(intents, [&](const auto& one) {
            return !one.second.is_cancelled() &&
                   one.second.store_product_id() == request.store_product_id();
        });
    }
    if (intent == intents.end()) throw BadRequest("the player didn't start this purchase");

    CompletePurchaseIntentResponse response;
    *response.mutable_exchange_result() = _brokerage.Give(player, intent->second.items());
    // Counted and recorded after the items were given: if giving them throws, the transaction
    // isn't marked as done and can be reported again. The intent is erased last, because its items
    // and offer are still read up to here.
    _offers.Count(player, intent->second.offer());
    payments.add_transactions(request.store_transaction_id());
    intents.erase(intent);
    return response;
}

}  // namespace localserver
