#pragma once

#include "economy/services/inventory/common/v1/inventory.pb.h"
#include "economy/services/inventory/game/v1/inventory.fwd.h"
#include "zek/assets/brokerage/common/brokerage.fwd.h"
#include "zek/services/brokerage/common/brokerage.fwd.h"

namespace localserver {

class AssetsService;
class BrokerageService;
class Player;
class Server;

/// The players' items and resources, by the rules of the config data: what grows, what is used on
/// receipt, how much there may be and what becomes of more. A new player begins with the list
/// "new-player".
class InventoryService {
public:
    using Entries = zek::assets::brokerage::common::BrokerageListAsset;

    explicit InventoryService(Server& server);

    /// Within a step of the player's: whether some of the goods would become something else, since
    /// he has them already. Nobody should pay for such.
    bool HasAlready(Player& player, const Entries& goods);

private:
    using Inventory = economy::services::inventory::common::v1::InventoryResult;
    using Entry = zek::assets::brokerage::common::BrokerageEntryAsset;
    using LedgerResult = zek::services::brokerage::common::LedgerResult;
    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;
    using UseItemsRequest = economy::services::inventory::game::v1::UseItemsRequest;

    Inventory& Of(Player& player);
    void Apply(Player& player, const Entry& entry, LedgerResult& line);
    void Push(Player& player, const ExchangeResult& result);
    ExchangeResult Use(Player& player, const UseItemsRequest& request);

    const Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
};

}  // namespace localserver
