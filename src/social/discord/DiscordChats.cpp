#include "social/discord/DiscordChats.h"

#include <algorithm>
#include <any>

#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "engine/device/Device.h"
#include "platform/core/Root.h"
#include "social/discord/DiscordExceptions.h"
#include "social/discord/DiscordManager.h"
#include "social/services/discord/game/v1/discord.pb.h"

namespace social {

using platform::KeychainScope;
using platform::LogLevel;

namespace {

constexpr const char* sendOperation = "SendUserMessage";
/// The key in `Config::CustomData` for a web host to use instead of Discord's.
constexpr const char* webHostKey = "discord_web_host";

/// Returns the key under which a read mark is stored. Without a player, it is the key of the mark
/// shared by all players on the device.
std::string LastReadKey(uint64_t discordId, const std::string& playerId = "") {
    const std::string key = "chat:lastread:" + std::to_string(discordId);
    return playerId.empty() ? key : key + ":" + playerId;
}

ChatMedia MediaOf(const DiscordMessage::Content& content) {
    // Discord's first type stands for all other kinds.
    const bool isKnown =
        content.Type > 0 && content.Type <= static_cast<int32_t>(ChatMediaKind::Other);
    return {isKnown ? static_cast<ChatMediaKind>(content.Type - 1) : ChatMediaKind::Other,
            content.Title, content.Count};
}

bool HasRelationship(const DiscordUser& user) {
    using enum DiscordRelationshipType;
    return user.Relationship &&
           (user.Relationship->DiscordType != None || user.Relationship->GameType != None);
}

}  // namespace

void DiscordChats::Init() {
    _focus =
        engine::Device::Current().HasFocus.Skip(1).Subscribe([this](bool) { ApplyShowingChat(); });
}

void DiscordChats::Shut() {
    _focus.End();
    Clear();
}

std::shared_ptr<void> DiscordChats::Hold() const { return _manager.Hold(); }

void DiscordChats::OnLogin(const std::string& playerId) {
    if (_playerId == playerId) return;
    Clear();
    _playerId = playerId;
}

void DiscordChats::Clear() {
    for (const auto& [id, chat] : std::exchange(_chats, {})) chat->Dispose();
    _areSummariesLoaded = false;
    _localDiscordId = 0;
    ++_channelGeneration;
}

void DiscordChats::OnReady() {
    const auto session = _manager.Session();
    if (!session) return;
    for (const auto& [id, chat] : std::unordered_map(_chats)) {
        if (session->IsOver) return;
        chat->Update(_manager.Players().ResolveMember(*session, id), 0, nullptr);
    }
    ApplyShowingChat();
    _signedIn.OnNext({});
}

void DiscordChats::OnLocalUserChanged(uint64_t discordId) {
    if (!discordId || discordId == _localDiscordId) return;
    if (std::exchange(_localDiscordId, discordId) == 0) return;
    ++_channelGeneration;
    _areSummariesLoaded = false;
    for (const auto& [id, chat] : std::unordered_map(_chats)) chat->ResetChannel();
}

void DiscordChats::SetOnChatScreen(bool onChatScreen) {
    _onChatScreen = onChatScreen;
    ApplyShowingChat();
}

void DiscordChats::ApplyShowingChat() {
    const auto session = _manager.Session();
    if (!session) return;
    session->Client->SetShowingChat(_onChatScreen && engine::Device::Current().HasFocus.Value());
}

// --- The conversations.

base::Task<std::vector<DiscordChatPtr>> DiscordChats::GetChats() {
    const auto hold = Hold();
    std::vector<DiscordChatPtr> chats;
    const auto session = co_await _manager.WaitForReady();
    // The session may have ended since it was ready.
    if (!session || session->IsOver) co_return chats;

    DiscordAnswer<std::vector<DiscordMessageSummary>> answer;
    int generation;
    do {  // repeat if the account has changed in the meantime
        generation = _channelGeneration;
        answer = co_await session->Client->GetUserMessageSummaries();
        if (session->IsOver) co_return chats;
    } while (generation != _channelGeneration);
    if (!_manager.Results().HandleResult("GetUserMessageSummaries", answer.Result)) {
        throw DiscordOperationFailedException(answer.Result);
    }
    _areSummariesLoaded = true;

    for (const DiscordMessageSummary& summary : answer.Value) {
        const DiscordUserPtr user = session->GetUser(summary.UserId);
        if (!user) {
            _manager.Logger().Logf(LogLevel::Warn,
                                   "GetChats: no user for discord id {0}, skipping chat",
                                   summary.UserId);
            continue;
        }
        const auto member = _manager.Players().ResolveMember(*session, summary.UserId);
        if (session->IsOver) break;
        if (member->IsRetired() || !HasRelationship(*user)) continue;
        const auto last = session->Client->GetMessage(summary.LastMessageId);
        const auto lastMessage = last ? BuildMessage(*session, *last) : nullptr;
        if (session->IsOver) break;
        chats.push_back(
            GetOrCreateChat(summary.UserId, member, summary.LastMessageId, lastMessage, true));
        if (session->IsOver) break;
    }
    if (session->IsOver) chats.clear();
    co_return chats;
}

base::Task<DiscordChatPtr> DiscordChats::GetChat(MemberPtr member) {
    const auto hold = Hold();
    const auto session = co_await _manager.WaitForReady();
    if (!session) throw DiscordNotAvailableException();
    const uint64_t id = co_await ResolveDiscordId(std::move(member));
    if (!session->IsOver && !_areSummariesLoaded) co_await GetChats();
    if (session->IsOver) throw DiscordNotAvailableException();
    const auto resolved = _manager.Players().ResolveMember(*session, id);
    if (session->IsOver) throw DiscordNotAvailableException();
    co_return GetOrCreateChat(id, resolved, 0, nullptr, false);
}

DiscordChatPtr DiscordChats::GetOrCreateChat(uint64_t discordId, const MemberPtr& member,
                                             uint64_t lastMessageId,
                                             const ChatMessagePtr& lastMessage, bool hasChannel) {
    DiscordChatPtr& known = _chats[discordId];
    const bool isNew = !known;
    if (isNew) known = std::make_shared<DiscordChat>(*this, discordId, member, hasChannel);
    const DiscordChatPtr chat = known;  // an observer may clear the table
    if (isNew) chat->Start();
    if (hasChannel) chat->MarkChannel();
    chat->Update(member, lastMessageId, lastMessage);
    return chat;
}

void DiscordChats::Move(uint64_t previous, uint64_t current) {
    const auto session = _manager.Session();
    if (!session) return;
    const auto moved = _chats.extract(previous);
    if (!moved) return;
    const DiscordChatPtr chat = moved.mapped();
    const DiscordChatPtr there = _chats.try_emplace(current, chat).first->second;
    chat->Rekey(current);
    if (there != chat && there->HasChannel()) chat->MarkChannel();
    chat->Update(_manager.Players().GetMember(*session, current), 0, nullptr);
}

base::Task<uint64_t> DiscordChats::ResolveDiscordId(MemberPtr member) {
    if (const auto* onDiscord = dynamic_cast<const DiscordMember*>(member.get())) {
        co_return onDiscord->DiscordId();
    }
    const auto hold = Hold();
    const uint64_t id = co_await _manager.Players().FetchDiscordId(member->PlayerId());
    if (!id) throw base::ArgumentError("no discord account for player");
    co_return id;
}

base::Task<ChatMessages> DiscordChats::GetHistory(MemberPtr member, int32_t limit) {
    const auto hold = Hold();
    const auto session = _manager.RequireSession();
    const uint64_t id = co_await ResolveDiscordId(std::move(member));
    if (session->IsOver) throw DiscordNotAvailableException();
    co_return co_await GetHistoryByDiscordId(id, limit);
}

base::Task<ChatMessagePtr> DiscordChats::SendMessage(MemberPtr member, std::string content) {
    const auto hold = Hold();
    const auto session = _manager.RequireSession();
    const uint64_t id = co_await ResolveDiscordId(member);
    if (session->IsOver) throw DiscordNotAvailableException();
    co_return co_await SendMessageByDiscordId(id, member->PlayerId(), std::move(content));
}

// --- The messages.

ChatMessagePtr DiscordChats::BuildMessage(DiscordSession& session, const DiscordMessage& message) {
    const uint64_t self = _manager.LocalUserDiscordId();
    DiscordChatMessage built{
        .MessageId = message.Id,
        .ChannelId = message.ChannelId,
        .FromDiscordId = message.AuthorId,
        .ToDiscordId = message.RecipientId,
        .Content = message.Text,
        .SentAt = DiscordUtils::SnowflakeTime(message.Id),
        .FromSelf = message.AuthorId == self,
        .IsNotice = message.IsDisclosure,
        .CanOpenExternally =
            _manager.LocalAccountLinked() && session.Client->CanOpenMessageInDiscord(message.Id)};
    if (message.EditedAt) built.EditedAt = base::UtcTime::FromUnixMilliseconds(message.EditedAt);
    if (message.AdditionalContent) built.Media = MediaOf(*message.AdditionalContent);
    built.From = _manager.Players().ResolveMember(session, message.AuthorId);
    if (!session.IsOver) built.To = _manager.Players().ResolveMember(session, message.RecipientId);
    if (session.IsOver) return nullptr;
    return std::make_shared<const DiscordChatMessage>(std::move(built));
}

void DiscordChats::OnMessageCreated(uint64_t messageId) {
    const auto session = _manager.Session();
    if (!session) return;
    const auto message = session->Client->GetMessage(messageId);
    if (!message) {
        _manager.Logger().Logf(LogLevel::Warn, "OnDiscordMessageCreated: no handle for message {0}",
                               messageId);
        return;
    }
    const auto built = BuildMessage(*session, *message);
    if (!built) return;
    _manager.Logger().Logf(LogLevel::Info, "received chat message {0} from {1}", built->ID(),
                           built->From->PlayerId());
    GetOrCreateChat(built->ToDiscordId, built->To, 0, nullptr, true);
    if (!session->IsOver) _incomingMessages.OnNext(built);
}

void DiscordChats::OnMessageUpdated(uint64_t messageId) {
    const auto session = _manager.Session();
    const auto message = session ? session->Client->GetMessage(messageId) : nullptr;
    if (!message) {
        _manager.Logger().Logf(LogLevel::Warn, "OnDiscordMessageUpdated: no handle for message {0}",
                               messageId);
        return;
    }
    PublishChange(message->RecipientId, messageId, ChatMessageChangeKind::Updated);
}

void DiscordChats::OnMessageDeleted(uint64_t messageId, uint64_t channelId) {
    const auto session = _manager.Session();
    const auto readers =
        session ? session->Client->GetChannelRecipients(channelId) : std::vector<uint64_t>();
    const uint64_t self = _manager.LocalUserDiscordId();
    const auto other = std::ranges::find_if(readers, [&](uint64_t id) { return id != self; });
    if (other == readers.end() || !*other) {
        _manager.Logger().Logf(
            LogLevel::Warn, "OnDiscordMessageDeleted: no recipient for message {0} in channel {1}",
            messageId, channelId);
        return;
    }
    PublishChange(*other, messageId, ChatMessageChangeKind::Deleted);
}

void DiscordChats::PublishChange(uint64_t discordId, uint64_t messageId,
                                 ChatMessageChangeKind kind) {
    const auto session = _manager.Session();
    const auto member = _manager.Players().ResolveMember(*session, discordId);
    if (!session->IsOver) _messageChanges.OnNext({member, std::to_string(messageId), kind});
}

base::Task<ChatMessages> DiscordChats::GetHistoryByDiscordId(uint64_t discordId, int32_t limit) {
    const auto hold = Hold();
    const auto session = _manager.RequireSession();
    const auto answer = co_await session->Client->GetUserMessagesWithLimit(discordId, limit);
    if (session->IsOver) throw DiscordNotAvailableException();
    ChatMessages messages;
    if (answer.Result.ErrorCode == DiscordErrorCodes::UnknownChannel) co_return messages;
    if (!_manager.Results().HandleResult("GetUserMessagesWithLimit", answer.Result,
                                         session->GetUser(discordId))) {
        throw DiscordOperationFailedException(answer.Result);
    }
    for (const DiscordMessagePtr& message : answer.Value) {
        messages.push_back(BuildMessage(*session, *message));
        if (session->IsOver) throw DiscordNotAvailableException();
    }
    co_return messages;
}

base::Task<ChatMessagePtr> DiscordChats::SendMessageByDiscordId(uint64_t discordId,
                                                                std::string playerId,
                                                                std::string content) {
    const auto hold = Hold();
    const auto session = _manager.RequireSession();
    const auto turn = co_await session->OneMessage.Acquire();
    if (session->IsOver) throw DiscordNotAvailableException();
    _manager.Results().ThrowIfRateLimited(sendOperation);

    services::discord::game::v1::ChatRequest request;
    request.set_message(std::move(content));
    request.set_to_player_id(std::move(playerId));
    request.set_to_discord_id(discordId);
    const auto response = co_await _manager.Service().Chat(std::move(request));
    if (session->IsOver) throw DiscordNotAvailableException();
    const std::string& text = response.filtered_message();

    const auto answer = co_await session->Client->SendUserMessage(discordId, text);
    if (session->IsOver) throw DiscordNotAvailableException();
    if (!_manager.Results().HandleResult(sendOperation, answer.Result,
                                         session->GetUser(discordId))) {
        if (answer.Result.ErrorCode == DiscordErrorCodes::CannotSendMessagesToUser) {
            throw DiscordCannotMessageUserException(discordId);
        }
        throw DiscordOperationFailedException(answer.Result);
    }
    const auto known = session->Client->GetMessage(answer.Value);
    auto message = BuildMessage(*session, known ? *known
                                                : DiscordMessage{.Id = answer.Value,
                                                                 .AuthorId = _localDiscordId,
                                                                 .RecipientId = discordId,
                                                                 .Text = text});
    if (!message) throw DiscordNotAvailableException();
    co_return message;
}

void DiscordChats::OpenMessageInDiscord(uint64_t channelId, uint64_t messageId) const {
    _manager.RequireSession();
    const auto& settings = _manager.Root().Config().CustomData;
    const auto found = settings.find(webHostKey);
    const auto* host =
        found == settings.end() ? nullptr : std::any_cast<std::string>(&found->second);
    engine::Device::Current().OpenUrl(base::CompositeFormat(
        "https://{0}/channels/@me/{1}/{2}", host ? *host : "discord.com", channelId, messageId));
}

// --- The read marks.

base::Task<base::UtcTime> DiscordChats::GetLastRead(std::string playerId, uint64_t discordId) {
    const auto hold = Hold();
    try {
        const auto keychain = _manager.Root().Config().Keychain;
        auto bytes =
            co_await keychain->Read(LastReadKey(discordId, playerId), KeychainScope::Device);
        if (!bytes) bytes = co_await keychain->Read(LastReadKey(discordId), KeychainScope::Device);
        if (!bytes || bytes->size() != sizeof(int64_t)) co_return base::UtcTime();
        uint64_t milliseconds = 0;
        for (size_t i = 0; i < sizeof(milliseconds); ++i) {
            milliseconds |= uint64_t{static_cast<uint8_t>((*bytes)[i])} << (8 * i);
        }
        co_return base::UtcTime::FromUnixMilliseconds(static_cast<int64_t>(milliseconds));
    } catch (const std::exception& error) {
        _manager.Logger().Logf(LogLevel::Warn, "failed to read last-read timestamp for {0}: {1}",
                               discordId, error);
        co_return base::UtcTime();
    }
}

base::Task<> DiscordChats::SetLastRead(std::string playerId, uint64_t discordId,
                                       base::UtcTime time) {
    const auto hold = Hold();
    try {
        const auto milliseconds = static_cast<uint64_t>(time.UnixMilliseconds());
        std::string bytes(sizeof(milliseconds), '\0');
        for (size_t i = 0; i < bytes.size(); ++i) {
            bytes[i] = static_cast<char>(milliseconds >> (8 * i));
        }
        const auto keychain = _manager.Root().Config().Keychain;
        co_await keychain->Write(LastReadKey(discordId, playerId), std::move(bytes),
                                 KeychainScope::Device);
    } catch (const std::exception& error) {
        _manager.Logger().Logf(LogLevel::Warn, "failed to write last-read timestamp for {0}: {1}",
                               discordId, error);
    }
}

}  // namespace social
