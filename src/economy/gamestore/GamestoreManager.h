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

/// Buys and sells goods at the prices of the config data. The server decides on each trade; the
/// player's balances change with the pushes that follow.
class GamestoreManager : public platform::Manager {
public:
    using Price = assets::gamestore::common::Price;
    using PricePtr = std::shared_ptr<const Price>;
    using Prices = platform::EntityState<std::string, Price>;
    using PriceQuantity = services::gamestore::game::v1::PriceQuantity;
    /// Values on which a price may depend, such as the gear that is sold. Maps short names to ids.
    using PriceContext = std::map<std::string, std::string>;

    explicit GamestoreManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;

    // The streams emit the current prices and each change; nothing before the first config data.
    base::Observable<Prices> Pricings() const { return _pricings; }
    /// Emits null if there is no price with that id.
    base::Observable<PricePtr> ObservePricingById(const std::string& priceId) const;
    /// Emits the prices of all goods of that broker type.
    base::Observable<Prices> ObservePricingsForType(const std::string& brokerType) const;
    base::Observable<Prices> ObservePricingsForEntry(const std::string& brokerType,
                                                     const std::string& brokerID) const;

    /// Returns the current prices of the goods. Waits for the first config data if necessary.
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
