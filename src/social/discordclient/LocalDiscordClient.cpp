/*
 * Talks to a simulated Discord over one two-way stream. Each operation packs a `Request` and
 * passes it to `Line::Ask`, which numbers it and returns a task. `Line::Read` receives the events,
 * and `Take` completes the matching task or updates the stored users, messages and invites before
 * it tells the game. The getters read only this stored data, so they don't wait for the server.
 * `UpdateToken` is what opens the stream and therefore has to come before `Connect`. After a
 * break, the line signs in again by itself as long as a connection is wanted.
 */
#include "social/discordclient/LocalDiscordClient.h"

#include <algorithm>
#include <map>

#include "base/Crypto.h"
#include "base/Encoding.h"
#include "base/Operators.h"
#include "localserver/discord.client.h"
#include "localserver/discord.pb.h"
#include "platform/core/Config.h"
#include "platform/core/net/CallInvokerCreator.h"
#include "platform/core/net/StreamConnection.h"

namespace social {

using namespace localserver::discord;

namespace {

DiscordResult ToResult(const localserver::discord::Answer& answer) {
    // The cast requires the server to number its errors like `DiscordErrorType`, where 0 means
    // success. `ResponseBody` isn't filled in and stays empty.
    return {.Type = static_cast<DiscordErrorType>(answer.error_type()),
            .Error = answer.error(),
            .ErrorCode = answer.error_code(),
            .HttpStatus = answer.http_status(),
            .RetryAfter = answer.retry_after()};
}

DiscordActivity FromMessage(const localserver::discord::Activity& message) {
    DiscordActivity activity{.Name = message.name(),
                             .SupportedPlatforms = message.supported_platforms(),
                             .Details = message.details(),
                             .State = message.state(),
                             .JoinSecret = message.join_secret(),
                             .Start = message.start()};
    // An absent id or party has to remain nullopt. Reading the field regardless would give
    // protobuf's default of 0, and the activity would no longer compare equal to the one that was
    // sent.
    if (message.has_application_id()) activity.ApplicationId = message.application_id();
    if (message.has_party()) {
        const Party& party = message.party();
        activity.Party = {party.id(), party.current_size(), party.max_size()};
    }
    return activity;
}

localserver::discord::Activity ToMessage(const DiscordActivity& activity) {
    localserver::discord::Activity message;
    if (activity.ApplicationId) message.set_application_id(*activity.ApplicationId);
    message.set_name(activity.Name);
    message.set_supported_platforms(activity.SupportedPlatforms);
    message.set_details(activity.Details);
    message.set_state(activity.State);
    if (activity.Party) {
        message.mutable_party()->set_id(activity.Party->Id);
        message.mutable_party()->set_current_size(activity.Party->CurrentSize);
        message.mutable_party()->set_max_size(activity.Party->MaxSize);
    }
    message.set_join_secret(activity.JoinSecret);
    message.set_start(activity.Start);
    return message;
}

DiscordUser FromMessage(const User& message) {
    DiscordUser user{.Id = message.id(),
                     .Username = message.username(),
                     .GlobalName = message.display_name(),
                     .IsProvisional = message.is_provisional(),
                     .AvatarUrl = message.avatar_url(),
                     .Status = static_cast<DiscordStatus>(message.status()),
                     .ProviderIssuedUserIds = {message.provider_issued_user_ids().begin(),
                                               message.provider_issued_user_ids().end()}};
    if (message.has_activity()) user.GameActivity = FromMessage(message.activity());
    // Without this field the relationship stays nullopt, which is not the same as a relationship
    // whose two types are None. The user's own id is filled in, and `GetRelationships` relies on
    // that when it leaves out the empty ones.
    if (message.has_relationship()) {
        const Relationship& relationship = message.relationship();
        user.Relationship = {message.id(),
                             static_cast<DiscordRelationshipType>(relationship.discord_type()),
                             static_cast<DiscordRelationshipType>(relationship.game_type())};
    }
    return user;
}

DiscordMessagePtr FromMessage(const Message& message) {
    DiscordMessage read{.Id = message.id(),
                        .ChannelId = message.channel_id(),
                        .AuthorId = message.author_id(),
                        .RecipientId = message.recipient_id(),
                        .Text = message.text(),
                        .EditedAt = message.edited_at(),
                        .IsDisclosure = message.is_disclosure()};
    if (message.has_content()) {
        read.AdditionalContent = {message.content().type(), message.content().title(),
                                  static_cast<uint8_t>(message.content().count())};
    }
    // The object is immutable, so an edit replaces the pointer in `Messages`, and whoever holds
    // the earlier one keeps the earlier text.
    return std::make_shared<const DiscordMessage>(std::move(read));
}

platform::Logger& Silence() {
    // Static, so that a reference to it remains valid however long a stream lives.
    static platform::NullLogger logger;
    return logger;
}

}  // namespace

/// The stream to the server and the data received through it. It outlives its client until the
/// stream has ended.
class LocalDiscordClient::Line : public std::enable_shared_from_this<Line> {
public:
    Line(std::shared_ptr<platform::CallInvoker> server, Events events)
        : _server{std::move(server)}, _events(std::move(events)) {}

