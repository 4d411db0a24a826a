/*
 * Returns a player's wishlists, and replaces the picks of one after checking them against the
 * config data. Both handlers use the same GetWishlistsResponse in the player's state, so the
 * stored form is also the reply.
 */
#include "localserver/WishlistsService.h"

#include <algorithm>

#include "drop/assets/wishlists/client/wishlists.pb.h"
#include "drop/services/wishlists/common/v1/wishlists.pb.h"
#include "drop/services/wishlists/game/v1/wishlists.methods.h"
#include "localserver/AssetsService.h"
#include "localserver/Server.h"

namespace localserver {

using namespace drop::services::wishlists::game::v1;
using drop::assets::wishlists::client::Choice;
using Picks = drop::services::wishlists::common::v1::Wishlist;

WishlistsService::WishlistsService(Server& server) {
    server.Handle(WishlistsServiceMethods::GetWishlists,
                  [](const GetWishlistsRequest&, Player& player) {
                      return player.State<GetWishlistsResponse>();
                  });
    server.Handle(
        WishlistsServiceMethods::SetWishlist,
        [&assets = server.Get<AssetsService>()](const SetWishlistRequest& request, Player& player) {
            const auto config =
                assets.Find<drop::assets::wishlists::client::Wishlist>(request.wishlist_i_d());
            // Dereferences the config, so it may only run after the null check below, which the
            // order of the conditions ensures.
            const auto isOffered = [&config](const std::string& pick) {
                return std::ranges::find(config->choices(), pick, &Choice::i_d) !=
                       config->choices().end();
            };
            // Fewer picks than the capacity are fine, even none, and the same pick may fill
            // several slots.
            if (!config || request.slots_size() > config->slot_capacity() ||
                !std::ranges::all_of(request.slots(), isOffered)) {
                throw BadRequest("this selection isn't allowed");
            }
            auto& all = *player.State<GetWishlistsResponse>().mutable_wishlists();
            auto known = std::ranges::find(all, request.wishlist_i_d(), &Picks::wishlist_i_d);
            // Reusing the known entry keeps one per wishlist. A new one is still blank, which is
            // why the id is set in either case.
            Picks& picks = known == all.end() ? *all.Add() : *known;
            picks.set_wishlist_i_d(request.wishlist_i_d());
            *picks.mutable_slots()->mutable_slots() = request.slots();
            player.Push(picks);
            return SetWishlistResponse();
        });
}

}  // namespace localserver
