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

/// The result of an operation on Discord.
struct DiscordResult {
    DiscordErrorType Type = DiscordErrorType::None;
    std::string Error;
    int32_t ErrorCode = 0;
    int32_t HttpStatus = 0;
    std::string ResponseBody;
    /// How many seconds to wait before the same operation is repeated; 0 if there is no limit.
    double RetryAfter = 0;

    bool IsSuccessful() const { return Type == DiscordErrorType::None; }
};

/// A result together with the requested value, which is set only on success.
template <class T>
struct DiscordAnswer {
    DiscordResult Result;
    T Value{};
};

/// Operations that change the relationship between two users.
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

/// The player's permission for the game to use their account.
struct DiscordAuthorization {
    std::string Code;
    /// Proves that the code is redeemed by whoever has requested it.
    std::string CodeVerifier;
    std::string RedirectUri;
};

struct DiscordMessage {
    /// The content of a message in addition to its text.
    struct Content {
        int32_t Type = 0;
        std::string Title;
        uint8_t Count = 0;
    };

    uint64_t Id = 0;
    uint64_t ChannelId = 0;
    uint64_t AuthorId = 0;
    /// Always the other participant, even if the local user has received the message.
    uint64_t RecipientId = 0;
    std::string Text;
    /// In milliseconds since 1970; 0 if the message was never edited.
    int64_t EditedAt = 0;
    /// True if the message comes from Discord itself.
    bool IsDisclosure = false;
    std::optional<Content> AdditionalContent;
};

using DiscordMessagePtr = std::shared_ptr<const DiscordMessage>;

/// A conversation and its latest message.
struct DiscordMessageSummary {
    uint64_t UserId = 0;
    uint64_t LastMessageId = 0;
};

/// An invite to join what the sender is playing.
struct DiscordActivityInvite {
    uint64_t MessageId = 0;
    uint64_t SenderId = 0;
};

/// Discord on this device, signed in as one user. Several clients for different users can exist
/// side by side.
///
/// Main thread only; events arrive there, too. Each operation completes with a result, at the
/// latest when the client is destroyed. No events arrive after that.
class DiscordClient {
public:
    struct Events {
        std::function<void(const std::string& message, DiscordLogSeverity)> Log;
        std::function<void(DiscordClientStatus, DiscordErrorType, int32_t detail)> StatusChanged;
        /// A relationship with that user has begun, changed or ended.
        std::function<void(uint64_t userId)> RelationshipChanged;
        std::function<void(uint64_t userId)> UserUpdated;
        std::function<void(const DiscordActivityInvite&)> InviteCreated, InviteUpdated;
        std::function<void(uint64_t messageId)> MessageCreated, MessageUpdated;
        std::function<void(uint64_t messageId, uint64_t channelId)> MessageDeleted;
        std::function<void()> TokenExpired;
    };
    using Factory = std::function<std::unique_ptr<DiscordClient>(Events)>;

    virtual ~DiscordClient() = default;

    /// Returns null if Discord isn't available.
    static std::unique_ptr<DiscordClient> Create(Events events);
    /// Sets the function that creates clients. An empty function makes Discord unavailable.
    static void SetFactory(Factory factory);

    // To sign in, set a token first and then connect. Later tokens replace the first one.
    virtual base::Task<DiscordResult> UpdateToken(std::string token) = 0;
    virtual void Connect() = 0;
    virtual void Disconnect() = 0;
    /// Asks the player to sign in with their own account, and waits for as long as that takes.
    virtual base::Task<DiscordAnswer<DiscordAuthorization>> Authorize(uint64_t applicationId) = 0;

    // These return null or nothing for strangers, and before the client is ready.
    virtual DiscordUserPtr CurrentUser() const = 0;
    virtual DiscordUserPtr GetUser(uint64_t id) const = 0;
    virtual std::vector<DiscordRelationship> GetRelationships() const = 0;
    virtual DiscordMessagePtr GetMessage(uint64_t id) const = 0;
    /// Returns the participants of a channel, including the local user.
    virtual std::vector<uint64_t> GetChannelRecipients(uint64_t channelId) const = 0;
    virtual bool CanOpenMessageInDiscord(uint64_t messageId) const = 0;
    virtual bool IsInviteValid(const DiscordActivityInvite& invite) const = 0;

    virtual base::Task<DiscordResult> UpdateProvisionalAccountDisplayName(std::string name) = 0;
    virtual base::Task<DiscordResult> UpdateRichPresence(DiscordActivity activity) = 0;
    virtual base::Task<DiscordResult> ChangeFriendship(DiscordFriendOperation operation,
                                                       uint64_t userId) = 0;

    virtual base::Task<DiscordAnswer<std::vector<DiscordMessageSummary>>>
    GetUserMessageSummaries() = 0;
    /// Returns up to `limit` messages, or all of them unless `limit` is positive. The newest comes
    /// first.
    virtual base::Task<DiscordAnswer<std::vector<DiscordMessagePtr>>> GetUserMessagesWithLimit(
        uint64_t userId, int32_t limit) = 0;
    /// Returns the id of the new message.
    virtual base::Task<DiscordAnswer<uint64_t>> SendUserMessage(uint64_t userId,
                                                                std::string text) = 0;
    /// Tells Discord whether the player is looking at messages, so that it needn't send
    /// notifications.
    virtual void SetShowingChat(bool isShowing) = 0;

    virtual base::Task<DiscordResult> SendActivityInvite(uint64_t userId, std::string text) = 0;
    /// Returns the join secret of the sender's activity.
    virtual base::Task<DiscordAnswer<std::string>> AcceptActivityInvite(
        DiscordActivityInvite invite) = 0;
};

}  // namespace social