    base::Task<Answer> Ask(Request request) {
        // The token and the wish for a connection are remembered even if the request can't be sent
        // now, because `Reopen` and `Break` depend on them.
        if (request.has_update_token()) _token = request.update_token();
        if (request.has_connect()) _isWanted = request.connect();
        // Only a token opens a stream, so that signing in is the first request on it. Without a
        // stream, any other request fails at once with NetworkError and isn't queued.
        if (!_stream && request.has_update_token()) {
            _call = _server.Connect();
            _stream = std::make_shared<Stream>(_call, Silence());
            (void)Read(_stream);
        }
        if (!_stream)
            return base::Task<Answer>::FromResult(Failure(DiscordErrorType::NetworkError));
        request.set_id(++_lastId);
        // The task is registered before the request is written, so that the answer finds it. The
        // ids start at 1 and continue across streams, so an answer can't be matched to a request
        // from an earlier stream.
        const auto task = _pending[_lastId].Task();
        (void)_stream->Write(std::move(request));  // if this fails, reading fails, too
        return task;
    }

    /// Called when the client is destroyed.
    void Close() {
        // Set first, so that no status is reported from here on. Then the timer is stopped, which
        // prevents another sign-in, and the operations still waiting complete with
        // ClientDestroyed.
        _isClosed = true;
        _reopening.End();
        End(DiscordErrorType::ClientDestroyed);
    }

    DiscordUserPtr Find(uint64_t id) const {
        const auto found = _users.find(id);
        return found == _users.end() ? nullptr : found->second;
    }

    void SetStatus(DiscordClientStatus status, DiscordErrorType error = DiscordErrorType::None) {
        // The status is recorded even if nobody is told, because `Take` uses it to decide whether
        // users belong to a sign-in in progress.
        _status = status;
        if (!_isClosed && _events.StatusChanged) _events.StatusChanged(status, error, 0);
    }

    // This stays 0 until the first sign-in is complete, and changes together with `Users`, so that
    // `CurrentUser` doesn't mix an old id with new users.
    uint64_t Self = 0;
    std::map<uint64_t, DiscordMessagePtr> Messages;
    std::map<uint64_t, uint64_t> Channels;  ///< the other participant of each channel
    std::map<uint64_t, uint64_t> Invites;   ///< the senders of valid invites, by message

    const std::map<uint64_t, DiscordUserPtr>& Users() const { return _users; }

private:
    using Stream = platform::StreamConnection<Request, Event>;

    // Limits of the pause before a broken stream is opened again.
    static constexpr base::Ticks MinPause = std::chrono::seconds(1);
    static constexpr base::Ticks MaxPause = std::chrono::seconds(10);

    // Has the form of a server's answer, so that callers handle a lost connection like any other
    // failed operation.
    static Answer Failure(DiscordErrorType type) {
        Answer answer;
        answer.set_error_type(static_cast<int>(type));
        answer.set_error("not connected to Discord");
        return answer;
    }

