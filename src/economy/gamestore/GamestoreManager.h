#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "economy/assets/gamestore/common/gamestore.pb.h"
#include "economy/brokerage/ExchangeResult.h"
#include "economy/services/gamestore/game/v1/gamestore.client.h"
#include "economy/services/gamestore/game/v1/gamestore.pb.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"

namespace economy {

/// Trades at the prices of the config data. The server decides on each trade; what the player has
/// changes with the pushes that follow.
class GamestoreManager : public platform::Manager {
public:
    using Price = assets::gamestore::common::Price;
    using PricePtr = std::shared_ptr<const Price>;
    using Prices = platform::EntityState<std::string, Price>;
    using PriceQuantity = services::gamestore::game::v1::PriceQuantity;
    /// What a price may depend on, such as the gear that is sold: ids by short names.
    using PriceContext = std::map<std::string, std::string>;

    explicit GamestoreManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;

    // The present prices and each change of them; nothing before the first config data.
    base::Observable<Prices> Pricings() const { return _pricings; }
    /// Null for an id that no price has.
    base::Observable<PricePtr> ObservePricingById(const std::string& priceId) const;
    /// The prices of all things with that type of broker.
    base::Observable<Prices> ObservePricingsForType(const std::string& brokerType) const;
    base::Observable<Prices> ObservePricingsForEntry(const std::string& brokerType,
                                                     const std::string& brokerID) const;

    /// The thing's prices as they are now, or once there are any.
    base::Task<std::vector<PricePtr>> GetPrices(std::string brokerType, std::string brokerID) const;

    static PriceQuantity NewPriceQuantity(std::string priceID, double quantity,
                                          const PriceContext& priceContext);
    base::Task<ExchangeResultPtr> Buy(std::string priceID, double quantity,
                                      PriceContext priceContext = {});
    base::Task<ExchangeResultPtr> Buy(std::vector<PriceQuantity> priceQuantities);
    base::Task<ExchangeResultPtr> Sell(std::string priceID, double quantity,
                                       PriceContext priceContext = {});
    base::Task<ExchangeResultPtr> Sell(std::vector<PriceQuantity> priceQuantities);

private:
    const services::gamestore::game::v1::GamestoreServiceClient _client;
    const base::ReplaySubject<Prices> _pricings;
    std::optional<platform::TypedAssetBehaviorSubject<Price>> _priceAssets;
    base::Subscription _subscription;
};

}  // namespace economy
