/*
 * Merges the player's Discord invites with those of the platform into shared lists and events.
 * Discord's reports enter through OnCreated, OnUpdated and OnDeclined, the player's own actions
 * through SendInvite, AcceptInvite and RejectInvite. A record starts as Pending and gets a final
 * state once; Notify then drops it from the published list and emits the event. Init must run
 * before platform events are passed on. Code that resumes after waiting for Discord checks whether
 * its session is over.
 */
#include "social/discord/DiscordInvites.h"

#include "base/Guid.h"
#include "base/ObservableExtensions.h"
#include "platform/core/Root.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/discord/DiscordExceptions.h"
#include "social/discord/DiscordManager.h"
#include "social/services/discord/game/v1/discord.pb.h"

namespace social {

using modes::InvitePtr;
using modes::Invites;
using modes::InviteState;
using platform::LogLevel;

namespace {

constexpr const char* goneText = "the invite is no longer available";

bool IsInviteGone(const DiscordResult& result) {
    return result.ErrorCode == DiscordErrorCodes::UnknownSession ||
           result.ErrorCode == DiscordErrorCodes::InvalidActivityAction || result.HttpStatus == 404;
}

/// Combines the Discord invites that pass the test with those of the platform.
template <class Records, class F>
base::Observable<Invites> Combine(const base::Observable<Records>& ours,
                                  const base::Observable<Invites>& platforms, F test) {
    return base::CombineLatest(
        [test](const Records& records, const Invites& others) {
            Invites all;
            // Only Discord's records are tested, since the callers choose a platform stream that
            // fits the test. With two records, one of which passes, and three platform invites,
            // the result has four entries, Discord's first.
            std::ranges::copy_if(records, std::back_inserter(all), test);
            all.insert(all.end(), others.begin(), others.end());
            return all;
        },
        ours, platforms);
}

}  // namespace

// A received invite takes Discord's message id as its own, so message 42 becomes "42", which
// OnUpdated searches for. A sent one has no message id and gets a new GUID.
DiscordInvite::DiscordInvite(std::optional<DiscordActivityInvite> activityInvite, std::string from,
                             std::string to, base::Observable<ProfilePtr> fromProfile)
    : _activityInvite(activityInvite),
      _id(activityInvite ? std::to_string(activityInvite->MessageId) : base::NewGuid()),
      _from(std::move(from)),
      _to(std::move(to)),
      _fromProfile(std::move(fromProfile)) {}

base::Observable<std::shared_ptr<const modes::IInvite>> DiscordInvite::Changed() const {
    return base::ObserveChanges<const modes::IInvite>(shared_from_this(), _state);
}

DiscordInvites::DiscordInvites(DiscordManager& manager, modes::IInvitesManager& platform)
    : _manager(manager), _platform(platform) {}

void DiscordInvites::Init() {
    _subs.Add(_platform.InviteEventAsObservable().Subscribe([this](const InvitePtr& invite) {
        // Without a session there is no player id to compare with, so the invite is passed on. So
        // is null, which Clear and CancelSentInvites emit too.
        const auto session = _manager.Session();
        if (invite && session && invite->To() == session->PlayerId &&
            invite->State() == InviteState::Pending && ArePrevented()) {
            base::FireAndForget(_platform.RejectInvite(invite));
        } else {
            _event.OnNext(invite);
        }
    }));
}

bool DiscordInvites::ArePrevented() const {
    return _manager.GetList(assets::lists::common::LIST_TYPE_INVITES)->Locked();
}

base::Observable<Invites> DiscordInvites::InvitesAsObservable() const {
    return Combine(base::Observable(_invites), _platform.InvitesAsObservable(),
                   [](const RecordPtr&) { return true; });
}

base::Observable<Invites> DiscordInvites::SentInvitesAsObservable() const {
    return Combine(base::Observable(_invites), _platform.SentInvitesAsObservable(),
                   [](const RecordPtr& invite) { return invite->FromSelf(); });
}

base::Observable<Invites> DiscordInvites::ReceivedInvitesAsObservable() const {
    return Combine(base::Observable(_invites), _platform.ReceivedInvitesAsObservable(),
                   [](const RecordPtr& invite) { return !invite->FromSelf(); });
}

// `playerId` is the other player in both directions. If the player is A and the other B, an
// activity invite gives from B to A, and nullopt gives from A to B. Needs a session, from which it
// takes the player's own id.
DiscordInvites::RecordPtr DiscordInvites::Add(std::optional<DiscordActivityInvite> activityInvite,
                                              const std::string& playerId) {
    const std::string self = _manager.Session()->PlayerId;
    const auto invite = std::make_shared<const DiscordInvite>(
        activityInvite, activityInvite ? playerId : self, activityInvite ? self : playerId,
        _manager.Root().MustGetManagerOfType<platform::PlayerProfileManager>().ObservePlayer(
            playerId));
    auto invites = _invites.Value();
    invites.push_back(invite);
    // The list is published before the event, so a subscriber that reacts to the event finds the
    // invite in it.
    _invites.OnNext(std::move(invites));
    _event.OnNext(invite);
    return invite;
}

void DiscordInvites::Change(const RecordPtr& invite, InviteState state) {
    // The first final state wins. If an invite was accepted and a notice of its cancellation
    // follows, nothing changes and no second event is emitted.
    if (invite->State() != InviteState::Pending) return;
    invite->SetState(state);
    Notify(invite);
}

void DiscordInvites::Notify(const InvitePtr& invite) {
    // Expects the new state to be set already, because records leave the list by their state and
    // not by comparison with `invite`. Null therefore works too, after a change of several
    // invites.
    auto invites = _invites.Value();
    std::erase_if(invites,
                  [](const RecordPtr& record) { return record->State() != InviteState::Pending; });
    _invites.SetValue(std::move(invites));
    _event.OnNext(invite);
}

void DiscordInvites::Clear() {
    _fromUnknown.clear();
    _invites.SetValue({});
    _event.OnNext(nullptr);
}

void DiscordInvites::OnCreated(const DiscordActivityInvite& invite) {
    const std::string from = _manager.Players().PlayerIdByDiscordId(invite.SenderId);
    if (from.empty()) {
        _manager.Logger().Logf(LogLevel::Warn, "Failed to get playerId from discord id {0}",
                               invite.SenderId);
        // Kept for OnPlayersKnown, which runs OnCreated again once a sync of the relationships has
        // learned more ids.
        _fromUnknown.push_back(invite);
        return;
    }
    _manager.Logger().Logf(LogLevel::Info, "received invite from {0} with invite ID {1}", from,
                           invite.MessageId);
    if (ArePrevented()) {
        base::FireAndForget(Decline(from));  // otherwise the sender would wait for an answer
    } else {
        Add(invite, from);
    }
}

void DiscordInvites::OnPlayersKnown() {
    // The member is emptied first because OnCreated appends an invite again if its sender is still
    // unknown. Iterating over the member itself would then use invalid iterators or visit the new
    // entries.
    for (const DiscordActivityInvite& invite : std::exchange(_fromUnknown, {})) {
        const auto session = _manager.Session();
        if (session && session->Client->IsInviteValid(invite)) OnCreated(invite);
    }
}

void DiscordInvites::OnUpdated(const DiscordActivityInvite& invite) {
    const auto session = _manager.Session();
    if (!session || session->Client->IsInviteValid(invite)) return;
    // A copy, so that `known` stays valid while Change publishes a shorter list. Sent invites
    // don't match here, as their ids are GUIDs.
    const auto invites = _invites.Value();
    const auto known = std::ranges::find(invites, std::to_string(invite.MessageId),
                                         [](const RecordPtr& record) { return record->ID(); });
    if (known == invites.end()) return;
    _manager.Logger().Logf(LogLevel::Info, "invite {0} from {1} invalidated", (*known)->ID(),
                           (*known)->From());
    Change(*known, InviteState::Cancelled);
}

void DiscordInvites::OnDeclined(const std::string& playerId) {
    _manager.Logger().Logf(LogLevel::Info, "notif declined from {0}", playerId);
    // Stored even if no invite matches, since the notice can arrive while SendInvite still waits
    // for Discord's result and hasn't added the record.
    _lastDeclinedBy = playerId;
    for (const RecordPtr& invite : _invites.Value()) {
        if (invite->To() == playerId) Change(invite, InviteState::Declined);
    }
}

void DiscordInvites::CancelSentInvites() {
    bool hasChanged = false;
    for (const RecordPtr& invite : _invites.Value()) {
        if (!invite->FromSelf() || invite->State() != InviteState::Pending) continue;
        // Sets the state directly instead of through Change, so that three cancelled invites lead
        // to one rebuilt list and one null event rather than three of each.
        invite->SetState(InviteState::Cancelled);
        hasChanged = true;
    }
    if (hasChanged) Notify(nullptr);
}

base::Task<InvitePtr> DiscordInvites::SendInvite(std::string playerId, std::string message) {
    static const std::string operation = "SendInvite";
    const auto hold = _manager.Hold();
    const auto session = _manager.RequireSession();
    const uint64_t discordId = co_await _manager.Players().FetchDiscordId(playerId);
    if (session->IsOver) throw DiscordNotAvailableException();
    if (!discordId) co_return nullptr;
    if (_manager.Results().RateLimitOf(operation)) {
        _manager.Logger().Log(LogLevel::Warn,
                              "SendInvite is rate limited by discord, falling back to ZEK");
    } else {
        // Has to precede the request. An earlier refusal by the same player would otherwise mark
        // the new invite as Declined as soon as it is added.
        _lastDeclinedBy.clear();
        const auto result = co_await session->Client->SendActivityInvite(discordId, message);
        if (session->IsOver) throw DiscordNotAvailableException();
        if (_manager.Results().HandleResult(operation, result, session->GetUser(discordId))) {
            const auto invite = Add(std::nullopt, playerId);
            // The other player's game can be faster than Discord's confirmation.
            if (_lastDeclinedBy == playerId) Change(invite, InviteState::Declined);
            co_return invite;
        }
        _manager.Logger().Log(LogLevel::Warn,
                              "failed to send invite through discord, falling back to ZEK");
    }
    co_return co_await _platform.SendInvite(std::move(playerId), std::move(message));
}

base::Task<modes::InviteResponse> DiscordInvites::AcceptInvite(InvitePtr invite) {
    static const std::string operation = "AcceptActivityInvite";
    const auto hold = _manager.Hold();
    // The type decides who handles the invite. One of the platform, or null, is handed over before
    // a session is required.
    const auto ours = std::dynamic_pointer_cast<const DiscordInvite>(invite);
    if (!ours) co_return co_await _platform.AcceptInvite(std::move(invite));
    const auto session = _manager.RequireSession();
    if (ours->FromSelf()) throw base::ArgumentError("invalid invite");
    if (ours->State() != InviteState::Pending) throw modes::InviteExpiredException(goneText);
    const DiscordActivityInvite activityInvite = *ours->ActivityInvite();

    DiscordAnswer<std::string> answer;
    // An invite that the client already finds invalid is cancelled below without a request.
    bool isGone = !session->Client->IsInviteValid(activityInvite);
    if (!isGone) {
        _manager.Results().ThrowIfRateLimited(operation);
        answer = co_await session->Client->AcceptActivityInvite(activityInvite);
        if (session->IsOver) throw DiscordNotAvailableException();
        if (!_manager.Results().HandleResult(operation, answer.Result,
                                             session->GetUser(activityInvite.SenderId))) {
            // Checks the validity again, as the invite may have become invalid during the request,
            // with an error that IsInviteGone doesn't list. Any other failure leaves the record
            // Pending, so the player can try again.
            isGone = IsInviteGone(answer.Result) || !session->Client->IsInviteValid(activityInvite);
            if (!isGone) throw DiscordOperationFailedException(answer.Result);
        }
    }
    Change(ours, isGone ? InviteState::Cancelled : InviteState::Accepted);
    if (isGone) throw modes::InviteExpiredException(goneText);
    co_return {.PlayerID = ours->From(), .LobbyID = std::move(answer.Value), .Data = nullptr};
}

base::Task<> DiscordInvites::RejectInvite(InvitePtr invite) {
    const auto hold = _manager.Hold();
    const auto ours = std::dynamic_pointer_cast<const DiscordInvite>(invite);
    if (!ours) {
        co_await _platform.RejectInvite(std::move(invite));
        co_return;
    }
    const auto session = _manager.RequireSession();
    // The answer is sent first: if that fails, the exception leaves the invite Pending and the
    // player can reject it again.
    co_await Decline(ours->From());
    if (!session->IsOver) Change(ours, InviteState::Declined);
}

// Takes the id by value because the coroutine can outlast the caller's string: OnCreated doesn't
// wait for it. The server gets the sender's player id, not an id of the invite.
base::Task<> DiscordInvites::Decline(std::string playerId) {
    const auto hold = _manager.Hold();
    services::discord::game::v1::DeclineGameInviteRequest request;
    request.set_other_id(std::move(playerId));
    co_await _manager.Service().DeclineGameInvite(std::move(request));
}

}  // namespace social
