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

/// A message as it was when this was made.
struct DiscordChatMessage {
    uint64_t MessageId = 0;
    /// 0 where Discord hasn't told.
    uint64_t ChannelId = 0;
    uint64_t FromDiscordId = 0;
    /// The other player's account, also in messages that the player has received.
    uint64_t ToDiscordId = 0;
    MemberPtr From, To;
    std::string Content;
    base::UtcTime SentAt;
    std::optional<base::UtcTime> EditedAt;
    bool FromSelf = false;
    /// Discord itself says something.
    bool IsNotice = false;
    std::optional<ChatMedia> Media;
    bool CanOpenExternally = false;

    std::string ID() const { return std::to_string(MessageId); }
};

using ChatMessagePtr = std::shared_ptr<const DiscordChatMessage>;
using ChatMessages = std::vector<ChatMessagePtr>;

/// What the player and one other write to each other, and how much of it he hasn't read, which
/// outlasts the program. Lives on for whoever holds it, but hears of nothing once another player
/// has logged in. Main thread.
class DiscordChat : public std::enable_shared_from_this<DiscordChat> {
public:
    DiscordChat(DiscordChats& chats, uint64_t discordId, MemberPtr member, bool hasChannel);

    MemberPtr Member() const { return _member.Value(); }
    /// The member changes with his account.
    base::Observable<MemberPtr> MemberObservable() const { return _member; }
    base::Observable<ProfilePtr> Profile() const;
    /// Null while none is known.
    ChatMessagePtr LastMessage() const { return _lastMessage; }
    std::optional<base::UtcTime> LastMessageAt() const;
    /// Each new one, the player's own included.
    base::Observable<ChatMessagePtr> MessagesObservable() const { return _messages; }
    base::Observable<int32_t> UnreadCount() const { return _unreadCount; }

    base::Task<> ReadAll();
    /// What comes while the player sees the conversation is read.
    void SetOnChatScreen(bool onChatScreen) { _onChatScreen = onChatScreen; }
    /// The newest first, at most `limit` of them, or all without a positive one.
    base::Task<ChatMessages> GetHistory(int32_t limit);
    /// Gives the message as it went out: the server filters words.
    base::Task<ChatMessagePtr> Send(std::string content);
    void OpenExternally(const ChatMessagePtr& message) const;

    // For the chats alone.

    uint64_t DiscordId() const { return _discordId; }
    bool HasChannel() const { return _hasChannel; }
    void MarkChannel() { _hasChannel = true; }
    /// Counts what is unread from now on.
    void Start();
    /// `lastMessageId` may be 0 and `lastMessage` null: then nothing is known of them.
    void Update(const MemberPtr& member, uint64_t lastMessageId, const ChatMessagePtr& lastMessage);
    /// Called when the other player has another account.
    void Rekey(uint64_t discordId);
    /// The messages were those of another account of the player's.
    void ResetChannel();
    void Dispose();

private:
    void OnIncomingMessage(const ChatMessagePtr& message);
    /// Whether it is the newest one so far.
    bool SetLastMessageId(uint64_t id);
    void RefreshUnreadFromSummary();
    base::Task<ChatMessages> FetchHistory(int32_t limit);
    void ApplyHistory(const ChatMessages& history, int32_t limit);

    // The read mark. Nothing that was sent until then is unread.
    base::Task<> LoadLastRead();
    /// Moves the mark of what was read, only forward. False if it stays.
    bool MoveLastRead(base::UtcTime time);
    base::Task<> StoreLastRead();
    base::Task<> KeepStoringLastRead();

    DiscordChats& _chats;
    const std::string _playerId;  ///< whose it is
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
    uint64_t _countedMessageId = 0;  ///< up to it, none counts as unread again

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
