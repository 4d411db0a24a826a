/*
 * Joins two sources that change independently, the configured wishlists in `_config` and the
 * player's picks in `_picks`; `Publish` rebuilds the full list from both. Picks come from the
 * login fetch, from pushes and from answers to `SetWishlist`. Numbers from `_feed` order the last
 * two, so that a late answer can't undo newer picks.
 */
#include "economy/drops/WishlistsManager.h"

#include "drop/services/wishlists/common/v1/wishlists.pb.h"
#include "drop/services/wishlists/game/v1/wishlists.pb.h"
#include "platform/core/Root.h"

namespace economy {

using namespace drop::services::wishlists::game::v1;

WishlistsManager::WishlistsManager(platform::Root& root)
    : Manager(root, "wishlists"), _client{root.CallInvoker()} {}

void WishlistsManager::Init() {
    _feed.Follow<Picks>([this](const Picks& picks) {
        // The result isn't needed here: the call records a fresh number for this wishlist, so
        // answers to requests sent before the push count as old.
        _feed.IsNews(picks.wishlist_i_d(), _feed.NextNews());
        OnPicks(picks);
        Publish();
    });
    _wishlistAssets.emplace(*this);
    _subscription = _wishlistAssets->AllById().Subscribe([this](const auto& config) {
        _config = config;
        Publish();
    });
}

base::Task<> WishlistsManager::Shut() {
    _subscription.End();
    return OnLogout();
}

base::Task<> WishlistsManager::OnLogin() {
    return _feed.Fetch(_client.GetWishlists({}).Response(),
                       [this](const GetWishlistsResponse& response) {
                           for (const Picks& picks : response.wishlists()) OnPicks(picks);
                           Publish();
                       });
}

base::Task<> WishlistsManager::OnLogout() {
    _feed.End();
    co_return;
}

base::Task<> WishlistsManager::SetWishlist(std::string id, std::vector<std::string> slots) {
    SetWishlistRequest request;
    request.set_wishlist_i_d(id);
    request.mutable_slots()->Assign(slots.begin(), slots.end());
    // Taken before sending, so the number reflects the order of the requests and not of the
    // answers.
    const int asked = _feed.NextNews();
    return _feed.Ask(_client.SetWishlist(std::move(request)).Response(),
                     [this, id, slots, asked](const SetWishlistResponse&) {
                         // Say "a" was asked as 1 and "b" as 2. If the answer to 2 comes first,
                         // the answer to 1 is dropped and "b" stays.
                         if (!_feed.IsNews(id, asked)) return;
                         _picks[id] = slots;
                         Publish();
                     });
}

/// A message without slots doesn't change the picks.
void WishlistsManager::OnPicks(const Picks& picks) {
    if (!picks.has_slots()) return;
    const auto& slots = picks.slots().slots();
    _picks[picks.wishlist_i_d()] = {slots.begin(), slots.end()};
}

void WishlistsManager::Publish() {
    std::vector<std::string> ids;
    std::vector<std::shared_ptr<const WishlistWithState>> wishlists;
    // Only configured wishlists are published. Picks for others stay in `_picks` and show up once
    // the config has them.
    for (const auto& asset : _config.Entities()) {
        if (asset->kind().empty()) continue;
        const auto picks = _picks.find(asset->i_d());
        ids.push_back(asset->i_d());
        wishlists.push_back(std::make_shared<const WishlistWithState>(
            asset, picks == _picks.end() ? std::vector<std::string>() : picks->second));
    }
    _wishlists.OnNext(WishlistMap(std::move(ids), std::move(wishlists)));
}

}  // namespace economy
