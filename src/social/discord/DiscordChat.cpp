/*
 * Tracks one conversation: its newest message, its unread count and the time up to which the
 * player has read it. Live messages, summaries passed to Update() and fetched history all feed
 * this state, in whatever order they arrive, so message ids and the read mark move forward only,
 * until ResetChannel() clears the ids. The coroutines keep the object alive through
 * shared_from_this(). After waiting, they compare the generation or the Discord id and check for
 * disposal, so that a reply for an abandoned conversation doesn't change the state.
 */
#include "social/discord/DiscordChat.h"

#include <algorithm>

#include "social/discord/DiscordChats.h"
#include "social/discord/MemberActions.h"

namespace social {

DiscordChat::DiscordChat(DiscordChats& chats, uint64_t discordId, MemberPtr member, bool hasChannel)
    : _chats(chats),
      _playerId(chats.PlayerId()),
      _discordId(discordId),
      _member(std::move(member)),
      _hasChannel(hasChannel) {}

// The object must already belong to a shared_ptr, because LoadLastRead() calls shared_from_this().
// The constructor therefore couldn't do this work.
void DiscordChat::Start() {
    // Compare with the current id each time, because it may change.
    _incoming = _chats.IncomingMessages().Subscribe([this](const ChatMessagePtr& message) {
        if (message->ToDiscordId != _discordId) return;
        const auto self = shared_from_this();  // a subscriber may end the conversation
        // Update the state first, so that subscribers see the new last message and unread count.
        OnIncomingMessage(message);
        _messages.OnNext(message);
    });
    base::FireAndForget(LoadLastRead());
}

void DiscordChat::Dispose() {
    _isDisposed = true;
    _incoming.End();
}

base::Observable<ProfilePtr> DiscordChat::Profile() const {
    return _member.SelectSwitch([](const MemberPtr& member) { return member->Profile(); });
}

// The time is derived from the id, so it is known even if a summary gave the id without the
// message.
std::optional<base::UtcTime> DiscordChat::LastMessageAt() const {
    if (!_lastMessageId) return std::nullopt;
    return DiscordUtils::SnowflakeTime(_lastMessageId);
}

void DiscordChat::Update(const MemberPtr& member, uint64_t lastMessageId,
                         const ChatMessagePtr& lastMessage) {
    // An equal id also replaces the message, so a newer snapshot of the same message is taken
    // over. A null message leaves the known one in place.
    if (lastMessage && lastMessageId >= _lastMessageId) _lastMessage = lastMessage;
    const bool isNewer = SetLastMessageId(lastMessageId);
    if (_member.Value() != member) _member.OnNext(member);
    if (isNewer) RefreshUnreadFromSummary();
}

void DiscordChat::Rekey(uint64_t discordId) {
    // The read mark survives the reset. A load still running for the old id notices the new id and
    // gives up.
    _discordId = discordId;
    ResetChannel();
    // Merge with the read mark stored under the new id.
    base::FireAndForget(LoadLastRead());
}

void DiscordChat::ResetChannel() {
    // Makes FetchHistory() and Send() ignore replies to requests that are already under way.
    ++_channelGeneration;
    _hasChannel = false;
    _lastMessage = nullptr;
    _lastMessageId = _countedMessageId = 0;
    _historyFetch = {};
    _unreadCount.SetValue(0);
}

bool DiscordChat::SetLastMessageId(uint64_t id) {
    if (id <= _lastMessageId) return false;
    _lastMessageId = id;
    return true;
}

void DiscordChat::RefreshUnreadFromSummary() {
    if (!_isLastReadLoaded || _isDisposed) return;
    // A summary doesn't say how many messages are unread, just that the last one is. A count of 0
    // becomes 1, whereas 3 stays 3.
    const bool isUnread = _lastMessageId && *LastMessageAt() > _lastReadAt;
    _unreadCount.SetValue(isUnread ? std::max(_unreadCount.Value(), 1) : 0);
}

void DiscordChat::OnIncomingMessage(const ChatMessagePtr& message) {
    _hasChannel = true;
    if (SetLastMessageId(message->MessageId)) _lastMessage = message;
    // Must be determined before the next line raises the limit. If a history up to id 50 has been
    // counted, message 50 arriving late isn't counted again.
    const bool isCounted = message->MessageId <= _countedMessageId;
    _countedMessageId = std::max(_countedMessageId, message->MessageId);
    if (message->SentAt <= _lastReadAt) return;

    const int32_t unread = _unreadCount.Value();
    const bool isSeen = message->FromSelf || (_onChatScreen && !message->IsNotice);
    // A notice moves the mark if nothing is unread. Otherwise the mark would also pass the unread
    // messages before it, and they would be lost from the count after a restart.
    if (isSeen || (message->IsNotice && unread == 0)) {
        MoveLastRead(message->SentAt);
        base::FireAndForget(StoreLastRead());
    }
    if (isSeen) {
        _unreadCount.OnNext(0);
    } else if (!message->IsNotice && !isCounted) {
        _unreadCount.OnNext(unread + 1);
    }
}

base::Task<> DiscordChat::ReadAll() {
    const auto hold = _chats.Hold();
    const auto self = shared_from_this();
    const auto last = LastMessageAt();
    const bool isNews = last && MoveLastRead(*last);
    // Do this first, because more messages may arrive while the mark is stored.
    if (!_isDisposed) _unreadCount.OnNext(0);
    if (isNews) co_await StoreLastRead();
}

// --- The history.

base::Task<ChatMessages> DiscordChat::GetHistory(int32_t limit) {
    const auto hold = _chats.Hold();
    const auto self = shared_from_this();
    if (!_hasChannel) co_return ChatMessages();
    // A fetch under way is shared if it covers the request: while 15 messages are being fetched, a
    // request for 10 joins in, but one for 20 or for all starts another fetch.
    const bool isUnderWay =
        _historyFetch && (_historyFetchLimit <= 0 || (limit > 0 && limit <= _historyFetchLimit));
    if (!isUnderWay) {
        _historyFetchLimit = limit;
        _historyFetch = FetchHistory(limit);
    }
    const auto fetch = _historyFetch;
    co_await fetch.Ended();
    // Forget a finished fetch, so that the next request reads anew. A newer fetch that has taken
    // its place and is still running is kept.
    if (_historyFetch && _historyFetch.IsDone()) _historyFetch = {};
    co_return co_await fetch;
}

base::Task<ChatMessages> DiscordChat::FetchHistory(int32_t limit) {
    const auto hold = _chats.Hold();
    const auto self = shared_from_this();
    const int generation = _channelGeneration;
    ChatMessages history = co_await _chats.GetHistoryByDiscordId(_discordId, limit);
    if (generation == _channelGeneration && !_isDisposed && !history.empty()) {
        ApplyHistory(history, limit);
    }
    co_return history;
}

void DiscordChat::ApplyHistory(const ChatMessages& history, int32_t limit) {
    const ChatMessagePtr& newest = history.front();
    // A message may have arrived after the history was fetched.
    const bool isOld = newest->MessageId < _lastMessageId;
    if (!isOld) _lastMessage = newest;
    SetLastMessageId(newest->MessageId);
    _countedMessageId = std::max(_countedMessageId, newest->MessageId);
    // Without the stored mark, old messages would look unread. LoadLastRead() sets the count
    // later.
    if (!_isLastReadLoaded) return;

    // Writing a message implies having read those before it. Without a message of the player's
    // own, the time keeps its default and the mark doesn't move.
    base::UtcTime ownLatest;
    for (const ChatMessagePtr& message : history) {
        if (message->FromSelf) ownLatest = std::max(ownLatest, message->SentAt);
    }
    if (MoveLastRead(ownLatest)) base::FireAndForget(StoreLastRead());

    const auto isRead = [&](const ChatMessagePtr& message) {
        return message->SentAt <= _lastReadAt;
    };
    auto unread =
        static_cast<int32_t>(std::ranges::count_if(history, [&](const ChatMessagePtr& message) {
            return !message->FromSelf && !message->IsNotice && !isRead(message);
        }));
    // If a full page contains only unread messages, there may be more of them before it.
    const bool isPart = limit > 0 && static_cast<int64_t>(history.size()) >= limit &&
                        std::ranges::none_of(history, isRead);
    // With three unread messages, a page of one finds just one, so the 3 is kept. The same goes
    // for messages that arrived after the history was fetched.
    if (isPart || isOld) unread = std::max(unread, _unreadCount.Value());
    _unreadCount.OnNext(unread);
}

// --- Writing.

base::Task<ChatMessagePtr> DiscordChat::Send(std::string content) {
    const auto hold = _chats.Hold();
    const auto self = shared_from_this();
    const int generation = _channelGeneration;
    ChatMessagePtr message = co_await _chats.SendMessageByDiscordId(
        _discordId, Member()->PlayerId(), std::move(content));
    if (generation != _channelGeneration || _isDisposed) co_return message;
    _hasChannel = true;
    if (SetLastMessageId(message->MessageId)) {
        _lastMessage = message;
        if (MoveLastRead(*LastMessageAt())) co_await StoreLastRead();
    }
    co_return message;
}

void DiscordChat::OpenExternally(const ChatMessagePtr& message) const {
    _chats.OpenMessageInDiscord(message->ChannelId, message->MessageId);
}

// --- The read mark.

base::Task<> DiscordChat::LoadLastRead() {
    const auto hold = _chats.Hold();
    const auto self = shared_from_this();
    const uint64_t discordId = _discordId;
    const base::UtcTime stored = co_await _chats.GetLastRead(_playerId, discordId);
    if (discordId != _discordId || _isDisposed) co_return;
    // The later mark wins. If the player has read on during the load, the stored mark is outdated
    // and gets overwritten.
    if (stored >= _lastReadAt) {
        _lastReadAt = stored;
        _storedLastRead = {discordId, stored};
    } else {
        base::FireAndForget(StoreLastRead());
    }
    _isLastReadLoaded = true;
    RefreshUnreadFromSummary();
}

bool DiscordChat::MoveLastRead(base::UtcTime time) {
    if (time <= _lastReadAt) return false;
    _lastReadAt = time;
    return true;
}

base::Task<> DiscordChat::StoreLastRead() {
    // At most one loop stores at a time. If the mark moves on while it runs, the loop notices
    // before it ends, so its task serves the new caller too.
    if (!_storing || _storing.IsDone()) _storing = KeepStoringLastRead();
    return _storing;
}

base::Task<> DiscordChat::KeepStoringLastRead() {
    const auto hold = _chats.Hold();
    const auto self = shared_from_this();
    // Store the marks one after the other, so that the latest one is stored last.
    for (auto mark = std::pair(_discordId, _lastReadAt); mark != _storedLastRead;
         mark = {_discordId, _lastReadAt}) {
        co_await _chats.SetLastRead(_playerId, mark.first, mark.second);
        // Record the mark that was written, not the current one. If the mark moved from 10 to 12
        // and 15 during the write of 10, the loop goes on with 15 and skips 12.
        _storedLastRead = mark;
    }
}

}  // namespace social
