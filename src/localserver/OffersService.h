#pragma once

#include <optional>
#include <string>
#include <vector>

#include "localserver/economy.fwd.h"
#include "monetization/assets/offers/common/offers.fwd.h"
#include "monetization/services/offers/game/v1/offers.fwd.h"
#include "zek/services/brokerage/common/brokerage.fwd.h"

namespace localserver {

class AssetsService;
class BrokerageService;
class InventoryService;
class Player;
class Server;

/// Offers each player what the server's config has for the tabs of the store, sells it, and brings
/// other offers once their time is over or the player pays for that. What a player has already and
/// can't have twice is sold out for him.
class OffersService {
public:
    using PurchaseOfferRequest = monetization::services::offers::game::v1::PurchaseOfferRequest;
    using OfferInstance = monetization::assets::offers::common::OfferInstance;
    using Pricing = monetization::assets::offers::common::Pricing;

    explicit OffersService(Server& server);

    // Within a step of the player's.

    /// The offer, if the player may buy as many of it now. Fails otherwise.
    OfferInstance Check(Player& player, const PurchaseOfferRequest& request);
    /// Fails when the offer has no such price.
    static const Pricing& FindPricing(const OfferInstance& offer, const std::string& pricingId);
    /// The offer has been bought: there are fewer now, if there still are any.
    void Count(Player& player, const PurchaseOfferRequest& request);

private:
    using GetOffersResponse = monetization::services::offers::game::v1::GetOffersResponse;
    using OfferGroup = monetization::assets::offers::common::OfferGroup;
    struct Place;

    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;

    GetOffersResponse TabsOf(Player& player, const std::vector<std::string>& ids);
    OfferGroup GroupOf(Player& player, const GroupOffers& offers);
    /// The player's, with other offers if it is time for that.
    GroupState& StateOf(Player& player, const GroupOffers& offers);
    static void Activate(GroupState& state);
    /// None once there are no such offers any more.
    std::optional<Place> TryFind(Player& player, const std::string& activationId);
    Place Find(Player& player, const std::string& activationId);
    /// Lets the player's clients look again where an exchange opens an offer or makes it pointless.
    void Follow(Player& player, const ExchangeResult& result);

    const Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
    InventoryService& _inventory;
};

}  // namespace localserver
