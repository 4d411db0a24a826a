#pragma once

#include <unordered_map>

#include "screens/social/ChatTabContentData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace toolkit {
class ScrollView;
}

namespace ui {

/// A message in a chat. Rows are never updated: a changed message gets a new one. Tapping an
/// attachment opens it outside the game.
class MessageRow final : public toolkit::Element {
public:
    MessageRow(const MessageRowData& data, std::function<void()> openExternally);

    const MessageRowData Data;
};

/// The messages of a chat, with a field to write new ones. The view starts at the latest message,
/// and scrolls along with new ones as long as the end is visible. The document contains the scroll
/// view "chat-thread__messages", the `TrovTextField` "chat-thread__composer-input" and a
/// `StandardButton` in "chat-thread__send".
class ChatThread : public VisualElementWithSubscriptionsOf<ChatTabContentData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(ChatTabContentData* data) override;

private:
    void Send();
    /// Shows the latest messages. Older ones follow as the player scrolls up.
    void ShowMessages(const MessageRows& all);
    bool IsAtEnd() const;
    /// Called after each layout. Restores the scroll position and loads more messages if there is
    /// room.
    void Settle();
    void TryLoadMore();

    toolkit::ScrollView* _messages = nullptr;
    bool _goesAlong = true;  ///< scroll along with new messages
    /// While the player reads older messages, this row keeps its distance from the top of the view.
    std::weak_ptr<toolkit::Element> _anchor;
    float _anchorTop = 0;
    size_t _older = 0;  ///< the number of messages above the first row
    bool _isLoadingMore = false;
};

/// The content of a chat tab: a `SocialPlayerListItem` with the `ChatThread` below it.
class ChatTabContent : public VisualElementWithSubscriptionsOf<ChatTabContentData> {
protected:
    void Bind() override;
    void Dispose() override;
    bool OnDataSourceChanged(ChatTabContentData* data) override;

private:
    ChatTabPtr _shown;
};

}  // namespace ui
