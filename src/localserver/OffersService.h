#pragma once

#include <optional>
#include <set>
#include <string>
#include <tuple>
#include <vector>

#include "base/UtcTime.h"
#include "localserver/economy.fwd.h"
#include "monetization/assets/offers/common/offers.fwd.h"
#include "monetization/services/offers/game/v1/offers.fwd.h"
#include "zek/services/brokerage/common/brokerage.fwd.h"

namespace localserver {

class AssetsService;
class BrokerageService;
class CharactersService;
class InventoryService;
class Player;
class Server;

/// Shows each player the offers that the server's config data has for the tabs of the store, and
/// sells them. Replaces the offers when their time is over or the player pays for a refresh. Items
/// that a player already has and can't have twice are shown as sold out, and so are heroes whose
/// Oversurge level can't rise any more.
class OffersService {
public:
    using PurchaseOfferRequest = monetization::services::offers::game::v1::PurchaseOfferRequest;
    using OfferInstance = monetization::assets::offers::common::OfferInstance;
    using Pricing = monetization::assets::offers::common::Pricing;

    explicit OffersService(Server& server);

    // Call the following only within a step of the player.

    /// Returns the offer if the player may buy the requested quantity now; throws otherwise.
    OfferInstance Check(Player& player, const PurchaseOfferRequest& request);
    /// Returns the price with this id; throws if the offer doesn't have it.
    static const Pricing& FindPricing(const OfferInstance& offer, const std::string& pricingId);
    /// Counts a purchase, which reduces the number of offers left. Does nothing if the offer no
    /// longer exists.
    void Count(Player& player, const PurchaseOfferRequest& request);

private:
    using GetOffersResponse = monetization::services::offers::game::v1::GetOffersResponse;
    using OfferGroup = monetization::assets::offers::common::OfferGroup;
    struct Place;

    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;

    GetOffersResponse TabsOf(Player& player, const std::vector<std::string>& ids);
    OfferGroup GroupOf(Player& player, const GroupOffers& offers);
    /// Returns the player's state in this group, after replacing the offers if they have expired.
    GroupState& StateOf(Player& player, const GroupOffers& offers);
    static void Activate(GroupState& state);
    /// Tells the player's clients to reload the group at this time.
    void RefreshAt(const Player& player, const std::string& groupId, base::UtcTime time);
    /// Returns none if these offers no longer exist.
    std::optional<Place> TryFind(Player& player, const std::string& activationId);
    Place Find(Player& player, const std::string& activationId);
    /// Tells the player's clients to reload the offers if the exchange unlocks an offer or makes it
    /// pointless.
    void Follow(Player& player, const ExchangeResult& result);
    /// True if the player has the offer's goods and would gain nothing from having them again.
    bool IsPointless(Player& player, const OfferInstance& offer);

    Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
    InventoryService& _inventory;
    CharactersService& _characters;
    /// The calls of `RefreshAt` that are still pending.
    std::set<std::tuple<std::string, std::string, base::UtcTime>> _refreshes;
};

}  // namespace localserver
