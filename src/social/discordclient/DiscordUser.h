#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace social {

// Discord users and their activities. The values of the enumerations are Discord's own.

enum class DiscordRelationshipType : int32_t {
    None,
    Friend,
    Blocked,
    PendingIncoming,
    PendingOutgoing,
    Implicit,
    Suggestion
};

/// The local user's relationships to another user: on Discord itself, and only in this game.
struct DiscordRelationship {
    uint64_t UserId = 0;
    DiscordRelationshipType DiscordType = DiscordRelationshipType::None;
    DiscordRelationshipType GameType = DiscordRelationshipType::None;

    bool operator==(const DiscordRelationship&) const = default;
};

enum class DiscordStatus : int32_t {
    Online,
    Offline,
    Blocked,
    Idle,
    Dnd,
    Invisible,
    Streaming,
    Unknown
};

/// What a user is playing, as Discord shows it to others.
struct DiscordActivity {
    struct ActivityParty {
        std::string Id;
        int32_t CurrentSize = 0;
        int32_t MaxSize = 0;
        bool operator==(const ActivityParty&) const = default;
    };

    /// Flags that can be combined.
    enum Platforms : int32_t { Desktop = 1, IOS = 8, Android = 16 };

    std::optional<uint64_t> ApplicationId;
    std::string Name;
    int32_t SupportedPlatforms = 0;
    std::string Details;
    std::string State;
    std::optional<ActivityParty> Party;
    /// Given to those who accept an invite.
    std::string JoinSecret;
    /// In seconds since 1970; 0 if not set.
    int64_t Start = 0;

    bool operator==(const DiscordActivity&) const = default;
};

/// The kind of account that a person has outside the game.
enum class ExternalAccountType : int32_t { None, Guest, FullAccount };

/// A snapshot of a Discord user. Each change creates a new object.
struct DiscordUser {
    uint64_t Id = 0;
    std::string Username;
    /// The name chosen for a full account. Use `DisplayName` to show a user.
    std::string GlobalName;
    /// True if a game has created the account for a player who has none of their own.
    bool IsProvisional = false;
    std::string AvatarUrl;
    DiscordStatus Status = DiscordStatus::Offline;
    std::optional<DiscordActivity> GameActivity;
    /// The user's ids in the games linked to the account, as provided by each game.
    std::vector<std::string> ProviderIssuedUserIds;
    /// Nullopt for the local user and for strangers.
    std::optional<DiscordRelationship> Relationship;

    bool operator==(const DiscordUser&) const = default;

    // The user as an account outside the game.
    std::string ExternalId() const { return std::to_string(Id); }
    const std::string& ExternalName() const { return Username; }
    social::ExternalAccountType ExternalAccountType() const {
        using enum social::ExternalAccountType;
        return IsProvisional ? Guest : FullAccount;
    }
    const std::string& DisplayName() const { return IsProvisional ? Username : GlobalName; }
};

using DiscordUserPtr = std::shared_ptr<const DiscordUser>;

}  // namespace social
