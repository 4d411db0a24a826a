/*
 * Shows the rows of a chat, keeps the scroll position steady while they change, and passes the
 * player's input to ChatTabContentData. A new message list goes to ShowMessages, which replaces
 * only the rows that differ; once these are laid out, Settle corrects the scroll offset.
 * `_goesAlong` says whether the view sticks to the end, otherwise `_anchor` holds a row in place.
 * `_older` counts the messages at the beginning that have no row yet. TryLoadMore uses those up
 * before it asks the data for earlier history.
 */
#include "screens/social/ChatThread.h"

#include <algorithm>
#include <span>
#include <utility>

#include "base/Text.h"
#include "screens/social/SocialPlayerListItem.h"
#include "toolkit/controls/ScrollView.h"
#include "toolkit/controls/TextField.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/foundation/elements/Utils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

namespace {

constexpr const char* SendButton = "chat-thread__send";
constexpr float Slack = 1;  ///< tolerance in units when checking whether the view is at its end
/// How many older messages get a row at once. More of them would take too long for one frame.
constexpr size_t PageSize = 50;

toolkit::Element& AddBox(toolkit::Element& parent, const std::string& className) {
    const auto part = std::make_shared<toolkit::Element>();
    part->AddClass("message-row__" + className);
    parent.Add(part);
    return *part;
}

void AddLabel(toolkit::Element& parent, const std::string& className, const std::string& text) {
    const auto label = std::make_shared<toolkit::Label>();
    label->AddClass("message-row__" + className);
    label->SetRichText(false);  // players might write markup
    label->SetText(EmojiGlyphFix::PrepareForDisplay(text));
    parent.Add(label);
}

}  // namespace

MessageRow::MessageRow(const MessageRowData& data, std::function<void()> openExternally)
    : Data(data) {
    const std::string side = data.IsFromSelf ? "--me" : "--them";
    AddClass("message-row");
    AddClass("message-row" + side);
    if (!data.DayDividerText.empty()) {
        AddLabel(AddBox(*this, "day-divider"), "day-divider-label", data.DayDividerText);
    }
    if (!data.SenderName.empty()) {
        Element& header = AddBox(*this, "header");
        AddLabel(header, "sender", data.SenderName);
        AddLabel(header, "time", data.TimeText);
    }
    // Decides where the edited mark goes: beside the bubble, or on the media line if there is no
    // bubble.
    Element* line = nullptr;  // the last line added
    if (!data.Content.empty()) {
        line = &AddBox(*this, "bubble-row");
        line->AddClass("message-row__bubble-row" + side);
        Element& bubble = AddBox(*line, "bubble");
        bubble.AddClass("message-row__bubble" + side);
        AddLabel(bubble, "bubble-label", data.Content);
    }
    if (!data.MediaText.empty()) {
        Element& media = AddBox(*this, "media");
        AddLabel(media, "media-label", data.MediaText);
        if (data.CanOpenExternally) {
            media.AddClass("message-row__media--link");
            const auto link = std::make_shared<TrovImage>();
            link->AddClass("message-row__media-link");
            link->SetImage("icon-external-link");
            media.Add(link);
            media.On<toolkit::ClickEvent>([open = std::move(openExternally)](auto&) { open(); })
                .Keep();
        }
        if (!line) line = &media;
    }
    if (data.IsEdited && line) AddLabel(*line, "edited", FriendsStrings::ChatEditedText);
}

void ChatThread::Bind() {
    _messages = &MustQ<toolkit::ScrollView>(*this, "chat-thread__messages");
    Subs.Add(_messages->VerticalScroller().On<toolkit::ChangeEvent<float>>([this](auto& scroll) {
        // Scrolling away from the end stops the view from following new messages, and returning
        // there resumes it.
        _goesAlong = IsAtEnd();
        // Rows for messages already in memory are added one view height ahead: with a height of
        // 600, from offset 600 upwards. A request to the server waits until the top is reached.
        const float margin = _older ? _messages->Viewport().Layout().height : Slack;
        if (scroll.New <= margin) TryLoadMore();
    }));
    Subs.Add(_messages->ContentContainer().On<toolkit::GeometryEvent>([this](auto&) { Settle(); }));
    MustQFromInstance<StandardButton>(*this, SendButton)
        .SetUp(StandardButtonStyle::Primary, FriendsStrings::ChatSendText, [this] { Send(); });
    auto& composer = MustQ<TrovTextField>(*this, "chat-thread__composer-input");
    Subs.Add(composer.On<toolkit::SubmitEvent>([this](auto& enter) {
        enter.StopPropagation();
        Send();
    }));
    RegisterPropertyChangeCallback(
        "Messages", [this](ChatTabContentData& chat) { ShowMessages(chat.Messages()); });
    // Needed when loading fails: no new messages arrive then, but CanLoadMore changes.
    RegisterPropertyChangeCallback("CanLoadMore", [this] { _isLoadingMore = false; });
    RegisterPropertyChangeCallback("CanSend", [this, &composer](ChatTabContentData& chat) {
        composer.SetEnabled(chat.CanSend());
        MustQFromInstance<StandardButton>(*this, SendButton)
            .GetOrCreateData()
            ->SetIsEnabled(chat.CanSend());
    });
}

bool ChatThread::OnDataSourceChanged(ChatTabContentData* data) {
    if (!data) return false;
    MustQ<TrovTextField>(*this, "chat-thread__composer-input").SetDataSource(data->Composer);
    return true;
}

