/*
 * Holds the state of one chat and turns it into the rows that a view shows. Events from the chat,
 * from its members and from the screen lead to history loads, whose replies ShowLatest or ShowAll
 * put into `_history`. Messages the player sends wait in `_unsent` until the server confirms them.
 * After a change to either list, RebuildMessages derives the rows anew from both. Only one load
 * runs at a time; Load merges requests made meanwhile into a single next one.
 */
#include "screens/social/ChatTabContentData.h"

#include <algorithm>

#include "base/Guid.h"
#include "base/LocalTime.h"
#include "base/Operators.h"
#include "engine/device/Log.h"
#include "screens/social/ChatFormatting.h"
#include "social/discord/DiscordManager.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/AvailabilityWindow.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/modals/SocialHelpers.h"

namespace ui {

using social::ChatMessagePtr, social::ChatMessages, social::DiscordChatMessage;

ChatTabPtr ChatTabContentData::Of(const social::DiscordChatPtr& chat,
                                  std::shared_ptr<UserObserversManager> players) {
    const auto tab = std::make_shared<ChatTabContentData>();
    tab->_chat = chat;
    tab->Composer->SetMaxLength(MaxMessageLength);
    // `_chat` must be set before this, because Follow subscribes to it at once.
    tab->Follow(std::move(players));
    return tab;
}

void ChatTabContentData::Follow(std::shared_ptr<UserObserversManager> players) {
    _subs.Add(_chat->MemberObservable().Subscribe(
        [this, players = std::move(players)](const social::MemberPtr& member) {
            if (!member) return;
            SetPartner(players->Observe(member, WhileAlive(*this, [this] { UpdatePartner(); })));
            Button->SetSocialPlayerData(Partner());
            UpdatePartner();
        }));
    // A message that is already here, such as one added by OnSent, doesn't force a load.
    _subs.Add(_chat->MessagesObservable().Subscribe(
        [this](const ChatMessagePtr& message) { LoadHistory(!IsHere(*message)); }));
    if (auto* const discord = GameUIManager::ManagerOfType<social::DiscordManager>()) {
        _subs.Add(discord->Chats().MessageChanges().Subscribe(
            [this](const social::ChatMessageChange& change) { OnChange(change); }));
    }
}

void ChatTabContentData::UpdatePartner() {
    if (!Partner()) return;
    const std::string name = Partner()->Name();
    const auto actions = SocialHelpers::GetActions(_chat->Member(), Partner()->PlayerID());
    // As long as no actions are known for the player, sending stays allowed.
    SetCanSend(!actions || actions->CanMessage);
    const bool isFriend = actions && actions->Snapshot.IsFriend() && !actions->Snapshot.IsBlocked();
    Composer->SetPlaceholderText(
        CanSend()  ? StringUtils::Format(FriendsStrings::ChatMessageFormat, name)
        : isFriend ? StringUtils::Format(FriendsStrings::ChatUnlinkedFriendOfflineText, name)
                   : std::string(FriendsStrings::ChatNotFriendsText));
    // The rows contain the name as sender, so they are rebuilt when it changes. The exchange
    // stores the new name first, because RebuildMessages reads `_name`.
    if (std::exchange(_name, name) != name) RebuildMessages();
}

template <class T, class F>
void ChatTabContentData::Await(const char* what, base::Task<T> task, F done,
                               std::function<void()> failed) {
    const auto report = [what, failed = std::move(failed)](const std::exception_ptr& error) {
        engine::Log::Exception(error, std::string("ChatTabContent: failed to ") + what);
        if (failed) failed();
    };
    // Only `done` is guarded by WhileAlive here. A `failed` callback that uses the tab must be
    // wrapped by the caller.
    base::ToObservable(std::move(task))
        .Subscribe(WhileAlive(*this, std::move(done)), report)
        .Keep();
}

void ChatTabContentData::SetChatOnScreen(bool onScreen) {
    _isOnScreen = onScreen;
    _chat->SetOnChatScreen(onScreen);
    // Ending the old clock first keeps a repeated call from leaving two of them running.
    _clock.End();
    if (!onScreen) return;
    // At midnight, or if the player enters another time zone, the dates and times change.
    _clock = base::Interval(std::chrono::minutes(1)).StartWith(0).Subscribe([this] {
        RebuildMessages();
    });
    base::FireAndForget(_chat->ReadAll());
    LoadHistory(false);
}

bool ChatTabContentData::IsHere(const DiscordChatMessage& message) const {
    return std::ranges::find(_history, message.MessageId, &DiscordChatMessage::MessageId) !=
           _history.end();
}

void ChatTabContentData::LoadHistory(bool force) {
    if (!_isOnScreen && !_isLoaded) return;
    const auto newest = _chat->LastMessageAt();
    // If the chat reports no time for its last message, this is false and the history is loaded.
    const bool isNewestHere = newest && !_history.empty() && *newest <= _history.back()->SentAt;
    if (force || !_isLoaded || !isNewestHere) Load(InitialHistory);
}

void ChatTabContentData::LoadEarlierHistory() { Load(0); }

void ChatTabContentData::Load(int limit) {
    if (_isLoading) {
        // The smaller limit wins because 0 stands for everything: if 15 is waiting and 0 is
        // requested, or the other way round, 0 remains and covers both.
        _nextLoad = std::min(limit, _nextLoad.value_or(limit));
        return;
    }
    _isLoading = true;
    const auto end = [this] {
        // Must be cleared before the next Load, which would otherwise only queue itself again.
        _isLoading = false;
        const auto next = std::exchange(_nextLoad, std::nullopt);
        if (next) Load(*next);
        return !next;
    };
    Await(
        limit ? "load history" : "load earlier history", _chat->GetHistory(limit),
        [this, limit, end](const ChatMessages& messages) {
            // If another load has been requested meanwhile, `messages` may lack the latest changes.
            // Load everything again.
            if (!limit && _nextLoad) _nextLoad = 0;
            // When another load follows, end() starts it and returns false, and this reply is
            // dropped. So only the last reply of a chain is shown.
            if (end()) limit ? ShowLatest(messages) : ShowAll(messages);
        },
        WhileAlive(*this, [this, limit, end] {
            // Keeps the view from asking again after a failure. ShowLatest turns this on again
            // with the next full page, unless everything is loaded.
            if (!limit) SetCanLoadMore(false);
            end();
        }));
}

void ChatTabContentData::ShowLatest(const ChatMessages& page) {
    _isLoaded = true;
    const bool isFull = page.size() >= InitialHistory;
    if (!page.empty()) {
        // Pages arrive newest first, so the last element has the smallest ID.
        const uint64_t begin = page.back()->MessageId;
        // A full page may leave a gap to the older messages. Drop those; they are loaded again on
        // demand.
        if (isFull && !_history.empty() && _history.back()->MessageId < begin) {
            _history.clear();
            _isExpanded = false;
        }
        // The page replaces everything from its oldest message on, so edits and deletions in that
        // range take effect. With 1 to 20 here and a page of 11 to 25, 11 to 20 are erased, 11 to
        // 25 are appended and 1 to 10 stay.
        std::erase_if(_history, [begin](const ChatMessagePtr& message) {
            return message->MessageId >= begin;
        });
        _history.insert(_history.end(), page.rbegin(), page.rend());
    }
    SetCanLoadMore(isFull && !_isExpanded);
    RebuildMessages();
}

void ChatTabContentData::ShowAll(const ChatMessages& all) {
    _isExpanded = true;
    _history.assign(all.rbegin(), all.rend());
    SetCanLoadMore(false);
    RebuildMessages();
}

void ChatTabContentData::OnChange(const social::ChatMessageChange& change) {
    if (change.Member != _chat->Member()) return;
    // Forced, because an edit adds no message and the check for the newest one could skip the
    // load.
    if (change.Kind == social::ChatMessageChangeKind::Updated) return LoadHistory(true);
    std::erase_if(_history,
                  [&](const ChatMessagePtr& message) { return message->ID() == change.MessageId; });
    if (_isLoading) LoadHistory(true);  // the reply may still contain the message
    RebuildMessages();
}

void ChatTabContentData::Send(const std::string& text) {
    const std::string id = base::NewGuid();
    _unsent.push_back({id, text, AvailabilityWindow::ServerNow()});
    RebuildMessages();
    Await(
        "send message", _chat->Send(text),
        [this, id](const ChatMessagePtr& message) { OnSent(id, message); },
        WhileAlive(*this, [this, id] { OnSendFailed(id); }));
}

void ChatTabContentData::OnSent(const std::string& localId, const ChatMessagePtr& message) {
    std::erase_if(_unsent, [&](const LocalChatMessage& unsent) { return unsent.Id == localId; });
    if (!IsHere(*message)) _history.push_back(message);  // may have arrived with a history load
    // The reply under way may have been put together before this message existed, so another load
    // is queued behind it.
    if (_isLoading) LoadHistory(true);
    RebuildMessages();
}

void ChatTabContentData::OnSendFailed(const std::string& localId) {
    // Only OnSent removes entries, so the entry is still here when its send fails.
    const auto unsent = std::ranges::find(_unsent, localId, &LocalChatMessage::Id);
    unsent->HasFailed = true;
    // A text that the player has begun meanwhile isn't overwritten. The failed row stays in the
    // list either way.
    if (Composer->Text().empty()) Composer->SetText(unsent->Text);
    RebuildMessages();
}

void ChatTabContentData::OpenExternally(const std::string& messageId) const {
    const auto message = std::ranges::find_if(
        _history, [&](const ChatMessagePtr& one) { return one->ID() == messageId; });
    // The message may have left the history since its row was built; then nothing happens.
    if (message != _history.end()) _chat->OpenExternally(*message);
}

MessageRowData ChatTabContentData::RowOf(const DiscordChatMessage& message) const {
    MessageRowData row{.MessageId = message.ID(),
                       .Content = message.Content,
                       .IsFromSelf = message.FromSelf,
                       .IsEdited = message.EditedAt.has_value(),
                       .CanOpenExternally = message.CanOpenExternally};
    if (message.Media) row.MediaText = ChatFormatting::MediaText(*message.Media);
    if (row.Content.empty() && row.MediaText.empty()) row.Content = FriendsStrings::ChatImageText;
    return row;
}

void ChatTabContentData::RebuildMessages() {
    MessageRows rows;
    rows.reserve(_history.size() + _unsent.size());
    const std::string you = FriendsStrings::ChatYouText;
    std::chrono::year_month_day lastDay;
    const auto add = [&](MessageRowData row, base::UtcTime sentAt) {
        const auto day = base::ToLocalTime(sentAt).Date();
        // The check for empty rows comes first, because `lastDay` has no value until a row is
        // added. If one player writes at 23:58 and 00:03, the second row gets a divider and
        // repeats name and time.
        const bool isNewDay = rows.empty() || day != lastDay;
        if (isNewDay) row.DayDividerText = ChatFormatting::DayDivider(sentAt);
        if (isNewDay || rows.back().IsFromSelf != row.IsFromSelf) {
            row.SenderName = row.IsFromSelf ? you : _name;
            row.TimeText = ChatFormatting::MessageTimestamp(sentAt);
        }
        lastDay = day;
        rows.push_back(std::move(row));
    };
    for (const ChatMessagePtr& message : _history) add(RowOf(*message), message->SentAt);
    // Unsent messages come after the whole history, whatever their times are. Their IDs are local
    // ones that the server doesn't know.
    for (const LocalChatMessage& unsent : _unsent) {
        add({.MessageId = unsent.Id,
             .Content =
                 unsent.HasFailed ? std::string(FriendsStrings::ChatFailedText) : unsent.Text,
             .IsFromSelf = true},
            unsent.SentAt);
    }
    SetMessages(std::move(rows));
}

}  // namespace ui
