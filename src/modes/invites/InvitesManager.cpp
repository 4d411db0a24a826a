/*
 * Keeps a list of the player's invites up to date from two sources: pushes from the server and the
 * replies to this client's own requests. Both end in Add or Change, which update the list and the
 * expiry watch and then call Publish to inform the subscribers. While a SendInvite waits for its
 * reply, pushes are queued in `_waiting`, and TakeWaiting applies them once no send is under way.
 * Logging in begins the feed, and logging out ends it, which drops the invites and any late
 * replies.
 */
#include "modes/invites/InvitesManager.h"

#include <algorithm>

#include "base/Guid.h"
#include "base/ObservableExtensions.h"
#include "modes/relay/FerroxManager.h"
#include "multiplayer/services/invites/game/v1/invites.pb.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"

namespace modes {

using namespace multiplayer::services::invites::game::v1;

namespace {

// A protobuf getter returns a default timestamp for an unset field. Without `isThere`, an invite
// that has no expiry would seem to have expired in 1970.
std::optional<base::UtcTime> TimeIn(bool isThere, const google::protobuf::Timestamp& time) {
    return isThere ? std::optional(base::ToUtcTime(time)) : std::nullopt;
}

/// Returns the invite's state after this response, or nothing if this client doesn't know the
/// response.
std::optional<InviteState> StateAfter(Response response) {
    switch (response) {
        case RESPONSE_ACCEPTED:
            return InviteState::Accepted;
        case RESPONSE_DECLINED:
            return InviteState::Declined;
        case RESPONSE_DECLINED_INCOMPATIBLE_APP_VERSION:
            return InviteState::DeclinedIncompatibleAppVersion;
        // OnPush then keeps the state that the invite had, but still removes it from the list.
        default:
            return std::nullopt;
    }
}

}  // namespace

// `_details` is declared before `_fromProfile`, so From is already set when the sender's profile
// is requested.
modes::Invite::Invite(platform::PlayerProfileManager& profiles, Details details)
    : _details(std::move(details)), _fromProfile(profiles.ObservePlayer(_details.From)) {}

base::Observable<std::shared_ptr<const IInvite>> modes::Invite::Changed() const {
    return base::ObserveChanges<const IInvite>(shared_from_this(), _state);
}

InvitesManager::InvitesManager(platform::Root& root)
    : Manager(root, "invites"),
      _client{root.CallInvoker()},
      _ends(
          root,
          [this](const std::vector<std::string>& ended) {
              for (const std::string& inviteID : ended) {
                  const RecordPtr invite = Find(inviteID);
                  if (!invite) continue;
                  // Respond leaves an answered invite in the list, so its time can run out too. It
                  // keeps its answer, such as Accepted, and just leaves the list; a pending one
                  // becomes Expired.
                  const InviteState state = invite->State();
                  Change(invite, state == InviteState::Pending ? InviteState::Expired : state,
                         true);
              }
          },
          base::Ticks::zero()) {}

void InvitesManager::Init() {
    _feed.Follow<Push>([this](const Push& push) {
        // A push can overtake the reply to SendInvite. Applied at once, it would add the invite
        // through OnNew, and the reply would add it a second time. All pushes are held back, not
        // just those about the new invite, so they keep their order.
        if (_sending > 0) {
            _waiting.push_back([this, push] { OnPush(push); });
        } else {
            OnPush(push);
        }
    });
}

base::Task<> InvitesManager::Shut() {
    _feed.End();
    co_return;
}

base::Task<> InvitesManager::OnLogin() {
    _feed.Begin();
    co_return;
}

base::Task<> InvitesManager::OnLogout() {
    _feed.End();
    co_return;
}

// `_sending` isn't reset here, because each SendInvite that is still under way lowers it itself.
void InvitesManager::Forget() {
    _invites.clear();
    _waiting.clear();
    _ends.Clear();
    _all.SetValue({});
    _sent.SetValue({});
    _received.SetValue({});
    _event.SetValue(nullptr);
}

InvitesManager::RecordPtr InvitesManager::Find(const std::string& inviteID) const {
    const auto found =
        std::ranges::find(_invites, inviteID, [](const RecordPtr& i) { return i->ID(); });
    return found == _invites.end() ? nullptr : *found;
}

void InvitesManager::Add(const RecordPtr& invite) {
    _invites.push_back(invite);
    // Without an expiry, the invite stays listed until a push, a request or the end of the feed
    // removes it.
    _ends.Set(invite->ID(), invite->ExpiresAt());
    Publish(invite);
}

// `invite` must not refer to an element of `_invites`, since erasing would change it during the
// call. The callers pass a pointer of their own. The removal comes before the new state is set, so
// that subscribers to the state can no longer find an invite that is over.
void InvitesManager::Change(const RecordPtr& invite, InviteState state, bool isOver) {
    if (isOver) {
        std::erase(_invites, invite);
        _ends.Set(invite->ID(), std::nullopt);
    }
    invite->SetState(state);
    Publish(invite);
}

void InvitesManager::Publish(const RecordPtr& changed) {
    const std::string player =
        Root().MustGetManagerOfType<platform::ILocalEntityProvider>().LocalEntityID();
    // Both lists are complete before the first subject emits, because a subscriber may change
    // `_invites`. An invite to oneself would be in both.
    Invites sent, received;
    for (const RecordPtr& invite : _invites) {
        if (invite->From() == player) sent.push_back(invite);
        if (invite->To() == player) received.push_back(invite);
    }
    _all.OnNext({_invites.begin(), _invites.end()});
    if (changed->From() == player) _sent.OnNext(std::move(sent));
    if (changed->To() == player) _received.OnNext(std::move(received));
    // Comes last, so that a subscriber to the event already sees the new lists.
    _event.OnNext(changed);
}

void InvitesManager::TakeWaiting() {
    // With two sends under way, the first to finish lowers the count from 2 to 1, and the pushes
    // go on waiting for the second reply.
    if (_sending > 0) return;
    // The queue is emptied before the first push is applied, so the loop isn't disturbed if new
    // pushes are queued meanwhile. A push that throws doesn't stop the ones after it.
    for (const auto& push : std::exchange(_waiting, {})) {
        try {
            push();
        } catch (const std::exception& error) {
            Logger().Logf(platform::LogLevel::Error, "Failed to apply a push: {0}", error);
        }
    }
}

void InvitesManager::OnPush(const Push& push) {
    const RecordPtr invite = Find(push.invite_i_d());
    if (!invite) return OnNew(push);
    const InviteState now = invite->State();
    switch (push.state()) {
        case STATE_PENDING:
            return Change(invite, InviteState::Pending, false);
        case STATE_CANCELED:
            return Change(invite, InviteState::Cancelled, true);
        case STATE_RESPONDED:
            return Change(invite, StateAfter(push.response()).value_or(now), true);
        default:
            // A state that this client doesn't know leaves the invite listed and unchanged, but
            // publishes it again.
            return Change(invite, now, false);
    }
}

void InvitesManager::OnNew(const Push& push) {
    // An invite that arrived while this client was offline may already have ended.
    if (!push.has_details() || push.state() == STATE_CANCELED || push.state() == STATE_RESPONDED) {
        return;
    }
    const InviteDetails& details = push.details();
    const std::string player =
        Root().MustGetManagerOfType<platform::ILocalEntityProvider>().LocalEntityID();
    // An invite from this player can end up here too if it isn't listed. Its recipient is then
    // taken from the push; otherwise, it is the local player.
    const bool isSent = details.from_entity_i_d() == player;
    if (details.app_version() != Root().MustGetManagerOfType<FerroxManager>().AppVersion()) {
        // A mismatched invite isn't listed, whoever sent it, and just a received one is answered.
        // Respond won't find it in the list, so nothing is published.
        if (!isSent) {
            base::FireAndForget(
                Respond(push.invite_i_d(), RESPONSE_DECLINED_INCOMPATIBLE_APP_VERSION),
                [](const std::exception_ptr&) {});  // if this fails, the invite expires
        }
        return;
    }
    Add(std::make_shared<const modes::Invite>(
        Root().MustGetManagerOfType<platform::PlayerProfileManager>(),
        modes::Invite::Details{
            .ID = push.invite_i_d(),
            .From = details.from_entity_i_d(),
            .To = isSent ? details.to_entity_i_d() : player,
            .AppVersion = details.app_version(),
            .CreatedAt = TimeIn(details.has_created_at(), details.created_at()),
            .ExpiresAt = TimeIn(details.has_expires_at(), details.expires_at())}));
}

base::Task<InvitePtr> InvitesManager::SendInvite(std::string playerId, std::string) {
    const auto hold = Hold();
    SendInviteRequest request;
    request.set_app_version(Root().MustGetManagerOfType<FerroxManager>().AppVersion());
    if (request.app_version().empty()) throw base::InvalidOperationError("AppVersion is not set");
    request.set_to_entity_i_d(playerId);

    // Copied first, because the request is moved away by the call.
    const std::string version = request.app_version();
    const auto response = _client.SendInvite(std::move(request)).Response();
    RecordPtr invite;
    // The handler refers to locals of this coroutine, so the coroutine must not finish before
    // `sent` has ended.
    const auto sent = _feed.Ask(response, [&](const SendInviteResponse& reply) {
        if (reply.result() != SEND_INVITE_RESULT_SUCCESS) return;
        invite = std::make_shared<const modes::Invite>(
            Root().MustGetManagerOfType<platform::PlayerProfileManager>(),
            modes::Invite::Details{
                .ID = reply.invite_i_d(),
                .From =
                    Root().MustGetManagerOfType<platform::ILocalEntityProvider>().LocalEntityID(),
                .To = playerId,
                .AppVersion = version,
                .CreatedAt = Root().MustGetManagerOfType<platform::ClockManager>().ServerNow(),
                .ExpiresAt = TimeIn(reply.has_expires_at(), reply.expires_at())});
        Add(invite);
    });
    // Hold back pushes about this invite until the reply has provided its ID.
    ++_sending;
    // Waits for the end without looking at the outcome. A failed call thus still lowers `_sending`
    // and releases the queued pushes before its error is thrown below.
    co_await sent.Ended();
    --_sending;
    TakeWaiting();
    co_await sent;
    // Null if the server refused, or if the player logged out before the reply came.
    if (!invite) throw InviteException("failed to send invite");
    co_return invite;
}

base::Task<> InvitesManager::CancelInvite(std::string inviteID) {
    if (inviteID.empty()) co_return;
    const auto hold = Hold();
    CancelInviteRequest request;
    request.set_invite_i_d(inviteID);
    co_await _client.CancelInvite(std::move(request));
    // Looked up after the wait, since a push may have removed the invite by then. If the request
    // fails, the invite stays as it was.
    if (const RecordPtr invite = Find(inviteID)) Change(invite, InviteState::Cancelled, true);
}

base::Task<InviteResponse> InvitesManager::AcceptInvite(InvitePtr invite) {
    const auto [result, data] = co_await Respond(invite->ID(), RESPONSE_ACCEPTED);
    // Respond has already marked the invite as expired and removed it from the list.
    if (result == RESPOND_TO_INVITE_RESULT_NOT_FOUND) {
        throw InviteExpiredException("the invite is no longer available");
    }
    co_return InviteResponse{.PlayerID = invite->From(), .LobbyID = "", .Data = data};
}

// Unlike in AcceptInvite, an invite that the server no longer knows is no error here.
base::Task<> InvitesManager::RejectInvite(InvitePtr invite) {
    co_await Respond(invite->ID(), RESPONSE_DECLINED);
}

base::Task<std::pair<RespondToInviteResult, std::shared_ptr<const InvitesManager::Any>>>
InvitesManager::Respond(std::string inviteID, Response response) {
    const auto hold = Hold();
    RespondToInviteRequest request;
    request.set_invite_i_d(inviteID);
    request.set_response(response);
    const auto reply = co_await _client.RespondToInvite(std::move(request));
    if (const RecordPtr invite = Find(inviteID)) {
        const bool isGone = reply.result() == RESPOND_TO_INVITE_RESULT_NOT_FOUND;
        // An answered invite stays listed until a push or its expiry removes it; one that the
        // server doesn't know is removed now. `response` must be one that StateAfter knows,
        // because its result is used unchecked.
        Change(invite, isGone ? InviteState::Expired : *StateAfter(response), isGone);
    }
    co_return std::pair(reply.result(),
                        reply.has_data() ? std::make_shared<const Any>(reply.data()) : nullptr);
}

// Takes the path of a real push. The new ID leads OnPush to OnNew, which fills in the local player
// as the recipient, and the client's own version keeps the invite from being declined.
void InvitesManager::Debug_ReceiveInvite() {
    Push push;
    push.set_invite_i_d(base::NewGuid());
    InviteDetails& details = *push.mutable_details();
    details.set_from_entity_i_d("fromEntityID");
    details.set_app_version(Root().MustGetManagerOfType<FerroxManager>().AppVersion());
    const base::UtcTime now = Root().MustGetManagerOfType<platform::ClockManager>().ServerNow();
    *details.mutable_created_at() = base::ToTimestamp(now);
    *details.mutable_expires_at() = base::ToTimestamp(now + std::chrono::seconds(60));
    OnPush(push);
}

}  // namespace modes
