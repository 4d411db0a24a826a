/*
 * Declares a DiscordClient that sends its work through a CallInvoker instead of to Discord itself.
 * Install puts such a client in place for a given platform configuration and ties its use to the
 * returned subscription. Changes and message traffic return tasks that carry a DiscordResult or a
 * DiscordAnswer, while lookups of users, relationships and messages return at once.
 */
#pragma once

#include <memory>
#include <vector>

#include "base/Subscription.h"
#include "platform/core/net/CallInvoker.h"
#include "social/discordclient/DiscordClient.h"

namespace localserver::discord {
// Forward declarations are enough here, because the two types appear only in aliases and in the
// signature of ResultOf.
class Answer;
class Request;
}  // namespace localserver::discord

namespace platform {
struct Config;
}

namespace social {

/// A client for the Discord network that the local server simulates.
class LocalDiscordClient : public DiscordClient {
public:
    /// Makes this the device's Discord client until the subscription ends.
    static base::Subscription Install(const platform::Config& server);

    LocalDiscordClient(std::shared_ptr<platform::CallInvoker> server, Events events);
    ~LocalDiscordClient() override;

    base::Task<DiscordResult> UpdateToken(std::string token) override;
    void Connect() override;
    void Disconnect() override;
    base::Task<DiscordAnswer<DiscordAuthorization>> Authorize(uint64_t applicationId) override;

    // These lookups return plain values and no task, so a caller gets what is known at that moment
    // and can't wait for the server.
    DiscordUserPtr CurrentUser() const override;
    DiscordUserPtr GetUser(uint64_t id) const override;
    std::vector<DiscordRelationship> GetRelationships() const override;
    DiscordMessagePtr GetMessage(uint64_t id) const override;
    std::vector<uint64_t> GetChannelRecipients(uint64_t channelId) const override;
    bool CanOpenMessageInDiscord(uint64_t messageId) const override;
    bool IsInviteValid(const DiscordActivityInvite& invite) const override;

    base::Task<DiscordResult> UpdateProvisionalAccountDisplayName(std::string name) override;
    base::Task<DiscordResult> UpdateRichPresence(DiscordActivity activity) override;
    base::Task<DiscordResult> ChangeFriendship(DiscordFriendOperation operation,
                                               uint64_t userId) override;

    base::Task<DiscordAnswer<std::vector<DiscordMessageSummary>>> GetUserMessageSummaries()
        override;
    base::Task<DiscordAnswer<std::vector<DiscordMessagePtr>>> GetUserMessagesWithLimit(
        uint64_t userId, int32_t limit) override;
    base::Task<DiscordAnswer<uint64_t>> SendUserMessage(uint64_t userId, std::string text) override;
    void SetShowingChat(bool isShowing) override;

    base::Task<DiscordResult> SendActivityInvite(uint64_t userId, std::string text) override;
    base::Task<DiscordAnswer<std::string>> AcceptActivityInvite(
        DiscordActivityInvite invite) override;

private:
    class Line;
    using Answer = localserver::discord::Answer;
    using Request = localserver::discord::Request;

    /// Static, because the client may be destroyed before the coroutine completes.
    static base::Task<DiscordResult> ResultOf(base::Task<Answer> answer);

    // The pointer is const, so a client keeps the same Line for its whole life. Shared ownership
    // lets a coroutine hold a copy that outlives the client.
    const std::shared_ptr<Line> _line;
};

}  // namespace social