    base::Task<> Read(std::shared_ptr<Stream> stream) {
        // Keeps the line alive while the stream is being read, even if a handler destroys the
        // client in the middle of an event.
        const auto self = shared_from_this();
        try {
            while (const auto event = co_await stream->Next()) {
                // `End` or a later sign-in may have replaced the stream during the wait. What
                // still arrives on the old one must not change the data or complete any requests.
                if (_stream != stream) co_return;
                Take(*event);
            }
        } catch (const base::Exception& error) {
            if (_stream == stream && _events.Log) {
                _events.Log(error.what(), DiscordLogSeverity::Error);
            }
        }
        // The end of the stream and an exception both lead here. If `End` has already dropped this
        // stream, there is nothing left to break, and a second pause would be started for no
        // reason.
        if (_stream == stream) Break();
    }

    /// Ends the broken stream. It is opened again after a pause, which doubles each time.
    void Break() {
        End(DiscordErrorType::NetworkError);
        if (_isWanted) {
            // The pause is 0 after a successful sign-in, so the first break gives max(0, 1) = 1
            // second, and further ones 2, 4, 8 and then 10, since 16 is above the limit. Only the
            // Ready event resets it; merely opening a stream doesn't.
            _pause = std::clamp(2 * _pause, MinPause, MaxPause);
            // The weak pointer keeps the timer from prolonging the life of a line whose client is
            // gone.
            _reopening = base::Timer(_pause).Subscribe([weak = weak_from_this()] {
                if (const auto line = weak.lock()) (void)Reopen(line);
            });
        }
        // Reported last, since a handler may destroy the client. `Close` can then stop the timer
        // that has just been started; in the opposite order, the timer would start after `Close`.
        SetStatus(DiscordClientStatus::Disconnected, DiscordErrorType::NetworkError);
    }

    /// Signs in with the previous token. If that fails, asks the game for a new one.
    static base::Task<> Reopen(std::shared_ptr<Line> line) {
        if (line->_stream) co_return;  // the game has already opened it again
        Request signIn;
        signIn.set_update_token(line->_token);
        const auto answering = line->Ask(std::move(signIn));
        // `Ask` has just opened this stream. It is remembered in order to find out after the wait
        // whether it is still the current one.
        const auto stream = line->_stream;
        const Answer answer = co_await answering;
        // If the stream broke in the meantime, `Break` has already planned the next attempt. If
        // the game opened another or called `Disconnect`, this attempt is obsolete.
        if (!stream || line->_stream != stream || !line->_isWanted) co_return;
        if (answer.error_type()) {
            // `Break` comes first, so that a handler of `TokenExpired` which sets a new token gets
            // a new stream. The attempt planned by `Break` then finds that stream and does
            // nothing.
            line->Break();
            if (!line->_isClosed && line->_events.TokenExpired) line->_events.TokenExpired();
            co_return;
        }
        Request connect;
        connect.set_connect(true);
        (void)line->Ask(std::move(connect));
        line->SetStatus(DiscordClientStatus::Connecting);
    }

    void End(DiscordErrorType reason) {
        // The call, the stream and the pending requests are taken out before any result is set.
        // Code that reacts to a failure thus finds the line already without a stream, and can ask
        // again without changing the map in this loop.
        const auto call = std::exchange(_call, {});
        _stream = nullptr;
        for (const auto& [id, source] : std::exchange(_pending, {})) {
            source.TrySetResult(Failure(reason));
        }
        if (call) call.Dispose();
    }

