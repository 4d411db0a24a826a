#include "localserver/CharactersService.h"

#include <algorithm>

#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/Server.h"
#include "localserver/heroes.pb.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace localserver {

CharactersService::CharactersService(Server& server) {
    auto& assets = server.Get<AssetsService>();
    auto& brokerage = server.Get<BrokerageService>();
    const auto has = [](Player& player, const Broker::Entry& entry) {
        return std::ranges::count(player.State<Heroes>().template_i_ds(), entry.i_d()) > 0;
    };
    brokerage.Register(
        {"chr"},
        {.Balance = [has](Player& player,
                          const Broker::Entry& entry) { return has(player, entry) ? 1.0 : 0.0; },
         .Apply =
             [has, &assets, &brokerage](Player& player, const Broker::Entry& entry,
                                        Broker::LedgerResult& line) {
                 if (line.q() != 1) throw BadRequest("heroes come one by one and stay");
                 if (!has(player, entry)) {
                     player.State<Heroes>().add_template_i_ds(entry.i_d());
                     return;
                 }
                 (*line.mutable_extra()->mutable_fields())["dupe"].set_bool_value(true);
                 if (const auto instead =
                         assets.Find<BrokerageService::Entries>("duplicate-hero")) {
                     brokerage.Give(player, *instead);
                 }
             }});
}

}  // namespace localserver
