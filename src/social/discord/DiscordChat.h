#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Observable.h"
#include "base/Subscription.h"
#include "base/Task.h"
#include "base/UtcTime.h"
#include "social/discord/ChatMessageChange.h"
#include "social/lists/ISocialServerList.h"

namespace social {

class DiscordChats;

/// A snapshot of a message.
struct DiscordChatMessage {
    uint64_t MessageId = 0;
    /// 0 if Discord hasn't provided it.
    uint64_t ChannelId = 0;
    uint64_t FromDiscordId = 0;
    /// The account of the other participant, even if the player has received the message.
    uint64_t ToDiscordId = 0;
    MemberPtr From, To;
    std::string Content;
    base::UtcTime SentAt;
    std::optional<base::UtcTime> EditedAt;
    bool FromSelf = false;
    /// True if the message comes from Discord itself.
    bool IsNotice = false;
    std::optional<ChatMedia> Media;
    bool CanOpenExternally = false;

    std::string ID() const { return std::to_string(MessageId); }
};

using ChatMessagePtr = std::shared_ptr<const DiscordChatMessage>;
using ChatMessages = std::vector<ChatMessagePtr>;

/// The conversation between the player and one other player. The number of unread messages is
/// preserved between runs of the program. The object can be kept after another player has logged
/// in, but is no longer updated. Main thread only.
class DiscordChat : public std::enable_shared_from_this<DiscordChat> {
public:
    DiscordChat(DiscordChats& chats, uint64_t discordId, MemberPtr member, bool hasChannel);

    MemberPtr Member() const { return _member.Value(); }
    /// Emits a new member whenever the other player's account changes.
    base::Observable<MemberPtr> MemberObservable() const { return _member; }
    base::Observable<ProfilePtr> Profile() const;
    /// Null if no message is known.
    ChatMessagePtr LastMessage() const { return _lastMessage; }
    std::optional<base::UtcTime> LastMessageAt() const;
    /// Emits each new message, including the player's own.
    base::Observable<ChatMessagePtr> MessagesObservable() const { return _messages; }
    base::Observable<int32_t> UnreadCount() const { return _unreadCount; }

    base::Task<> ReadAll();
    /// Messages that arrive while the conversation is on screen count as read.
    void SetOnChatScreen(bool onChatScreen) { _onChatScreen = onChatScreen; }
    /// Returns up to `limit` messages, or all of them unless `limit` is positive. The newest comes
    /// first.
    base::Task<ChatMessages> GetHistory(int32_t limit);
    /// Returns the message as it was sent, after the server has filtered its words.
    base::Task<ChatMessagePtr> Send(std::string content);
    void OpenExternally(const ChatMessagePtr& message) const;

    // Called by `DiscordChats` only.

    uint64_t DiscordId() const { return _discordId; }
    bool HasChannel() const { return _hasChannel; }
    void MarkChannel() { _hasChannel = true; }
    /// Starts counting unread messages.
    void Start();
    /// If the last message is unknown, `lastMessageId` is 0 and `lastMessage` is null.
    void Update(const MemberPtr& member, uint64_t lastMessageId, const ChatMessagePtr& lastMessage);
    /// Called when the other player uses another account.
    void Rekey(uint64_t discordId);
    /// Discards all messages, because they belong to another account of the player.
    void ResetChannel();
    void Dispose();

private:
    void OnIncomingMessage(const ChatMessagePtr& message);
    /// Returns true if this is the newest message so far.
    bool SetLastMessageId(uint64_t id);
    void RefreshUnreadFromSummary();
    base::Task<ChatMessages> FetchHistory(int32_t limit);
    void ApplyHistory(const ChatMessages& history, int32_t limit);

    // The read mark. All messages sent up to that time count as read.
    base::Task<> LoadLastRead();
    /// Moves the read mark forward. Returns false if `time` isn't later than the current mark.
    bool MoveLastRead(base::UtcTime time);
    base::Task<> StoreLastRead();
    base::Task<> KeepStoringLastRead();

    DiscordChats& _chats;
    const std::string _playerId;  ///< the player to whom the conversation belongs
    uint64_t _discordId;
    const base::BehaviorSubject<MemberPtr> _member;
    const base::BehaviorSubject<int32_t> _unreadCount;
    const base::Subject<ChatMessagePtr> _messages;
    bool _onChatScreen = false;
    bool _isDisposed = false;

    bool _hasChannel;
    int _channelGeneration = 0;
    ChatMessagePtr _lastMessage;
    uint64_t _lastMessageId = 0;
    uint64_t _countedMessageId = 0;  ///< messages up to this one aren't counted again

    base::UtcTime _lastReadAt;
    bool _isLastReadLoaded = false;
    std::pair<uint64_t, base::UtcTime> _storedLastRead;
    base::Task<> _storing;

    base::Task<ChatMessages> _historyFetch;
    int32_t _historyFetchLimit = 0;
    base::Subscription _incoming;
};

using DiscordChatPtr = std::shared_ptr<DiscordChat>;

}  // namespace social
