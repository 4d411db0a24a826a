#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <variant>

#include "zek/assets/profile/common/playerprofile.fwd.h"

namespace pursuits {

/// A player's decorations by kind. Each is a text, a number or a flag.
using Decorations = std::map<std::string, std::variant<std::string, double, bool>>;

/// A snapshot of how a player appears to others. Fields are empty if the profile lacks them, or has
/// them in another format.
struct UsernamePlayerProfile {
    using PlayerProfile = zek::assets::profile::common::PlayerProfile;

    std::string PlayerID;
    std::string Name;
    std::string Username;     ///< the name, directly followed by the tag
    std::string DisplayName;  ///< the username, unless the player has another display name
    std::string Tag;          ///< distinguishes players with the same name
    std::string ProfileImage;
    pursuits::Decorations Decorations;

    void FromPlayerProfile(const PlayerProfile& profile);

    /// Returns the display name, but without the tag if that is the username.
    const std::string& ShortName() const { return DisplayName == Username ? Name : DisplayName; }

    bool operator==(const UsernamePlayerProfile&) const = default;
};

/// The profile with the game's own additions.
struct TrovPlayerProfile : UsernamePlayerProfile {
    int32_t Level = 1;
    bool BlocksIncomingRequests = false;  ///< rejects friend requests
    bool Blocked = false;

    static TrovPlayerProfile Map(const PlayerProfile& profile);

    /// Values of the game that the profile lacks remain unchanged.
    void FromPlayerProfile(const PlayerProfile& profile);

    /// The frame of the profile image; empty if there is none.
    std::string Frame() const;
    void SetFrame(std::string frame) { Decorations["frame"] = std::move(frame); }

    bool operator==(const TrovPlayerProfile&) const = default;
};

}  // namespace pursuits
