#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "drop/assets/wishlists/client/wishlists.pb.h"
#include "drop/services/wishlists/game/v1/wishlists.client.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"

namespace economy {

/// What the player wishes for in a draw. Immutable; new picks or new config data create a new
/// object.
class WishlistWithState {
public:
    using Asset = drop::assets::wishlists::client::Wishlist;

    WishlistWithState(std::shared_ptr<const Asset> asset, std::vector<std::string> slots)
        : _asset(std::move(asset)), _slots(std::move(slots)) {}

    const std::string& ID() const { return _asset->i_d(); }
    const std::string& Kind() const { return _asset->kind(); }
    int32_t SlotCapacity() const { return _asset->slot_capacity(); }
    /// The choices from which the player can pick. For summons, their ids are those of hero
    /// templates.
    const auto& Choices() const { return _asset->choices(); }
    /// The ids of the player's picks.
    const std::vector<std::string>& Slots() const { return _slots; }
    /// Returns true if all slots are filled. Only then does the wishlist take effect.
    bool IsActivated() const { return std::cmp_equal(_slots.size(), SlotCapacity()); }

private:
    const std::shared_ptr<const Asset> _asset;
    const std::vector<std::string> _slots;
};

/// Combines the wishlists of the config data with the player's picks. Main thread only.
class WishlistsManager : public platform::Manager, public platform::LoginCallbacks {
public:
    using WishlistMap = platform::EntityState<std::string, WishlistWithState>;

    explicit WishlistsManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// The configured wishlists. Those without a kind are left out.
    WishlistMap Wishlists() const { return _wishlists.Value(); }
    base::Observable<WishlistMap> WishlistsAsObservable() const { return _wishlists; }

    /// Sends the picks to the server, which may reject them.
    base::Task<> SetWishlist(std::string id, std::vector<std::string> slots);

private:
    using Picks = drop::services::wishlists::common::v1::Wishlist;

    void OnPicks(const Picks& picks);
    void Publish();

    const drop::services::wishlists::game::v1::WishlistsServiceClient _client;
    platform::EntityState<std::string, WishlistWithState::Asset> _config;
    std::map<std::string, std::vector<std::string>> _picks;
    const base::BehaviorSubject<WishlistMap> _wishlists;
    std::optional<platform::TypedAssetBehaviorSubject<WishlistWithState::Asset>> _wishlistAssets;
    platform::PlayerFeed _feed{*this, [this] { _picks.clear(); }};
    base::Subscription _subscription;
};

}  // namespace economy
