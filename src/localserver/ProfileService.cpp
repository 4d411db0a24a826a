/*
 * Puts together public profiles from what a player has changed, the config data and made-up
 * defaults. `Find` decides whether an id belongs to a player, and `Of` builds the profile without
 * storing it. `Set` turns that result into stored state, which `Of` returns from then on.
 */
#include "localserver/ProfileService.h"

#include <set>

#include "base/CompositeFormat.h"
#include "base/Crypto.h"
#include "localserver/AssetsService.h"
#include "localserver/NotificationsService.h"
#include "localserver/Server.h"
#include "zek/assets/profile/common/playerprofile.pb.h"
#include "zek/services/profile/game/v1/playerprofile.methods.h"

namespace localserver {

using namespace zek::services::profile::game::v1;

ProfileService::ProfileService(Server& server)
    : _server(server),
      _assets(server.Get<AssetsService>()),
      _notifications(server.Get<NotificationsService>()) {
    server.Handle(ProfileServiceMethods::Lookup, [this](const LookupRequest& request, Player&) {
        LookupResponse response;
        for (const std::string& id : request.entity_i_ds()) {
            // Unknown ids are left out, so the answer can hold fewer profiles than the request has
            // ids.
            if (Player* const player = Find(id)) *response.add_profiles() = Of(*player);
        }
        return response;
    });
}

std::vector<std::string> ProfileService::Ids() const {
    // A fictional player can have stored state as well; the set keeps such an id from appearing
    // twice.
    std::set<std::string> ids;
    for (const auto& [id, profile] : _assets.All<PlayerProfile>()) ids.insert(id);
    for (std::string& id : _server.Players.Ids()) ids.insert(std::move(id));
    return {ids.begin(), ids.end()};
}

Player* ProfileService::Find(const std::string& id) {
    if (!_assets.Find<PlayerProfile>(id)) return _server.Players.Find(id);
    // A fictional player may have no state yet, so `Run` creates it. Other ids go through
    // `Players.Find`, which doesn't create anyone.
    return _server.Players.Run(id, [](Player& player) { return &player; });
}

/// Profiles are stored only after a change.
ProfileService::PlayerProfile ProfileService::Of(Player& player) const {
    const auto& changed = player.State<PlayerProfile>();
    if (!changed.entity_i_d().empty()) return changed;
    const auto madeUp = _assets.Find<PlayerProfile>(player.Id());
    PlayerProfile profile = madeUp ? *madeUp : PlayerProfile();
    profile.set_entity_i_d(player.Id());
    auto& details = *profile.mutable_details()->mutable_fields();
    if (!details.contains("name")) details["name"].set_string_value("Rookie");
    if (!details.contains("tag")) {
        const std::string digest = base::Sha256(player.Id());
        // The tag depends on the id alone, so it stays the same without being stored. The casts
        // keep bytes above 127 from becoming negative. For example, the bytes 39 and 58 give 39 *
        // 256 + 58 = 10042, which becomes "#0042".
        const int number = static_cast<uint8_t>(digest[0]) * 256 + static_cast<uint8_t>(digest[1]);
        details["tag"].set_string_value("#" + base::FormatOne(number % 10000, "0000"));
    }
    return profile;
}

std::string ProfileService::NameOf(const std::string& id) {
    Player* const player = Find(id);
    return player ? Of(*player).details().fields().at("name").string_value() : "";
}

void ProfileService::Set(Player& player, const std::string& key, Value value) {
    auto& profile = player.State<PlayerProfile>();
    // Stores the whole profile, not just the changed detail. Its id is then set, so later changes
    // to the config data no longer show for this player.
    profile = Of(player);
    (*profile.mutable_details()->mutable_fields())[key] = std::move(value);
    zek::assets::profile::common::PlayerProfileChanged push;
    *push.mutable_profile() = profile;
    player.Push(push);
    // Captures copies, because the callback runs later and must not rely on `player` or `profile`.
    _server.Players.Then([this, push, id = player.Id()] {
        if (_notifications.IsOtherConnected(id)) _notifications.Push(push);
    });
}

void ProfileService::Set(Player& player, const std::string& key, const std::string& text) {
    Value value;
    value.set_string_value(text);
    Set(player, key, std::move(value));
}

}  // namespace localserver