    void Take(const Event& event) {
        switch (event.event_case()) {
            case Event::kAnswer:
                // Messages are stored before the request completes, so that `GetMessage` already
                // knows them when the caller continues.
                for (const Message& message : event.answer().messages()) Keep(message);
                if (event.answer().error_type() && _events.Log) {
                    _events.Log(event.answer().error(), DiscordLogSeverity::Error);
                }
                // Extracting the entry first means that each request completes once. An answer
                // whose id isn't pending is ignored.
                if (const auto asked = _pending.extract(event.answer().request_id())) {
                    asked.mapped().TrySetResult(event.answer());
                }
                break;
            case Event::kConnected:
                // Drops what an unfinished sign-in may have left behind. The known invites are all
                // put in doubt; `TakeInvite` removes those that the server sends again.
                _coming.clear();
                _unconfirmed = Invites;
                SetStatus(DiscordClientStatus::Connected);
                break;
            case Event::kSelf:
                // Only noted for now: `Self` keeps its previous value until Ready, when the users
                // are exchanged as well.
                _nextSelf = event.self().id();
                Take(event.self());
                break;
            case Event::kOther:
                Take(event.other());
                break;
            case Event::kReady:
                _pause = {};
                // The previous users remain valid until all new ones have arrived.
                Self = _nextSelf;
                // Replaces the whole map, so that users who weren't sent again disappear. No event
                // is raised for each user; the Ready status tells the game to read them anew.
                _users = std::exchange(_coming, {});
                // What is left was not confirmed by the server and ends now. This happens after
                // the exchange of users, so handlers of `InviteUpdated` already see the new ones.
                for (const auto& [message, sender] : std::exchange(_unconfirmed, {})) {
                    TakeInvite({message, sender}, false);
                }
                SetStatus(DiscordClientStatus::Ready);
                break;
            case Event::kMessageCreated:
                Keep(event.message_created());
                if (_events.MessageCreated) _events.MessageCreated(event.message_created().id());
                break;
            case Event::kMessageUpdated:
                Keep(event.message_updated());
                if (_events.MessageUpdated) _events.MessageUpdated(event.message_updated().id());
                break;
            case Event::kMessageDeleted: {
                const Message& message = event.message_deleted();
                // Stored only to record the channel, so that `GetChannelRecipients` works in the
                // handler even if this message was never seen before. The message itself is
                // removed again before the handler runs.
                Keep(message);
                Messages.erase(message.id());
                if (_events.MessageDeleted) {
                    _events.MessageDeleted(message.id(), message.channel_id());
                }
                break;
            }
            case Event::kInvite:
                TakeInvite({event.invite().message_id(), event.invite().sender_id()},
                           event.invite().is_valid());
                break;
            case Event::kTokenExpired:
                if (_events.TokenExpired) _events.TokenExpired();
                break;
            default:
                break;
        }
    }

    void Take(const User& message) {
        auto user = std::make_shared<const DiscordUser>(FromMessage(message));
        // Until Ready, users are collected silently, and the previous ones stay visible through
        // `Find`.
        if (_status != DiscordClientStatus::Ready) {
            _coming[user->Id] = std::move(user);
            return;
        }
        const DiscordUserPtr before = std::exchange(_users[user->Id], user);
        // The server may repeat a user without any change, which isn't worth an event.
        if (before && *before == *user) return;
        // A user who is new here counts as a changed relationship. If somebody known merely goes
        // from Online to Idle, `UserUpdated` is raised; if they also become a friend in the same
        // event, only `RelationshipChanged` is.
        const bool stands = before && before->Relationship == user->Relationship;
        const auto& tell = stands ? _events.UserUpdated : _events.RelationshipChanged;
        if (tell) tell(user->Id);
    }

    void TakeInvite(DiscordActivityInvite invite, bool isValid) {
        _unconfirmed.erase(invite.MessageId);
        // True only if the map has changed. A valid invite that is sent again after a new sign-in
        // is therefore not announced twice, and the end of an unknown one is not announced at all.
        const bool isNews = isValid ? Invites.emplace(invite.MessageId, invite.SenderId).second
                                    : Invites.erase(invite.MessageId) > 0;
        const auto& tell = isValid ? _events.InviteCreated : _events.InviteUpdated;
        if (isNews && tell) tell(invite);
    }

    void Keep(const Message& message) {
        Messages[message.id()] = FromMessage(message);
        // The recipient is the other participant whoever wrote the message, so any message is
        // enough to identify the channel's partner.
        Channels[message.channel_id()] = message.recipient_id();
    }

