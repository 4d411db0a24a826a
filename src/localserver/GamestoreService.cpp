#include "localserver/GamestoreService.h"

#include "economy/assets/gamestore/common/gamestore.pb.h"
#include "economy/services/gamestore/game/v1/gamestore.methods.h"
#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/Server.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace localserver {

using economy::assets::gamestore::common::Price;
using namespace economy::services::gamestore::game::v1;
using zek::assets::brokerage::common::BrokerageListAsset;
using zek::services::brokerage::common::ExchangeResult;

GamestoreService::GamestoreService(Server& server) {
    auto& assets = server.Get<AssetsService>();
    auto& brokerage = server.Get<BrokerageService>();

    const auto add = [&assets](BrokerageListAsset& goods, BrokerageListAsset& money,
                               const PriceQuantity& line, bool isSale) {
        const auto price = assets.Find<Price>(line.price_i_d());
        if (!price || !(isSale ? price->has_sell_price() : price->has_buy_price()) ||
            !(line.quantity() > 0)) {
            throw BadRequest("this isn't traded: " + line.price_i_d());
        }
        BrokerageListAsset one;
        *one.add_entries() = price->entry();
        for (const auto& [key, value] : line.price_context()) {
            auto& extra = *one.mutable_entries(0)->add_extras();
            extra.set_key(key);
            extra.mutable_value()->set_string_value(value);
        }
        goods.MergeFrom(Times(one, line.quantity()));
        money.MergeFrom(Times(isSale ? price->sell_price() : price->buy_price(), line.quantity()));
    };
    server.Handle(GamestoreServiceMethods::Buy,
                  [add, &brokerage](const BuyRequest& request, Player& player) {
                      BrokerageListAsset goods, money;
                      for (const auto& line : request.price_quantities())
                          add(goods, money, line, false);
                      return brokerage.Exchange(player, money, goods);
                  });
    server.Handle(GamestoreServiceMethods::Sell,
                  [add, &brokerage](const SellRequest& request, Player& player) {
                      BrokerageListAsset goods, money;
                      for (const auto& line : request.price_quantities())
                          add(goods, money, line, true);
                      return brokerage.Exchange(player, goods, money);
                  });
}

}  // namespace localserver
