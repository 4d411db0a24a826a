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

/// What the player wishes for in a draw. Never changes: new picks and new config make a new one.
class WishlistWithState {
public:
    using Asset = drop::assets::wishlists::client::Wishlist;

    WishlistWithState(std::shared_ptr<const Asset> asset, std::vector<std::string> slots)
        : _asset(std::move(asset)), _slots(std::move(slots)) {}

    const std::string& ID() const { return _asset->i_d(); }
    const std::string& Kind() const { return _asset->kind(); }
    int32_t SlotCapacity() const { return _asset->slot_capacity(); }
    /// What there is to pick from; for summons the ids are those of heroes' templates.
    const auto& Choices() const { return _asset->choices(); }
    /// The ids of what is picked.
    const std::vector<std::string>& Slots() const { return _slots; }
    /// Whether it is complete: only then it counts.
    bool IsActivated() const { return std::cmp_equal(_slots.size(), SlotCapacity()); }

private:
    const std::shared_ptr<const Asset> _asset;
    const std::vector<std::string> _slots;
};

/// The wishlists of the config data with the player's picks. Main thread.
class WishlistsManager : public platform::Manager, public platform::LoginCallbacks {
public:
    using WishlistMap = platform::EntityState<std::string, WishlistWithState>;

    explicit WishlistsManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// The wishlists that are configured, which have a kind.
    WishlistMap Wishlists() const { return _wishlists.Value(); }
    base::Observable<WishlistMap> WishlistsAsObservable() const { return _wishlists; }

    /// The server judges the picks.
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