void ChatThread::Send() {
    const auto chat = std::dynamic_pointer_cast<ChatTabContentData>(OwnDataSource());
    if (!chat || !chat->CanSend()) return;
    const std::string text(base::Trim(chat->Composer->Text()));
    if (text.empty()) return;
    // Emptied before sending, because a failed send returns its text only to an empty composer.
    chat->Composer->SetText("");
    // Must precede the send, which rebuilds the messages at once; ShowMessages then sets no anchor
    // and Settle scrolls to the end.
    _goesAlong = true;
    chat->Send(text);
}

void ChatThread::ShowMessages(const MessageRows& all) {
    _isLoadingMore = false;
    // This refers to the live list of children, so its size changes with the removals and
    // insertions below.
    const std::vector<toolkit::ElementPtr>& shown = _messages->Children();
    if (_older >= all.size()) _older = 0;
    // Limits growth to one page per call. If 15 rows are shown and 200 messages arrive, `_older`
    // becomes 135 and the newest 65 get rows.
    if (all.size() > shown.size() + PageSize) {
        _older = std::max(_older, all.size() - shown.size() - PageSize);
    }
    const std::span rows = std::span(all).subspan(_older);
    const auto isAsBefore = [](const toolkit::ElementPtr& row, const MessageRowData& data) {
        return static_cast<const MessageRow&>(*row).Data == data;
    };
    // Unchanged rows are always at the beginning or at the end.
    const size_t common = std::min(shown.size(), rows.size());
    size_t before = 0, after = 0;
    while (before < common && isAsBefore(shown[before], rows[before])) ++before;
    // Subtracting `before` keeps a row from counting at both ends: with two equal rows shown and
    // three wanted, `before` is 2 and `after` stays 0.
    while (after < common - before &&
           isAsBefore(shown[shown.size() - 1 - after], rows[rows.size() - 1 - after])) {
        ++after;
    }

    const float top = _messages->ScrollOffset().y;
    _anchor.reset();
    // Picks the first remaining row that reaches below the top edge and stores its distance from
    // that edge. A row at 300 with offset 280 gives 20; if 500 units of older rows push it to 800,
    // Settle scrolls to 780. Rows without a layout have no usable position.
    for (size_t i = 0; i < shown.size() && !_goesAlong; ++i) {
        const bool stays = i < before || i >= shown.size() - after;
        const toolkit::Rect& place = shown[i]->Layout();
        if (!stays || !toolkit::IsPlaced(place) || place.Bottom() <= top) continue;
        _anchor = shown[i];
        _anchorTop = place.y - top;
        break;
    }

    while (shown.size() > before + after) shown[before]->RemoveFromHierarchy();
    // Rows that follow unchanged ones and reach the end count as news and get the class change.
    // The first fill and older pages don't.
    const bool isNews = before > 0 && after == 0;
    for (size_t i = before; i < rows.size() - after; ++i) {
        // The ID is copied, because `rows` is only a view of the list passed in.
        const auto row = std::make_shared<MessageRow>(rows[i], [this, id = rows[i].MessageId] {
            if (const auto* const chat = DataSourceOfType()) chat->OpenExternally(id);
        });
        _messages->Insert(static_cast<int>(i), row);
        if (isNews) PulseClass(*row, "message-row--here", "message-row--new");
    }
}

bool ChatThread::IsAtEnd() const {
    // Negative if the content is shorter than the view, which then counts as being at its end.
    const float end =
        _messages->ContentContainer().Layout().height - _messages->Viewport().Layout().height;
    return _messages->ScrollOffset().y >= end - Slack;
}

void ChatThread::Settle() {
    const float height = _messages->ContentContainer().Layout().height;
    // Scrolling may add older messages, which sets the next anchor.
    const auto anchor = std::exchange(_anchor, {}).lock();
    if (_goesAlong) {
        _messages->SetScrollOffset({0, height});
    } else if (anchor) {
        _messages->SetScrollOffset({0, anchor->Layout().y - _anchorTop});
    }
    // Content that doesn't fill the view can't be scrolled, so no scroll event would ask for more.
    if (height <= _messages->Viewport().Layout().height) TryLoadMore();
}

void ChatThread::TryLoadMore() {
    auto* const chat = DataSourceOfType();
    if (chat && _older) {
        // The previous page may not have been laid out yet.
        if (!toolkit::IsPlaced(_messages->Children().front()->Layout())) return;
        _older -= std::min(_older, PageSize);
        return ShowMessages(chat->Messages());
    }
    // Scroll and layout events repeat, so the flag holds back further requests until messages
    // arrive or CanLoadMore changes.
    if (_isLoadingMore || !chat || !chat->CanLoadMore()) return;
    _isLoadingMore = true;
    chat->LoadEarlierHistory();
}

void ChatTabContent::Bind() {
    RegisterPropertyChangeCallback("Partner", [this](ChatTabContentData& chat) {
        MustQ<SocialPlayerListItem>(*this).SetDataSource(chat.Partner());
    });
}

bool ChatTabContent::OnDataSourceChanged(ChatTabContentData* data) {
    // The first data stays for the element's lifetime. Later calls don't bind again, so
    // SetChatOnScreen(true) runs once and is matched by the call in Dispose.
    if (!data || _shown) return data != nullptr;
    _shown = data->shared_from_this();
    MustQ<ChatThread>(*this).SetDataSource(_shown);
    _shown->SetChatOnScreen(true);
    return true;
}

void ChatTabContent::Dispose() {
    VisualElementWithSubscriptionsOf::Dispose();
    // Also ends the chat's clock, which would otherwise go on rebuilding rows every minute.
    if (_shown) _shown->SetChatOnScreen(false);
    _shown = nullptr;
}

}  // namespace ui
