#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "screens/social/SocialPlayerElement.h"
#include "screens/social/UserObservers.h"
#include "social/discord/DiscordChat.h"
#include "ui/widgets/inputs/TrovTextField.h"

namespace ui {

/// A message as a row of a chat. Empty texts aren't shown.
struct MessageRowData {
    std::string MessageId;
    std::string DayDividerText;        ///< only above the first message of a day
    std::string SenderName, TimeText;  ///< only where the sender or the day changes
    std::string Content, MediaText;
    bool IsFromSelf = false;
    bool IsEdited = false;
    bool CanOpenExternally = false;

    bool operator==(const MessageRowData&) const = default;
};
using MessageRows = std::vector<MessageRowData>;

/// A chat with another player, on a tab of the friends screen. Follows the chat for as long as it
/// lives, and loads messages once the chat has been visible.
class ChatTabContentData : public VisualElementData,
                           public std::enable_shared_from_this<ChatTabContentData> {
public:
    static constexpr int InitialHistory = 15;
    static constexpr int MaxMessageLength = 2000;

    static std::shared_ptr<ChatTabContentData> Of(const social::DiscordChatPtr& chat,
                                                  std::shared_ptr<UserObserversManager> players);

    const social::DiscordChatPtr& Chat() const { return _chat; }

    /// While the chat is on screen, all its messages count as read.
    void SetChatOnScreen(bool onScreen);
    /// Shows the message at once and sends it. If that fails, the text returns to the composer.
    void Send(const std::string& text);
    void LoadEarlierHistory();
    /// Loads the latest messages if some of them are missing here.
    void LoadNewMessages() { LoadHistory(false); }
    void OpenExternally(const std::string& messageId) const;

    /// The tab's button, which shows the other player.
    const std::shared_ptr<FriendChatButtonData> Button = std::make_shared<FriendChatButtonData>();
    /// The field in which the player writes.
    const std::shared_ptr<TrovTextFieldData> Composer = std::make_shared<TrovTextFieldData>();

    UI_PROP(PlayerRow, Partner)  ///< the other player
    UI_PROP(MessageRows, Messages)
    UI_PROP(bool, CanLoadMore, false)
    UI_PROP(bool, CanSend, true)

private:
    /// A message that is being sent, or couldn't be sent.
    struct LocalChatMessage {
        std::string Id, Text;
        base::UtcTime SentAt;
        bool HasFailed = false;
    };

    void Follow(std::shared_ptr<UserObserversManager> players);
    void UpdatePartner();
    bool IsHere(const social::DiscordChatMessage& message) const;
    void LoadHistory(bool force);
    /// Loads the latest `limit` messages, or all if `limit` is 0. If a load is running already,
    /// another one follows it.
    void Load(int limit);
    void ShowLatest(const social::ChatMessages& page);
    void ShowAll(const social::ChatMessages& all);
    void OnChange(const social::ChatMessageChange& change);
    void OnSent(const std::string& localId, const social::ChatMessagePtr& message);
    void OnSendFailed(const std::string& localId);
    void RebuildMessages();
    MessageRowData RowOf(const social::DiscordChatMessage& message) const;
    /// Awaits a request to the chat and logs its failure. `done` isn't called once the tab is
    /// closed.
    template <class T, class F>
    void Await(const char* what, base::Task<T> task, F done, std::function<void()> failed = {});

    social::DiscordChatPtr _chat;
    std::string _name;              ///< the other player's name
    social::ChatMessages _history;  ///< oldest first
    std::vector<LocalChatMessage> _unsent;
    bool _isOnScreen = false;
    bool _isLoaded = false;    ///< the latest messages are loaded
    bool _isExpanded = false;  ///< all messages are loaded
    bool _isLoading = false;
    /// Limit of the load that was requested while another one was running.
    std::optional<int> _nextLoad;
    base::Subscription _clock;  ///< while the chat is on screen
    base::DisposableCollection _subs;
};
using ChatTabPtr = std::shared_ptr<ChatTabContentData>;

}  // namespace ui
