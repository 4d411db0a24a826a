/*
 * Registers the Buy and Sell calls of the store. Both handlers turn the requested lines into two
 * lists, goods and money, through one shared lambda that looks up the price and multiplies it by
 * the quantity. The brokerage service then swaps the lists in a single exchange: Buy pays money
 * for goods, Sell pays goods for money. A bad line throws before the exchange starts, so nothing
 * is traded for a partly valid request.
 */
#include "localserver/GamestoreService.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "economy/assets/gamestore/common/gamestore.pb.h"
#include "economy/services/gamestore/game/v1/gamestore.methods.h"
#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/InventoryService.h"
#include "localserver/Server.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace localserver {

using economy::assets::gamestore::common::Price;
using namespace economy::services::gamestore::game::v1;
using zek::assets::brokerage::common::BrokerageListAsset;
using zek::services::brokerage::common::ExchangeResult;

namespace {

/// Adds entries to the list. Those for the same item are merged into one.
void Add(BrokerageListAsset& list, const BrokerageListAsset& more) {
    for (const auto& entry : more.entries()) {
        // Entries with extras stay separate even for the same item, because the extras may name a
        // particular object. Plain ones are summed: "2" and "3" of one item become "5".
        const auto same = std::ranges::find_if(*list.mutable_entries(), [&](const auto& other) {
            return other.type() == entry.type() && other.i_d() == entry.i_d() &&
                   other.extras().empty() && entry.extras().empty();
        });
        if (same == list.mutable_entries()->end()) {
            *list.add_entries() = entry;
        } else {
            same->set_quantity(base::FormatOne(QuantityOf(*same) + QuantityOf(entry), "G15"));
        }
    }
}

}  // namespace

GamestoreService::GamestoreService(Server& server) {
    auto& assets = server.Get<AssetsService>();
    auto& brokerage = server.Get<BrokerageService>();
    auto& inventory = server.Get<InventoryService>();

    const auto add = [&assets, &brokerage](Player& player, BrokerageListAsset& goods,
                                           BrokerageListAsset& money, const PriceQuantity& line,
                                           bool isSale) {
        const auto price = assets.Find<Price>(line.price_i_d());
        if (!price || !(isSale ? price->has_sell_price() : price->has_buy_price()) ||
            !(line.quantity() > 0)) {
            throw BadRequest("this price isn't available: " + line.price_i_d());
        }
        BrokerageListAsset one;
        *one.add_entries() = price->entry();
        // The context has to be on the entry before it is multiplied and added, since its extras
        // decide whether Add may merge it.
        AddContext(*one.mutable_entries(0), line.price_context());
        Add(goods, Times(one, line.quantity()));
        const auto& each = isSale ? price->sell_price() : price->buy_price();
        // The price is resolved for one unit and then multiplied: 50 per unit at a quantity of 3
        // adds 150.
        Add(money, Times(brokerage.ResolveQuantities(player, each, line.price_context()),
                         line.quantity()));
    };
    server.Handle(GamestoreServiceMethods::Buy,
                  [add, &brokerage, &inventory](const BuyRequest& request, Player& player) {
                      BrokerageListAsset goods, money;
                      for (const auto& line : request.price_quantities())
                          add(player, goods, money, line, false);
                      // One item that the player already owns refuses the whole purchase, before
                      // anything is paid.
                      if (inventory.HasAlready(player, goods)) {
                          throw BadRequest("the player already owns this");
                      }
                      return brokerage.Exchange(player, money, goods);
                  });
    server.Handle(GamestoreServiceMethods::Sell,
                  [add, &brokerage](const SellRequest& request, Player& player) {
                      BrokerageListAsset goods, money;
                      for (const auto& line : request.price_quantities())
                          add(player, goods, money, line, true);
                      // The second argument is what the player pays, so the goods come first here,
                      // the reverse of Buy.
                      return brokerage.Exchange(player, goods, money);
                  });
}

}  // namespace localserver
