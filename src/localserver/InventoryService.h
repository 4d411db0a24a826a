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

/// Stores the players' items and resources. The config data defines which of them grow over time,
/// which are used on receipt, the maximum quantities, and what the excess is converted to. Excess
/// that isn't converted is sent by mail. New players start with the list "new-player".
class InventoryService {
public:
    using Entries = zek::assets::brokerage::common::BrokerageListAsset;

    explicit InventoryService(Server& server);

    /// True if the player already has some of the goods, so that they would be converted to
    /// something else on receipt. Such goods must not be sold. Call within a step of the player.
    bool HasAlready(Player& player, const Entries& goods);

private:
    using Inventory = economy::services::inventory::common::v1::InventoryResult;
    using Entry = zek::assets::brokerage::common::BrokerageEntryAsset;
    using LedgerResult = zek::services::brokerage::common::LedgerResult;
    using ExchangeResult = zek::services::brokerage::common::ExchangeResult;
    using UseItemsRequest = economy::services::inventory::game::v1::UseItemsRequest;

    Inventory& Of(Player& player);
    /// Adds as much as the limit allows, and returns what the player receives instead of the rest.
    /// Throws if a reward from a mail doesn't fit.
    template <class Record>
    Entries Add(Record& record, const Entry& entry, LedgerResult& line);
    void Apply(Player& player, const Entry& entry, LedgerResult& line);
    void Push(Player& player, const ExchangeResult& result);
    ExchangeResult Use(Player& player, const UseItemsRequest& request);

    const Server& _server;
    AssetsService& _assets;
    BrokerageService& _brokerage;
};

}  // namespace localserver
