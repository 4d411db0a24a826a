#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <variant>

#include "zek/assets/profile/common/playerprofile.fwd.h"

namespace pursuits {

/// What adorns a player, by its kind: a text, a number or a flag.
using Decorations = std::map<std::string, std::variant<std::string, double, bool>>;

/// Who a player is for others, as the profile said when this was made. What it doesn't say, or says
/// in another way than expected, is empty.
struct UsernamePlayerProfile {
    using PlayerProfile = zek::assets::profile::common::PlayerProfile;

    std::string PlayerID;
    std::string Name;
    std::string Username;     ///< the name and, right behind it, the tag
    std::string DisplayName;  ///< the username where the player has no other
    std::string Tag;          ///< tells players of the same name apart
    std::string ProfileImage;
    pursuits::Decorations Decorations;

    void FromPlayerProfile(const PlayerProfile& profile);

    bool operator==(const UsernamePlayerProfile&) const = default;
};

/// The same with what the game adds.
struct TrovPlayerProfile : UsernamePlayerProfile {
    int32_t Level = 1;
    bool BlocksIncomingRequests = false;  ///< of those who would be friends
    bool Blocked = false;

    static TrovPlayerProfile Map(const PlayerProfile& profile);

    /// Keeps the values of the game's own that the profile doesn't say.
    void FromPlayerProfile(const PlayerProfile& profile);

    /// The frame of the picture; empty for none.
    std::string Frame() const;
    void SetFrame(std::string frame) { Decorations["frame"] = std::move(frame); }

    bool operator==(const TrovPlayerProfile&) const = default;
};

}  // namespace pursuits
