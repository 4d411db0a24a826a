/*
 * Answers which entitlements a player has by laying the player's saved changes over the
 * entitlements in the config data. Brokerage entries write those changes, while Has and the
 * request handler read the merged map from Of. The callbacks keep `this`, so the service must live
 * as long as they can be called.
 */
#include "localserver/EntitlementsService.h"

#include <algorithm>

#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/Server.h"
#include "player/services/entitlements/common/v1/entitlements.pb.h"
#include "player/services/entitlements/game/v1/entitlements.methods.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace localserver {

using namespace player::services::entitlements::game::v1;

EntitlementsService::EntitlementsService(Server& server)
    : _server(server), _assets(server.Get<AssetsService>()) {
    server.Get<BrokerageService>().Register(
        {"ent"},
        {.Balance = [this](
                        Player& player,
                        const Broker::Entry& entry) { return Has(player, entry.i_d()) ? 1.0 : 0; },
         .Apply =
             [this](Player& player, const Broker::Entry& entry, const Broker::LedgerResult& line) {
                 const base::UtcTime now = _server.Now();
                 // The new info has no start, so a grant holds at once, and without an end it is
                 // permanent.
                 Info info;
                 info.set_i_d(entry.i_d());
                 // Revoking saves an info that ends now instead of deleting the saved one.
                 // Deletion would let a config entitlement with the same id show through again.
                 if (line.q() < 0) {
                     *info.mutable_end() = base::ToTimestamp(now);
                 } else if (const auto span = SpanOf(entry, "expi")) {
                     *info.mutable_end() = base::ToTimestamp(now + *span);
                 }
                 auto& changed = *player.State<GetEntitlementsResponse>().mutable_entitlements();
                 // The saved info is replaced, so time spans don't add up: a grant of one day over
                 // one with five days left ends after one day.
                 const auto known = std::ranges::find(changed, entry.i_d(), &Info::i_d);
                 (known == changed.end() ? *changed.Add() : *known) = info;
                 player.Push(info);
             }});
    server.Handle(EntitlementsServiceMethods::GetEntitlements, [this](const auto&, Player& player) {
        GetEntitlementsResponse reply;
        // Expired entitlements are sent as well, with their end.
        for (const auto& [id, info] : Of(player)) *reply.add_entitlements() = info;
        return reply;
    });
}

std::map<std::string, EntitlementsService::Info> EntitlementsService::Of(Player& player) const {
    std::map<std::string, Info> all;
    for (const auto& [id, info] : _assets.All<Info>()) all[id] = *info;
    const auto& changed = player.State<GetEntitlementsResponse>().entitlements();
    // Saved changes come second so that they win over config data with the same id.
    for (const Info& info : changed) all[info.i_d()] = info;
    return all;
}

bool EntitlementsService::Has(Player& player, const std::string& id) const {
    const auto all = Of(player);
    const auto found = all.find(id);
    if (found == all.end()) return false;
    const Info& info = found->second;
    const base::UtcTime now = _server.Now();
    // The start is inclusive and the end exclusive, so an entitlement that is revoked now is gone
    // at this very instant.
    return (!info.has_start() || base::ToUtcTime(info.start()) <= now) &&
           (!info.has_end() || now < base::ToUtcTime(info.end()));
}

}  // namespace localserver
