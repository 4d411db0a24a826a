#pragma once

#include <unordered_map>

#include "screens/social/ChatTabContentData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace toolkit {
class ScrollView;
}

namespace ui {

/// A message as it was when this was made. A tap on what it carries opens that outside the game.
class MessageRow final : public toolkit::Element {
public:
    MessageRow(const MessageRowData& data, std::function<void()> openExternally);

    const MessageRowData Data;
};

/// The messages of a conversation, with a field to write new ones. It begins at the newest one, and
/// goes along with new ones while that is in view. Its parts are the scroll view
/// "chat-thread__messages", the `TrovTextField` "chat-thread__composer-input" and the
/// `StandardButton` of "chat-thread__send".
class ChatThread : public VisualElementWithSubscriptionsOf<ChatTabContentData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(ChatTabContentData* data) override;

private:
    void Send();
    void ShowMessages(const MessageRows& rows);
    bool IsAtEnd() const;
    /// After a layout.
    void Settle();
    void TryLoadMore();

    toolkit::ScrollView* _messages = nullptr;
    bool _goesAlong = true;  ///< with what is new
    /// What stays in its place where the player reads older ones, and how far below the view's top.
    std::weak_ptr<toolkit::Element> _anchor;
    float _anchorTop = 0;
    bool _isLoadingMore = false;
};

/// A conversation: a `SocialPlayerListItem`, and below it the `ChatThread`.
class ChatTabContent : public VisualElementWithSubscriptionsOf<ChatTabContentData> {
protected:
    void Bind() override;
    void Dispose() override;
    bool OnDataSourceChanged(ChatTabContentData* data) override;

private:
    ChatTabPtr _shown;
};

}  // namespace ui
