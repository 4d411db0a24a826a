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

/// A message as a line of its conversation. What is empty isn't shown.
struct MessageRowData {
    std::string MessageId;
    std::string DayDividerText;        ///< above the first one of each day
    std::string SenderName, TimeText;  ///< where another one begins to write
    std::string Content, MediaText;
    bool IsFromSelf = false;
    bool IsEdited = false;
    bool CanOpenExternally = false;

    bool operator==(const MessageRowData&) const = default;
};
using MessageRows = std::vector<MessageRowData>;

/// A conversation with somebody, on a tab of the friends screen. It follows the chat for as long as
/// it lives, and loads messages once it has been on show.
class ChatTabContentData : public VisualElementData,
                           public std::enable_shared_from_this<ChatTabContentData> {
public:
    static constexpr int InitialHistory = 15;
    static constexpr int MaxMessageLength = 2000;

    static std::shared_ptr<ChatTabContentData> Of(const social::DiscordChatPtr& chat,
                                                  std::shared_ptr<UserObserversManager> players);

    const social::DiscordChatPtr& Chat() const { return _chat; }

    /// What comes while the player sees it is read.
    void SetChatOnScreen(bool onScreen);
    /// The text appears at once. One that can't be sent comes back to be written again.
    void Send(const std::string& text);
    void LoadEarlierHistory();
    void OpenExternally(const std::string& messageId) const;

    /// The tab's button, which is the other player.
    const std::shared_ptr<FriendChatButtonData> Button = std::make_shared<FriendChatButtonData>();
    /// What the player writes.
    const std::shared_ptr<TrovTextFieldData> Composer = std::make_shared<TrovTextFieldData>();

    UI_PROP(PlayerRow, Partner)  ///< with whom he talks
    UI_PROP(MessageRows, Messages)
    UI_PROP(bool, CanLoadMore, false)
    UI_PROP(bool, CanSend, true)

private:
    /// A text on its way.
    struct LocalChatMessage {
        std::string Id, Text;
        base::UtcTime SentAt;
        bool HasFailed = false;
    };

    void Follow(std::shared_ptr<UserObserversManager> players);
    void UpdatePartner();
    bool IsHere(const social::DiscordChatMessage& message) const;
    void LoadHistory(bool force);
    /// So many of the latest messages, 0 for all. Where one load is under way, it begins anew.
    void Load(int limit);
    void ShowLatest(const social::ChatMessages& page);
    void ShowAll(const social::ChatMessages& all);
    void OnChange(const social::ChatMessageChange& change);
    void OnSent(const std::string& localId, const social::ChatMessagePtr& message);
    void OnSendFailed(const std::string& localId);
    void RebuildMessages();
    MessageRowData RowOf(const social::DiscordChatMessage& message) const;
    /// Awaits what the chat is asked for. `done` isn't called once the tab is closed.
    template <class T, class F>
    void Await(const char* what, base::Task<T> task, F done, std::function<void()> failed = {});

    social::DiscordChatPtr _chat;
    std::string _name;              ///< the other player's
    social::ChatMessages _history;  ///< the oldest first
    std::vector<LocalChatMessage> _unsent;
    bool _isOnScreen = false;
    bool _isLoaded = false;    ///< with the latest messages
    bool _isExpanded = false;  ///< with all
    bool _isLoading = false;
    std::optional<int> _nextLoad;  ///< asked for meanwhile
    base::DisposableCollection _subs;
};
using ChatTabPtr = std::shared_ptr<ChatTabContentData>;

}  // namespace ui