    const localserver::discord::DiscordClient _server;
    const Events _events;
    platform::StreamCall<Request, Event> _call;
    std::shared_ptr<Stream> _stream;
    bool _isClosed = false;
    DiscordClientStatus _status = DiscordClientStatus::Disconnected;
    std::string _token;
    bool _isWanted = false;  ///< the game has asked for a connection
    base::Ticks _pause{};
    base::Subscription _reopening;
    int _lastId = 0;
    std::map<int, base::TaskCompletionSource<Answer>> _pending;
    std::map<uint64_t, DiscordUserPtr> _users;
    // Received during a sign-in that isn't complete yet.
    uint64_t _nextSelf = 0;
    std::map<uint64_t, DiscordUserPtr> _coming;
    /// Invites from before the sign-in. They have ended unless the server sends them again.
    std::map<uint64_t, uint64_t> _unconfirmed;
};

base::Subscription LocalDiscordClient::Install(const platform::Config& server) {
    const auto channel = platform::CallInvokerCreator::CreateChannel(server);
    // All clients share this channel, but each opens its own stream on it.
    SetFactory([channel](Events events) {
        return std::make_unique<LocalDiscordClient>(channel, std::move(events));
    });
    return base::Subscription([channel] {
        // The factory is removed first, so that no new client can be created on a channel that is
        // closing.
        SetFactory({});
        channel->Close().Wait();
    });
}

LocalDiscordClient::LocalDiscordClient(std::shared_ptr<platform::CallInvoker> server, Events events)
    : _line(std::make_shared<Line>(std::move(server), std::move(events))) {}

// The line itself may live on until its stream has been read to the end, but it must stop
// reporting to the game now.
LocalDiscordClient::~LocalDiscordClient() { _line->Close(); }

base::Task<DiscordResult> LocalDiscordClient::ResultOf(base::Task<Answer> answer) {
    co_return ToResult(co_await std::move(answer));
}

base::Task<DiscordResult> LocalDiscordClient::UpdateToken(std::string token) {
    Request request;
    request.set_update_token(std::move(token));
    return ResultOf(_line->Ask(std::move(request)));
}

void LocalDiscordClient::Connect() {
    Request request;
    request.set_connect(true);
    const auto line = _line;  // an event handler may destroy the client
    (void)line->Ask(std::move(request));
    line->SetStatus(DiscordClientStatus::Connecting);
}

void LocalDiscordClient::Disconnect() {
    // The stream stays open, so `Connect` can follow without a new token. Since the connection is
    // no longer wanted, a break after this doesn't lead to another sign-in.
    Request request;
    request.set_connect(false);
    const auto line = _line;
    (void)line->Ask(std::move(request));
    line->SetStatus(DiscordClientStatus::Disconnected);
}

base::Task<DiscordAnswer<DiscordAuthorization>> LocalDiscordClient::Authorize(uint64_t) {
    // The server receives only the hash of the verifier. The verifier itself goes back to the
    // caller along with the code, so that whoever redeems the code can show that they made this
    // request.
    const std::string verifier = base::ToBase64Url(base::RandomBytes(32));
    Request request;
    request.set_authorize(base::Sha256(verifier));
    const auto line = _line;
    const auto answer = co_await line->Ask(std::move(request));
    co_return {ToResult(answer), {answer.text(), verifier, "trov://discord/authorized"}};
}

DiscordUserPtr LocalDiscordClient::CurrentUser() const { return _line->Find(_line->Self); }

DiscordUserPtr LocalDiscordClient::GetUser(uint64_t id) const { return _line->Find(id); }

std::vector<DiscordRelationship> LocalDiscordClient::GetRelationships() const {
    std::vector<DiscordRelationship> relationships;
    for (const auto& [id, user] : _line->Users()) {
        // Leaves out the local user and strangers, who have no relationship, and those for whom
        // both types are None. Somebody who is a friend only in the game or only on Discord is
        // included.
        if (user->Relationship && *user->Relationship != DiscordRelationship{id}) {
            relationships.push_back(*user->Relationship);
        }
    }
    return relationships;
}

DiscordMessagePtr LocalDiscordClient::GetMessage(uint64_t id) const {
    const auto found = _line->Messages.find(id);
    return found == _line->Messages.end() ? nullptr : found->second;
}

std::vector<uint64_t> LocalDiscordClient::GetChannelRecipients(uint64_t channelId) const {
    const auto found = _line->Channels.find(channelId);
    // A channel is known only once one of its messages has been received; until then the result is
    // empty.
    if (found == _line->Channels.end()) return {};
    return {_line->Self, found->second};
}

bool LocalDiscordClient::CanOpenMessageInDiscord(uint64_t messageId) const {
    const auto message = GetMessage(messageId);
    // The recipient is the other person, so this asks whether they have a full account. The result
    // is false if the message or the user is unknown.
    const auto other = message ? GetUser(message->RecipientId) : nullptr;
    return other && !other->IsProvisional;
}

bool LocalDiscordClient::IsInviteValid(const DiscordActivityInvite& invite) const {
    // Only the message id counts. The answer is the latest known state and isn't requested from
    // the server.
    return _line->Invites.contains(invite.MessageId);
}

base::Task<DiscordResult> LocalDiscordClient::UpdateProvisionalAccountDisplayName(
    std::string name) {
    Request request;
    request.set_update_name(std::move(name));
    return ResultOf(_line->Ask(std::move(request)));
}

base::Task<DiscordResult> LocalDiscordClient::UpdateRichPresence(DiscordActivity activity) {
    Request request;
    *request.mutable_update_presence() = ToMessage(activity);
    return ResultOf(_line->Ask(std::move(request)));
}

base::Task<DiscordResult> LocalDiscordClient::ChangeFriendship(DiscordFriendOperation operation,
                                                               uint64_t userId) {
    Request request;
    request.mutable_change_friendship()->set_operation(static_cast<int>(operation));
    request.mutable_change_friendship()->set_user_id(userId);
    return ResultOf(_line->Ask(std::move(request)));
}

base::Task<DiscordAnswer<std::vector<DiscordMessageSummary>>>
LocalDiscordClient::GetUserMessageSummaries() {
    Request request;
    request.mutable_read_summaries();
    // Nothing after the wait uses the client, which may have been destroyed by then. In that case,
    // the answer is a failure and the list is empty.
    const auto answer = co_await _line->Ask(std::move(request));
    std::vector<DiscordMessageSummary> summaries;
    // Each message in the answer stands for one conversation, identified by its other participant.
    for (const Message& message : answer.messages()) {
        summaries.push_back({message.recipient_id(), message.id()});
    }
    co_return {ToResult(answer), std::move(summaries)};
}

base::Task<DiscordAnswer<std::vector<DiscordMessagePtr>>>
LocalDiscordClient::GetUserMessagesWithLimit(uint64_t userId, int32_t limit) {
    Request request;
    request.mutable_read_messages()->set_user_id(userId);
    // Passed on unchanged: the server applies the limit and determines the order, which is kept
    // below.
    request.mutable_read_messages()->set_limit(limit);
    const auto answer = co_await _line->Ask(std::move(request));
    std::vector<DiscordMessagePtr> messages;
    for (const Message& message : answer.messages()) messages.push_back(FromMessage(message));
    co_return {ToResult(answer), std::move(messages)};
}

base::Task<DiscordAnswer<uint64_t>> LocalDiscordClient::SendUserMessage(uint64_t userId,
                                                                        std::string text) {
    Request request;
    request.mutable_send_message()->set_user_id(userId);
    request.mutable_send_message()->set_text(std::move(text));
    const auto answer = co_await _line->Ask(std::move(request));
    // The answer contains the new message, which `Take` has already stored under this id. If
    // sending failed and there is no message, the id is 0.
    co_return {ToResult(answer), answer.messages_size() ? answer.messages(0).id() : 0};
}

void LocalDiscordClient::SetShowingChat(bool isShowing) {
    Request request;
    request.set_show_chat(isShowing);
    (void)_line->Ask(std::move(request));
}

base::Task<DiscordResult> LocalDiscordClient::SendActivityInvite(uint64_t userId,
                                                                 std::string text) {
    Request request;
    request.mutable_send_invite()->set_user_id(userId);
    request.mutable_send_invite()->set_text(std::move(text));
    return ResultOf(_line->Ask(std::move(request)));
}

base::Task<DiscordAnswer<std::string>> LocalDiscordClient::AcceptActivityInvite(
    DiscordActivityInvite invite) {
    Request request;
    request.set_accept_invite(invite.MessageId);
    // The invite isn't checked here against the known ones; an invite that has ended is for the
    // server to judge, and its verdict comes back in the result.
    const auto answer = co_await _line->Ask(std::move(request));
    co_return {ToResult(answer), answer.text()};
}

}  // namespace social
