#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "base/AsyncSemaphore.h"
#include "base/Task.h"
#include "social/discord/DiscordMember.h"
#include "social/discordclient/DiscordClient.h"

namespace social {

/// Everything that belongs to one player from login to logout: the signed-in client and the users
/// known to it. Check `IsOver` after every `co_await`. Main thread only.
struct DiscordSession {
    explicit DiscordSession(std::string playerId) : PlayerId(std::move(playerId)) {}

    const std::string PlayerId;
    /// Null before the first token and after the end of the session.
    std::unique_ptr<DiscordClient> Client;
    bool IsOver = false;

    bool IsReady = false;
    /// Completes when the client is ready for the first time, or the session ends.
    base::TaskCompletionSource<> Ready;

    /// The id of the game on Discord.
    uint64_t AppId = 0;
    /// One member for each Discord user who has been asked for.
    std::unordered_map<uint64_t, DiscordMemberPtr> Members;
    /// Held while a message is being sent, so that a later one doesn't overtake it.
    base::AsyncSemaphore OneMessage;
    /// Completes when the player is asked to sign in again, which makes the previous request
    /// obsolete.
    base::TaskCompletionSource<> AskedAgain;

    DiscordUserPtr LocalUser() const { return Client ? Client->CurrentUser() : nullptr; }
    DiscordUserPtr GetUser(uint64_t id) const { return Client ? Client->GetUser(id) : nullptr; }
};

using DiscordSessionPtr = std::shared_ptr<DiscordSession>;

}  // namespace social
