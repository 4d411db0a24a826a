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

/// The player's conversations through Discord. They are kept when the player logs in again, and
/// discarded when another player logs in. Main thread only.
class DiscordChats {
public:
    explicit DiscordChats(DiscordManager& manager) : _manager(manager) {}
    void Init();
    void Shut();

    /// Emits every new message, including the player's own.
    base::Observable<ChatMessagePtr> IncomingMessages() const { return _incomingMessages; }
    base::Observable<ChatMessageChange> MessageChanges() const { return _messageChanges; }
    /// Emits each time the player has signed in to Discord, including after a lost connection and
    /// with another account. Call `GetChats` then to learn about missed messages.
    base::Observable<base::Unit> SignedIn() const { return _signedIn; }

    /// Returns the conversations that contain messages, in Discord's order. Returns none if Discord
    /// isn't available.
    base::Task<std::vector<DiscordChatPtr>> GetChats();
    /// Returns the conversation with the member, and creates it if necessary. Throws if the member
    /// has no Discord account.
    base::Task<DiscordChatPtr> GetChat(MemberPtr member);
    // These don't change the state of a conversation.
    base::Task<ChatMessages> GetHistory(MemberPtr member, int32_t limit);
    base::Task<ChatMessagePtr> SendMessage(MemberPtr member, std::string content);
    /// Tells Discord whether the player is looking at messages, so that it needn't send
    /// notifications.
    void SetOnChatScreen(bool onChatScreen);

    // Called by the `DiscordManager`.

    void OnLogin(const std::string& playerId);
    void OnReady();
    void OnLocalUserChanged(uint64_t discordId);
    /// Called when another player of the game uses another account.
    void Move(uint64_t previous, uint64_t current);
    void OnMessageCreated(uint64_t messageId);
    void OnMessageUpdated(uint64_t messageId);
    void OnMessageDeleted(uint64_t messageId, uint64_t channelId);

    // Called by the conversations.

    std::shared_ptr<void> Hold() const;
    const std::string& PlayerId() const { return _playerId; }
    base::Task<ChatMessages> GetHistoryByDiscordId(uint64_t discordId, int32_t limit);
    base::Task<ChatMessagePtr> SendMessageByDiscordId(uint64_t discordId, std::string playerId,
                                                      std::string content);
    void OpenMessageInDiscord(uint64_t channelId, uint64_t messageId) const;
    /// These never throw. If a mark can't be read, no message counts as read.
    base::Task<base::UtcTime> GetLastRead(std::string playerId, uint64_t discordId);
    base::Task<> SetLastRead(std::string playerId, uint64_t discordId, base::UtcTime time);

private:
    /// Returns null if the session has ended.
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
    const base::Subject<base::Unit> _signedIn;
    std::unordered_map<uint64_t, DiscordChatPtr> _chats;  ///< by the other player's Discord id
    std::string _playerId;                                ///< the player to whom they belong
    uint64_t _localDiscordId = 0;                         ///< the player's latest account
    int _channelGeneration = 0;
    bool _areSummariesLoaded = false;
    bool _onChatScreen = false;
    base::Subscription _focus;
};

}  // namespace social
