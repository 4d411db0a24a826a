#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "base/Task.h"
#include "social/discord/DiscordMember.h"
#include "social/discordclient/DiscordClient.h"

namespace social {

/// What belongs to one player from login to logout: the client that is signed in for him, and whom
/// it knows. Whoever has waited for anything asks first whether it `IsOver`. Main thread.
struct DiscordSession {
    explicit DiscordSession(std::string playerId) : PlayerId(std::move(playerId)) {}

    const std::string PlayerId;
    /// None before the first token, and when it is over.
    std::unique_ptr<DiscordClient> Client;
    bool IsOver = false;

    bool IsReady = false;
    /// Ends when the client is ready for the first time, or the session is over.
    base::TaskCompletionSource<> Ready;

    /// The game, as Discord knows it.
    uint64_t AppId = 0;
    /// One for each Discord user of whom anybody has asked.
    std::unordered_map<uint64_t, DiscordMemberPtr> Members;
    /// Ended when the player is asked for his account again: the former question doesn't count.
    base::TaskCompletionSource<> AskedAgain;

    DiscordUserPtr LocalUser() const { return Client ? Client->CurrentUser() : nullptr; }
    DiscordUserPtr GetUser(uint64_t id) const { return Client ? Client->GetUser(id) : nullptr; }
};

using DiscordSessionPtr = std::shared_ptr<DiscordSession>;

}  // namespace social
