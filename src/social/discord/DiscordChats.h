#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/Observable.h"
#include "base/Subscription.h"
#include "base/Task.h"
#include "social/discord/DiscordChat.h"
#include "social/discord/DiscordSession.h"

namespace social {

class DiscordManager;

/// What the player writes with others through Discord. Conversations stay over a relogin, until
/// another player comes. Main thread.
class DiscordChats {
public:
    explicit DiscordChats(DiscordManager& manager) : _manager(manager) {}
    void Init();
    void Shut();

    /// Every new message, the player's own included.
    base::Observable<ChatMessagePtr> IncomingMessages() const { return _incomingMessages; }
    base::Observable<ChatMessageChange> MessageChanges() const { return _messageChanges; }

    /// Those that have messages, in Discord's order; none without Discord.
    base::Task<std::vector<DiscordChatPtr>> GetChats();
    /// The same one each time, a new one if need be. Fails for somebody without an account.
    base::Task<DiscordChatPtr> GetChat(MemberPtr member);
    // These two change nothing of a conversation.
    base::Task<ChatMessages> GetHistory(MemberPtr member, int32_t limit);
    base::Task<ChatMessagePtr> SendMessage(MemberPtr member, std::string content);
    /// Whether the player sees his messages, so that Discord needn't notify him.
    void SetOnChatScreen(bool onChatScreen);

    // What the manager tells.

    void OnLogin(const std::string& playerId);
    void OnReady();
    void OnLocalUserChanged(uint64_t discordId);
    /// Another player of the game has another account.
    void Move(uint64_t previous, uint64_t current);
    void OnMessageCreated(uint64_t messageId);
    void OnMessageUpdated(uint64_t messageId);
    void OnMessageDeleted(uint64_t messageId, uint64_t channelId);

    // What the conversations need.

    std::shared_ptr<void> Hold() const;
    const std::string& PlayerId() const { return _playerId; }
    base::Task<ChatMessages> GetHistoryByDiscordId(uint64_t discordId, int32_t limit);
    base::Task<ChatMessagePtr> SendMessageByDiscordId(uint64_t discordId, std::string playerId,
                                                      std::string content);
    void OpenMessageInDiscord(uint64_t channelId, uint64_t messageId) const;
    /// Neither of them fails: a mark that can't be read means that nothing has been read.
    base::Task<base::UtcTime> GetLastRead(std::string playerId, uint64_t discordId);
    base::Task<> SetLastRead(std::string playerId, uint64_t discordId, base::UtcTime time);

private:
    /// Null once the session is over.
    ChatMessagePtr BuildMessage(DiscordSession& session, const DiscordMessage& message);
    DiscordChatPtr GetOrCreateChat(uint64_t discordId, const MemberPtr& member,
                                   uint64_t lastMessageId, const ChatMessagePtr& lastMessage,
                                   bool hasChannel);
    base::Task<uint64_t> ResolveDiscordId(MemberPtr member);
    void PublishChange(uint64_t discordId, uint64_t messageId, ChatMessageChangeKind kind);
    void ApplyShowingChat();
    void Clear();

    DiscordManager& _manager;
    const base::Subject<ChatMessagePtr> _incomingMessages;
    const base::Subject<ChatMessageChange> _messageChanges;
    std::unordered_map<uint64_t, DiscordChatPtr> _chats;  ///< by the other one's Discord id
    std::string _playerId;                                ///< whose they are
    uint64_t _localDiscordId = 0;                         ///< the player's latest account
    int _channelGeneration = 0;
    bool _areSummariesLoaded = false;
    bool _onChatScreen = false;
    base::Subscription _focus;
};

}  // namespace social
