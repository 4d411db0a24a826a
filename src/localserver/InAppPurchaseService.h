#pragma once

#include "localserver/economy.fwd.h"
#include "monetization/services/iap/game/v1/iap.fwd.h"

namespace localserver {

class AssetsService;
class BrokerageService;
class OffersService;
class Player;
class Server;

/// Delivers purchases made with real money, once for each payment. All receipts are accepted,
/// because there is no store that could verify them.
class InAppPurchaseService {
public:
    explicit InAppPurchaseService(Server& server);

private:
    using CreatePurchaseIntentRequest =
        monetization::services::iap::game::v1::CreatePurchaseIntentRequest;
    using CreatePurchaseIntentResponse =
        monetization::services::iap::game::v1::CreatePurchaseIntentResponse;
    using CompletePurchaseIntentRequest =
        monetization::services::iap::game::v1::CompletePurchaseIntentRequest;
    using CompletePurchaseIntentResponse =
        monetization::services::iap::game::v1::CompletePurchaseIntentResponse;

    CreatePurchaseIntentResponse Create(Player& player, const CreatePurchaseIntentRequest& request);
    CompletePurchaseIntentResponse Complete(Player& player,
                                            const CompletePurchaseIntentRequest& request);

    Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
    OffersService& _offers;
};

}  // namespace localserver
