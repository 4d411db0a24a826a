/*
 * Serves simulated Discord clients over duplex streams. A request may first be held by a test;
 * then it is refused, used to sign in, or performed by `Operate` as a step of `_people`, and the
 * answer goes back with the id of the request. A client has to send a token before other
 * operations work, and has to connect before its session is in `_sessions` and receives events.
 * Steps guard the sessions, codes and invites, while `_lock` guards the refusals and delays, which
 * are looked up outside steps. Changes reach clients through the `Tell` methods, which hand the
 * sending to `_people.Then`.
 */
#include "localserver/DiscordNetwork.h"

#include <algorithm>
#include <cctype>

#include "base/Crypto.h"
#include "base/Exception.h"
#include "base/Guid.h"
#include "base/Text.h"
#include "localserver/AssetsService.h"
#include "localserver/Server.h"
#include "localserver/discord.methods.h"

namespace localserver {

using namespace discord;

/// A delayed request. The test may release it before it arrives.
struct DiscordNetwork::Held {
    // Guards both fields below. Whichever comes first, release or request, leaves its mark here
    // for the other: a released flag lets the request pass, and a stored function is run by the
    // release.
    std::mutex Lock;
    bool IsReleased = false;
    std::function<void()> Waiting;
};

namespace {

enum Status { Online, Offline };
enum ErrorType { HTTPError = 2, ClientNotReady = 3, AuthorizationFailed = 8 };
enum ErrorCode { UnknownChannel = 10003, UnknownSession = 10020, InvalidFormBody = 50035 };
/// In bytes. A message can have 2000 characters, and nothing else is longer.
constexpr size_t LargestRequest = 10'000;

/// Other players see the name, so its length is limited and it can't contain line breaks or markup.
bool IsSoundName(const std::string& name) {
    constexpr size_t longest = 32;
    // The parameter is unsigned because `std::isalnum` is undefined for negative values, which
    // bytes outside ASCII can have as plain `char`.
    const auto isAllowed = [](unsigned char c) { return std::isalnum(c) || c == ' '; };
    return name.size() <= longest && std::ranges::all_of(name, isAllowed);
}

}  // namespace

DiscordNetwork::DiscordNetwork(Server& server)
    : _server(server), _assets(server.Get<AssetsService>()) {
    server.HandleDuplex(
        discord::DiscordMethods::Connect, [this](std::shared_ptr<ClientStream> stream) {
            // Both callbacks share this session. Its `UserId` stays 0 until `SignIn`, and it isn't
            // in `_sessions` before the connect operation.
            const auto session = std::make_shared<Session>();
            session->Stream = stream;
            stream->OnMessage(
                [this, session](const discord::Request& request) { OnRequest(session, request); });
            stream->OnEnd([this, session] { Leave(session); });
        });
}

DiscordNetwork::~DiscordNetwork() = default;

// Shifting by 22 bits leaves 4,194,304 ids for each millisecond. One second after the start of
// 2015 gives 1000 << 22 = 4,194,304,000. Ids therefore sort by creation time, which the ordering
// of messages relies on.
uint64_t DiscordNetwork::IdAt(base::UtcTime time) {
    const auto age = time - base::UtcTime::FromDate(2015, 1, 1);
    return static_cast<uint64_t>(std::chrono::floor<std::chrono::milliseconds>(age).count()) << 22;
}

// Ids strictly increase: a second call in the same millisecond, or after the clock was set back,
// returns the previous id plus one.
uint64_t DiscordNetwork::NewId() { return _lastId = std::max(_lastId + 1, IdAt(_server.Now())); }

// Returns null for unknown ids before `Run` is reached with their key. The pointer refers to the
// stored state and not to a copy, so changes through it are kept.
Account* DiscordNetwork::Find(uint64_t id) {
    const std::string key = std::to_string(id);
    const auto madeUp = _assets.Find<Account>(key);
    if (!madeUp && !_people.Find(key)) return nullptr;
    auto& account = _people.Run(key, [](Player& player) { return &player; })->State<Account>();
    // A fictional user starts as a copy of the config data. Once the stored account has an id, it
    // is left alone, so that its relationships and conversations aren't reset.
    if (madeUp && !account.user().id()) account = *madeUp;
    return account.user().id() ? &account : nullptr;
}

// For ids that must exist, such as those in relationships. Ids that clients send go through `Find`
// in `Operate`, so that a wrong one gives a refusal and not an exception.
Account& DiscordNetwork::MustFind(uint64_t id) {
    Account* const account = Find(id);
    if (!account) throw base::ArgumentError("there is no user " + std::to_string(id));
    return *account;
}

// The decimal id is the key of the account in `_people`. The stored status stays `Offline`; `Show`
// replaces it while a session exists. For the player "abc", the provider id becomes "trov:abc".
uint64_t DiscordNetwork::Add(const std::string& name, const std::string& playerId) {
    return Run([&] {
        const uint64_t id = NewId();
        _people.Run(std::to_string(id), [&](Player& player) {
            auto& account = player.State<Account>();
            User& user = *account.mutable_user();
            user.set_id(id);
            user.set_username(name);
            user.set_display_name(name);
            user.set_status(Offline);
            if (playerId.empty()) return;
            user.set_is_provisional(true);
            user.add_provider_issued_user_ids(PlayerIdPrefix + playerId);
            account.set_player_id(playerId);
        });
        return id;
    });
}

// The notification comes after `edit`, so that clients receive the new state.
void DiscordNetwork::Edit(uint64_t id, const std::function<void(Account&)>& edit) {
    Run([&] {
        Account& account = MustFind(id);
        edit(account);
        TellOf(account);
    });
}

Account DiscordNetwork::Get(uint64_t id) {
    return Run([&] {
        const Account* const account = Find(id);
        return account ? *account : Account();
    });
}

// A second call for the same operation before a request arrives replaces the first answer. The
// request id needn't be set, because `Do` fills it in.
void DiscordNetwork::RefuseNext(Operation operation, Answer answer) {
    const std::lock_guard lock(_lock);
    _refusals[operation] = std::move(answer);
}

void DiscordNetwork::Cut(uint64_t id) {
    Run([&] {
        for (const SessionPtr& session : _sessions) {
            if (session->UserId != id) continue;
            // The end of a stream leads to `Leave`, which erases from `_sessions`, the list this
            // loop walks. So the closing is handed to `Then`.
            _people.Then([session] { session->Stream->Close(grpc::UNAVAILABLE, "cut"); });
        }
    });
}

// Only one delay per operation is kept: a second call before the request arrives replaces the
// first, whose release then has no effect.
std::function<void()> DiscordNetwork::HoldNext(Operation operation) {
    const auto held = std::make_shared<Held>();
    const std::lock_guard lock(_lock);
    _held[operation] = held;
    return [held] {
        std::unique_lock waiting(held->Lock);
        held->IsReleased = true;
        // Taking the function out makes further calls of the release do nothing. It runs after
        // unlocking, on the thread of the caller, so that the lock isn't held while the request is
        // performed.
        const auto next = std::exchange(held->Waiting, nullptr);
        waiting.unlock();
        if (next) next();
    };
}

Answer DiscordNetwork::Refuse(int code, const std::string& reason, int httpStatus) {
    Answer answer;
    answer.set_error_type(HTTPError);
    answer.set_error(reason);
    answer.set_error_code(code);
    answer.set_http_status(httpStatus);
    return answer;
}

// Strangers get a default relationship, so callers can read types without checking whether there
// is an entry.
Relationship DiscordNetwork::Between(const Account& owner, const Account& other) {
    const auto found = owner.relationships().find(other.user().id());
    return found == owner.relationships().end() ? Relationship() : found->second;
}

// --- Requests from clients.

void DiscordNetwork::OnRequest(const SessionPtr& session, const discord::Request& request) {
    std::shared_ptr<Held> held;
    {
        const std::lock_guard lock(_lock);
        // Extracting the entry makes the delay apply to one request only.
        if (auto found = _held.extract(request.operation_case())) held = found.mapped();
    }
    if (held) {
        const std::lock_guard lock(held->Lock);
        if (!held->IsReleased) {
            // The request is captured by copy, because `Do` may run long after this callback has
            // returned.
            held->Waiting = [this, session, request] { Do(session, request); };
            return;
        }
    }
    Do(session, request);
}

void DiscordNetwork::Do(const SessionPtr& session, const discord::Request& request) {
    Event event;
    Answer& answer = *event.mutable_answer();
    bool isRefused = false;
    {
        const std::lock_guard lock(_lock);
        // This comes after a possible delay, so a test can both hold and refuse the same request.
        if (auto refusal = _refusals.extract(request.operation_case())) {
            answer = std::move(refusal.mapped());
            isRefused = true;
        }
    }
    if (isRefused) {
        // The operation isn't performed.
    } else if (request.has_update_token()) {
        // Signing in isn't wrapped in a step as a whole; `SignIn` enters one only to change the
        // session.
        SignIn(session, request.update_token(), answer);
    } else {
        answer = Run([&] { return Operate(session, request); });
    }
    // Set last, since the branches above may replace the whole answer.
    answer.set_request_id(request.id());
    session->Stream->Send(event);
}

void DiscordNetwork::SignIn(const SessionPtr& session, const std::string& token, Answer& answer) {
    const std::string id = _people.WhoSent({{"authorization", "Bearer " + token}});
    const auto userId = base::ParseNumber<uint64_t>(id);
    if (!userId) {
        answer.set_error_type(AuthorizationFailed);
        answer.set_error("the token isn't valid");
        return;
    }
    // A new token for the same user keeps the client online. For another user, `Leave` must run
    // before `UserId` changes, because it ends the invites of the previous user and notifies that
    // user's contacts. The client then has to connect again.
    if (session->UserId != *userId) Leave(session);
    Run([&] { session->UserId = *userId; });
}

void DiscordNetwork::Leave(const SessionPtr& session) {
    Run([&] {
        session->IsOnline = false;
        session->Playing.Clear();
        // Makes repeated calls harmless, for example a disconnect followed by the end of the
        // stream. It also covers clients that never connected, whose `UserId` may be 0 and would
        // make `MustFind` throw.
        if (std::erase(_sessions, session) == 0) return;
        EndInvites(session->UserId);
        // The session is already erased, so `Show` no longer counts it when it works out the
        // status.
        TellOf(MustFind(session->UserId));
    });
}

Answer DiscordNetwork::Operate(const SessionPtr& session, const discord::Request& request) {
    Answer answer;
    if (!session->UserId) {
        answer.set_error_type(ClientNotReady);
        answer.set_error("nobody is signed in");
        return answer;
    }
    if (request.ByteSizeLong() > LargestRequest) return Refuse(InvalidFormBody, "too long");
    Account& me = MustFind(session->UserId);
    // Runs `act` with the other account. The user's own id is treated like an unknown one, so
    // `act` can rely on two different accounts.
    const auto with = [&](uint64_t id, const auto& act) {
        Account* const other = id == session->UserId ? nullptr : Find(id);
        return other ? act(*other) : Refuse(0, "there is no such user", 404);
    };
    switch (request.operation_case()) {
        case discord::Request::kConnect:
            if (!request.connect()) {
                Leave(session);
                break;
            }
            // Connecting twice doesn't list the session twice, but sends it the whole state again.
            if (!std::exchange(session->IsOnline, true)) _sessions.push_back(session);
            TellAll(session, me);
            TellOf(me);
            break;
        case discord::Request::kAuthorize:
            // The full account behind a provisional or other account is created at the first
            // authorization and reused afterwards. The code is stored with the digest sent by the
            // client, which `Redeem` compares with that of the verifier.
            if (!me.own_id()) me.set_own_id(Add(me.user().username()));
            answer.set_text(base::NewGuid());
            _codes[answer.text()] = {me.own_id(), request.authorize()};
            break;
        case discord::Request::kUpdateName:
            if (!me.user().is_provisional())
                return Refuse(0, "only provisional accounts can be renamed", 403);
            if (!IsSoundName(request.update_name())) return Refuse(InvalidFormBody, "invalid name");
            me.mutable_user()->set_username(request.update_name());
            me.mutable_user()->set_display_name(request.update_name());
            TellOf(me);
            break;
        case discord::Request::kUpdatePresence:
            // Accepting an invite returns the sender's current join secret, so invites end when it
            // changes. Other changes of the activity leave them valid.
            if (session->Playing.join_secret() != request.update_presence().join_secret()) {
                EndInvites(session->UserId);
            }
            session->Playing = request.update_presence();
            TellOf(me);
            break;
        case discord::Request::kChangeFriendship:
            return with(request.change_friendship().user_id(), [&](Account& other) {
                return Befriend(me, static_cast<Change>(request.change_friendship().operation()),
                                other);
            });
        case discord::Request::kReadSummaries:
            for (const auto& [id, conversation] : me.conversations()) {
                if (conversation.messages().empty()) continue;
                *answer.add_messages() = *conversation.messages().rbegin();
            }
            // Newest conversation first, as ids grow with time.
            std::ranges::sort(*answer.mutable_messages(), std::greater(), &Message::id);
            break;
        case discord::Request::kReadMessages: {
            const auto& wanted = request.read_messages();
            const auto found = me.conversations().find(wanted.user_id());
            if (found == me.conversations().end()) {
                return Refuse(UnknownChannel, "unknown channel", 404);
            }
            const auto& messages = found->second.messages();
            for (auto message = messages.rbegin(); message != messages.rend(); ++message) {
                // Without a positive limit, all messages are returned. With a limit of 2, the
                // messages 1, 2, 3 give 3, 2.
                if (wanted.limit() > 0 && answer.messages_size() == wanted.limit()) break;
                *answer.add_messages() = *message;
            }
            break;
        }
        case discord::Request::kSendMessage:
            return with(request.send_message().user_id(), [&](Account& other) {
                return Send(me, other, request.send_message().text(), false);
            });
        case discord::Request::kSendInvite:
            return Invite(session->UserId, request.send_invite().user_id());
        case discord::Request::kAcceptInvite: {
            const auto invite = _invites.find(request.accept_invite());
            // An invite to somebody else gets the same answer as one that doesn't exist.
            if (invite == _invites.end() || invite->second.second != session->UserId) {
                return Refuse(UnknownSession, "unknown session", 404);
            }
            // The sender has a session here: `Invite` requires one, and `Leave` ends the sender's
            // invites.
            answer.set_text(SessionOf(invite->second.first)->Playing.join_secret());
            _invites.erase(invite);
            break;
        }
        case discord::Request::kShowChat:
            session->SeesChat = request.show_chat();
            break;
        default:
            return Refuse(0, "unknown operation");
    }
    return answer;
}

// --- Events for clients.

DiscordNetwork::SessionPtr DiscordNetwork::SessionOf(uint64_t id) const {
    // If a user has several clients, the one that connected first determines the activity that
    // others see.
    const auto session = std::ranges::find(_sessions, id, &Session::UserId);
    return session == _sessions.end() ? nullptr : *session;
}

User DiscordNetwork::Show(const Account& viewer, const Account& other) const {
    User user = other.user();
    if (const auto session = SessionOf(user.id())) {
        user.set_status(Online);
        if (session->Playing.ByteSizeLong()) *user.mutable_activity() = session->Playing;
    }
    // The relationship is that of the viewer to the other user, so the same account looks
    // different to each viewer.
    if (viewer.user().id() != user.id()) *user.mutable_relationship() = Between(viewer, other);
    return user;
}

void DiscordNetwork::Tell(const SessionPtr& session, Event event) {
    // The closure owns its event, so callers can change theirs for the next recipient.
    _people.Then([session, event = std::move(event)] { session->Stream->Send(event); });
}

void DiscordNetwork::Tell(uint64_t userId, const Event& event) {
    for (const SessionPtr& session : _sessions) {
        if (session->UserId == userId) Tell(session, event);
    }
}

void DiscordNetwork::TellOf(const Account& account) {
    Event event;
    *event.mutable_self() = Show(account, account);
    Tell(account.user().id(), event);
    for (const auto& [id, relationship] : account.relationships()) {
        // Skips the work of `Show` for users without a client; they get the current state from
        // `TellAll` when they connect.
        if (!SessionOf(id)) continue;
        *event.mutable_other() = Show(MustFind(id), account);
        Tell(id, event);
    }
}

// Also works after a relationship has ended. `TellOf` wouldn't reach the other user then, because
// the entry is gone.
void DiscordNetwork::TellEachOther(const Account& a, const Account& b) {
    Event event;
    *event.mutable_other() = Show(a, b);
    Tell(a.user().id(), event);
    *event.mutable_other() = Show(b, a);
    Tell(b.user().id(), event);
}

// Sends the state to this client only: connected, the own account, the others, open invites, and
// ready as the end of the list. Invites sent while the user was offline arrive here.
void DiscordNetwork::TellAll(const SessionPtr& session, const Account& me) {
    Event event;
    event.mutable_connected();
    Tell(session, event);
    *event.mutable_self() = Show(me, me);
    Tell(session, event);
    for (const auto& [id, relationship] : me.relationships()) {
        *event.mutable_other() = Show(me, MustFind(id));
        Tell(session, event);
    }
    for (const auto& [message, people] : _invites) {
        if (people.second != session->UserId) continue;
        event.mutable_invite()->set_message_id(message);
        event.mutable_invite()->set_sender_id(people.first);
        event.mutable_invite()->set_is_valid(true);
        Tell(session, event);
    }
    event.mutable_ready();
    Tell(session, event);
}

// --- Calls by the game's backend.

void DiscordNetwork::ExpireToken(uint64_t id) {
    // Only sends the event; the sessions stay signed in.
    Run([&] {
        Event event;
        event.mutable_token_expired();
        Tell(id, event);
    });
}

uint64_t DiscordNetwork::Redeem(const std::string& code, const std::string& verifier) {
    return Run([&]() -> uint64_t {
        // The code is removed before the verifier is checked, so a wrong verifier uses it up as
        // well.
        const auto found = _codes.extract(code);
        if (!found || found.mapped().second != base::Sha256(verifier)) return 0;
        return found.mapped().first;
    });
}

}  // namespace localserver
