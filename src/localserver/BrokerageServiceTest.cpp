/*
 * Checks that an exchange hands entries of a registered type to that type's callbacks, and that a
 * failed exchange costs nothing. The handler for "chest" gives further entries from its Apply, so
 * one exchange nests into others, and its Changed callback writes the resulting ledger to a
 * string. The expectations build on one another: the coins left by one exchange are the starting
 * balance of the next.
 */
#include "localserver/BrokerageService.h"

#include <gtest/gtest.h>

#include "localserver/Server.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace localserver {
namespace {

BrokerageService::Entries List(const std::string& type, const std::string& id, int quantity) {
    BrokerageService::Entries list;
    auto& entry = *list.add_entries();
    entry.set_type(type);
    entry.set_i_d(id);
    entry.set_quantity(std::to_string(quantity));
    return list;
}

TEST(BrokerageService, DelegatesExchangesToTheServiceOfEachType) {
    Server server;
    auto& brokerage = server.Get<BrokerageService>();
    std::string told;
    // A chest is opened on receipt and contains three coins. The endless one contains itself.
    brokerage.Register({"chest"},
                       {.Balance = [](Player&, const auto&) { return 0.; },
                        .Apply =
                            [&](Player& player, const Broker::Entry& entry, auto& line) {
                                const bool isEndless = entry.i_d() == "endless";
                                brokerage.Give(player, isEndless ? List("chest", "endless", 1)
                                                                 : List("coin", "", 3));
                            },
                        .Changed =
                            [&](Player& player, const BrokerageService::ExchangeResult& result) {
                                // A ledger line becomes type, quantity, "@" and layer. The
                                // requested chest is in layer 0, and the coins given while
                                // applying it are in layer 1, hence "coin3@1".
                                told += player.Id() + ":";
                                for (const auto& line : result.ledger()) {
                                    told += " " + line.type() + std::to_string(int(line.q())) +
                                            "@" + std::to_string(line.layer());
                                }
                            }});
    const auto coins = [&](const std::string& id) {
        return server.Players.Run(
            id, [&](Player& player) { return brokerage.Balance(player, "coin", ""); });
    };
    const auto exchange = [&](const BrokerageService::Entries& costs,
                              const BrokerageService::Entries& rewards) {
        server.Players.Run("me", [&](Player& me) { brokerage.Exchange(me, costs, rewards); });
    };
    exchange({}, List("chest", "small", 1));
    EXPECT_EQ(told, "me: chest1@0 coin3@1");
    EXPECT_EQ(coins("me"), 3);
    EXPECT_EQ(coins("you"), 0);

    exchange(List("coin", "", 1), {});
    // Two coins are left at this point, so a price of three is refused.
    EXPECT_THROW(exchange(List("coin", "", 3), {}), Error);
    // The price of one coin could be paid, but the endless chest makes the exchange throw. The
    // balance of 2 below shows that the coin isn't lost.
    EXPECT_THROW(exchange(List("coin", "", 1), List("chest", "endless", 1)), Error);
    EXPECT_EQ(coins("me"), 2);
}

}  // namespace
}  // namespace localserver
