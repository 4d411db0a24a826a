#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Task.h"
#include "social/discordclient/DiscordUser.h"

namespace social {

enum class DiscordClientStatus : int32_t { Disconnected, Connecting, Connected, Ready };

enum class DiscordLogSeverity : int32_t { Verbose = 1, Info, Warning, Error, None };

enum class DiscordErrorType : int32_t {
    None,
    NetworkError,
    HTTPError,
    ClientNotReady,
    Disabled,
    ClientDestroyed,
    ValidationError,
    Aborted,
    AuthorizationFailed,
    RPCError
};

/// How an operation on Discord ended.
struct DiscordResult {
    DiscordErrorType Type = DiscordErrorType::None;
    std::string Error;
    int32_t ErrorCode = 0;
    int32_t HttpStatus = 0;
    std::string ResponseBody;
    /// Seconds until Discord wants to see the same operation again; 0 means that it doesn't mind.
    double RetryAfter = 0;

    bool IsSuccessful() const { return Type == DiscordErrorType::None; }
};

/// A result with what the operation was for, which only a success has.
template <class T>
struct DiscordAnswer {
    DiscordResult Result;
    T Value{};
};

/// What changes how two users stand to each other.
enum class DiscordFriendOperation : int32_t {
    SendGameFriendRequest,
    AcceptGameFriendRequest,
    RejectGameFriendRequest,
    RemoveDiscordAndGameFriend,
    BlockUser,
    UnblockUser,
    SendDiscordFriendRequest,
    AcceptDiscordFriendRequest,
    RejectDiscordFriendRequest
};

/// The player has let the game use his account.
struct DiscordAuthorization {
    std::string Code;
    /// Proves that whoever redeems the code has asked for it.
    std::string CodeVerifier;
    std::string RedirectUri;
};

struct DiscordMessage {
    /// What a message has beside its text.
    struct Content {
        int32_t Type = 0;
        std::string Title;
        uint8_t Count = 0;
    };

    uint64_t Id = 0;
    uint64_t ChannelId = 0;
    uint64_t AuthorId = 0;
    /// Always the other side, also of what the local user has received.
    uint64_t RecipientId = 0;
    std::string Text;
    /// Milliseconds since 1970; 0 means never.
    int64_t EditedAt = 0;
    /// Discord itself says something.
    bool IsDisclosure = false;
    std::optional<Content> AdditionalContent;
};

using DiscordMessagePtr = std::shared_ptr<const DiscordMessage>;

/// A conversation and its latest message.
struct DiscordMessageSummary {
    uint64_t UserId = 0;
    uint64_t LastMessageId = 0;
};

/// Somebody asks the local user to join what he plays.
struct DiscordActivityInvite {
    uint64_t MessageId = 0;
    uint64_t SenderId = 0;
};

/// Discord on this device, signed in as one user. Several may live side by side, each another user.
///
/// Main thread, where the events come too. Each operation ends with a result, at the latest when
/// the client is destroyed; no event follows that.
class DiscordClient {
public:
    struct Events {
        std::function<void(const std::string& message, DiscordLogSeverity)> Log;
        std::function<void(DiscordClientStatus, DiscordErrorType, int32_t detail)> StatusChanged;
        /// One has begun, changed or ended with that user.
        std::function<void(uint64_t userId)> RelationshipChanged;
        std::function<void(uint64_t userId)> UserUpdated;
        std::function<void(const DiscordActivityInvite&)> InviteCreated, InviteUpdated;
        std::function<void(uint64_t messageId)> MessageCreated, MessageUpdated;
        std::function<void(uint64_t messageId, uint64_t channelId)> MessageDeleted;
        std::function<void()> TokenExpired;
    };
    using Factory = std::function<std::unique_ptr<DiscordClient>(Events)>;

    virtual ~DiscordClient() = default;

    /// Null where there is no Discord.
    static std::unique_ptr<DiscordClient> Create(Events events);
    /// Says how clients are made, until it is given none.
    static void SetFactory(Factory factory);

    // Signing in: a token first, then the connection. Later tokens replace the first.
    virtual base::Task<DiscordResult> UpdateToken(std::string token) = 0;
    virtual void Connect() = 0;
    virtual void Disconnect() = 0;
    /// Asks the player for his own account, for as long as he takes.
    virtual base::Task<DiscordAnswer<DiscordAuthorization>> Authorize(uint64_t applicationId) = 0;

    // What is known once the client is ready; null or empty before, and for strangers.
    virtual DiscordUserPtr CurrentUser() const = 0;
    virtual DiscordUserPtr GetUser(uint64_t id) const = 0;
    virtual std::vector<DiscordRelationship> GetRelationships() const = 0;
    virtual DiscordMessagePtr GetMessage(uint64_t id) const = 0;
    /// Who reads a channel, the local user included.
    virtual std::vector<uint64_t> GetChannelRecipients(uint64_t channelId) const = 0;
    virtual bool CanOpenMessageInDiscord(uint64_t messageId) const = 0;
    virtual bool IsInviteValid(const DiscordActivityInvite& invite) const = 0;

    virtual base::Task<DiscordResult> UpdateProvisionalAccountDisplayName(std::string name) = 0;
    virtual base::Task<DiscordResult> UpdateRichPresence(DiscordActivity activity) = 0;
    virtual base::Task<DiscordResult> ChangeFriendship(DiscordFriendOperation operation,
                                                       uint64_t userId) = 0;

    virtual base::Task<DiscordAnswer<std::vector<DiscordMessageSummary>>>
    GetUserMessageSummaries() = 0;
    /// The newest first, at most `limit` of them, or all without a positive one.
    virtual base::Task<DiscordAnswer<std::vector<DiscordMessagePtr>>> GetUserMessagesWithLimit(
        uint64_t userId, int32_t limit) = 0;
    /// Gives the new message's id.
    virtual base::Task<DiscordAnswer<uint64_t>> SendUserMessage(uint64_t userId,
                                                                std::string text) = 0;
    /// While the player sees the messages, Discord doesn't notify him of them.
    virtual void SetShowingChat(bool isShowing) = 0;

    virtual base::Task<DiscordResult> SendActivityInvite(uint64_t userId, std::string text) = 0;
    /// Gives the join secret of the sender's activity.
    virtual base::Task<DiscordAnswer<std::string>> AcceptActivityInvite(
        DiscordActivityInvite invite) = 0;
};

}  // namespace social
