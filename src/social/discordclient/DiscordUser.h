#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace social {

// Who somebody is on Discord and what he does there, in Discord's own numbers.

enum class DiscordRelationshipType : int32_t {
    None,
    Friend,
    Blocked,
    PendingIncoming,
    PendingOutgoing,
    Implicit,
    Suggestion
};

/// How the local user stands to another one: on Discord itself, and in this game alone.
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

/// What a user plays, as others see it on Discord.
struct DiscordActivity {
    struct ActivityParty {
        std::string Id;
        int32_t CurrentSize = 0;
        int32_t MaxSize = 0;
        bool operator==(const ActivityParty&) const = default;
    };

    /// Several together.
    enum Platforms : int32_t { Desktop = 1, IOS = 8, Android = 16 };

    std::optional<uint64_t> ApplicationId;
    std::string Name;
    int32_t SupportedPlatforms = 0;
    std::string Details;
    std::string State;
    std::optional<ActivityParty> Party;
    /// Given to whoever accepts an invite.
    std::string JoinSecret;
    /// Seconds since 1970; 0 means never.
    int64_t Start = 0;

    bool operator==(const DiscordActivity&) const = default;
};

/// What kind of account somebody has outside the game.
enum class ExternalAccountType : int32_t { None, Guest, FullAccount };

/// A Discord user as he was when this was made. Whoever changes is another record.
struct DiscordUser {
    uint64_t Id = 0;
    std::string Username;
    /// What a full account calls itself; `DisplayName` is what to show.
    std::string GlobalName;
    /// The account was made by a game for a player who has none of his own.
    bool IsProvisional = false;
    std::string AvatarUrl;
    DiscordStatus Status = DiscordStatus::Offline;
    std::optional<DiscordActivity> GameActivity;
    /// Who he is in the games that he has linked, as each of them says it.
    std::vector<std::string> ProviderIssuedUserIds;
    /// None for the local user and for strangers.
    std::optional<DiscordRelationship> Relationship;

    bool operator==(const DiscordUser&) const = default;

    // The same as an account outside the game.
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
