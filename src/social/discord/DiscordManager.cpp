/*
 * Runs the player's Discord session from login to logout and passes calls about lists, presence,
 * invites and chats on to the parts that do the work. OnLogin creates a session and fetches its
 * token. The callbacks wired up in NewClient carry what the client reports to the parts, and the
 * Ready status starts the sync of user, presence, lists and display name. EndSession undoes this
 * and marks the session as over. Coroutines here keep their own pointer to the session and check
 * IsOver after a co_await, because a logout can come in between. Token renewals wait in a queue
 * that Update works off.
 */
#include "social/discord/DiscordManager.h"

#include <algorithm>

#include "base/Clock.h"
#include "base/Operators.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/discord/DiscordExceptions.h"
#include "social/services/discord/game/v1/discord.pb.h"
#include "zek/assets/profile/common/playerprofile.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace social {

using namespace assets::lists::common;
using namespace services::discord::game::v1;
using platform::LogLevel;

namespace {

// Limits only the wait in WaitForReady. A client that gets ready later is still accepted, since
// OnStatusChanged doesn't look at the time.
constexpr base::Ticks readyTimeout = std::chrono::seconds(10);
// Serves both as the key for RateLimitOf and as the name given to HandleResult, so the two must
// stay the same string.
const std::string updateName = "UpdateProvisionalAccountDisplayName";

}  // namespace

// Members are built in the order the class declares them, not in the order written here. _invites
// takes a reference to *_zekInvitesManager, so that pointer must stay declared before it.
DiscordManager::DiscordManager(platform::Root& root)
    : Manager(root, "discord"),
      _service{root.CallInvoker()},
      _zekInvitesManager(std::make_shared<modes::InvitesManager>(root)),
      _zekListsManager(std::make_shared<ListsManager>(root)),
      _invites(*this, *_zekInvitesManager),
      _nullList(std::make_shared<ServerList>(LIST_TYPE_UNSPECIFIED)) {
    // Each row is the unified type, its in-game list and its external list, in the order the loop
    // below unpacks them. GetList finds a unified type only if it has a row here.
    static constexpr std::array<ListType, 3> unified[] = {
        {LIST_TYPE_UNIFIED_FRIENDS, LIST_TYPE_FRIENDS, LIST_TYPE_EXTERNAL_FRIENDS},
        {LIST_TYPE_UNIFIED_FRIENDS_INVITES, LIST_TYPE_INVITES, LIST_TYPE_EXTERNAL_FRIENDS_INVITES},
        {LIST_TYPE_UNIFIED_REQUESTS, LIST_TYPE_INVITE_REQUESTS, LIST_TYPE_EXTERNAL_REQUESTS}};
    for (const auto& [type, inGame, external] : unified) {
        _unifiedLists.push_back(std::make_shared<SocialUnifiedList>(
            type, SocialUnifiedList::Lists{_lists.Find(inGame), _lists.Find(external)}));
    }
}

DiscordManager::~DiscordManager() = default;

// The platform managers are initialized before the parts, as _invites was built on one of them.
// The subscriptions capture this, so they go into _subs, which Shut clears before it touches
// anything else.
void DiscordManager::Init() {
    _zekInvitesManager->Initialize();
    _zekListsManager->Initialize();
    _invites.Init();
    _chats.Init();
    Root().RegisterException<AccountAlreadyLinkedError>(
        [](const auto&, const auto&) { return DiscordAccountAlreadyLinkedException(); });
    _subs.Add(Root()
                  .MustGetManagerOfType<platform::PlayerProfileManager>()
                  .LocalPlayer()
                  .WhereNotNull()
                  .Subscribe([this] { (void)UpdateSDKName(); }));
    _subs.Add(Root()
                  .MustGetManagerOfType<platform::NotificationsManager>()
                  .ObserveNotification<GameInviteDeclinedNotification>()
                  .ObserveOnMainThread()
                  .Subscribe([this](const GameInviteDeclinedNotification& push) {
                      _invites.OnDeclined(push.other_id());
                  }));
}

// Subscriptions go first so that no profile change or declined invite reaches a part that is
// already shut. The session ends before the first co_await, so coroutines still running see IsOver
// when they resume.
base::Task<> DiscordManager::Shut() {
    const auto hold = Hold();
    _subs.Clear();
    _invites.Shut();
    _chats.Shut();
    EndSession();
    co_await base::WhenAll(_zekInvitesManager->Shut(), _zekListsManager->Shut());
}

// --- The login.

base::Task<> DiscordManager::OnLogin() {
    const auto hold = Hold();
    const std::string player =
        Root().MustGetManagerOfType<platform::ILocalEntityProvider>().LocalEntityID();
    _chats.OnLogin(player);
    const auto* const login = Root().GetManagerOfType<platform::LoginManager>();
    const bool isAgeRestricted = login && login->IsAgeRestricted();
    // A repeated login of the same player keeps the running session and its client. A different
    // player or an age restriction ends it. Without a LoginManager the player counts as
    // unrestricted.
    if (isAgeRestricted || (_session && _session->PlayerId != player)) EndSession();
    _isAgeRestricted.SetValue(isAgeRestricted);
    if (isAgeRestricted) {
        co_await base::WhenAll(_zekInvitesManager->OnLogout(), _zekListsManager->OnLogout());
        co_return;
    }

    if (!_session) _session = std::make_shared<DiscordSession>(player);
    // A logout during the awaits below empties _session, and a new login may fill it again. This
    // copy still refers to the session of this login, so its IsOver stops the platform managers
    // from being logged in after they were logged out.
    const auto session = _session;
    _presence.SetLoginTime(Root().MustGetManagerOfType<platform::ClockManager>().ServerNow());
    _lists.ForgetStored();
    co_await FetchToken(session, {});
    if (!session->IsOver) co_await _zekInvitesManager->OnLogin();
    if (!session->IsOver) co_await _zekListsManager->OnLogin();
}

base::Task<> DiscordManager::OnLogout() {
    const auto hold = Hold();
    EndSession();
    co_await base::WhenAll(_zekInvitesManager->OnLogout(), _zekListsManager->OnLogout());
}

// Safe to call without a session: presence is stopped and the rest is skipped. The exchange
// empties _session first, so a nested call returns early as well.
void DiscordManager::EndSession() {
    _presence.Stop();
    const auto session = std::exchange(_session, nullptr);
    if (!session) return;
    // Must be set before Ready is completed. The result wakes those in WaitForReady, who then see
    // IsOver and return null instead of a dead session.
    session->IsOver = true;
    session->Ready.TrySetResult();
    // From here on the session's Client is null for everyone who still holds the session. The
    // client itself is destroyed only when this function returns, after the parts have been
    // cleared.
    const auto client = std::exchange(session->Client, nullptr);
    // Drops only the operations that are waiting. One that has started stays in _currentOperation,
    // and Update still waits for it and logs its error.
    _operations.clear();
    _nameRetry.End();
    _results.SetSelf(nullptr);
    _clientSession.SetValue(nullptr);
    _localUser.SetValue(nullptr);
    _lists.Clear();
    _invites.Clear();
}

// Also throws during a login whose session has no client yet. A returned session may not be ready;
// WaitForReady checks that.
DiscordSessionPtr DiscordManager::RequireSession() const {
    auto session = Session();
    if (!session) throw DiscordNotAvailableException();
    return session;
}

std::unique_ptr<DiscordClient> DiscordManager::NewClient(const DiscordSessionPtr& session) {
    Logger().Logf(LogLevel::Info, "creating client for app id = {0}", session->AppId);
    // None of these callbacks is called after the session has lost its client.
    const std::weak_ptr<DiscordSession> weak = session;
    // The session holds the client and the client holds these callbacks, so capturing a shared
    // pointer would make a cycle. Callbacks that need the session lock the weak pointer and do
    // nothing if it is gone.
    return DiscordClient::Create({
        .Log = [this](const std::string& message,
                      DiscordLogSeverity severity) { _results.OnDiscordLog(message, severity); },
        .StatusChanged =
            [this, weak](DiscordClientStatus status, DiscordErrorType error, int32_t detail) {
                Logger().Logf(LogLevel::Debug, "OnDiscordStatusChanged {0} {1} {2}",
                              static_cast<int>(status), static_cast<int>(error), detail);
                if (const auto changed = weak.lock()) OnStatusChanged(changed, status);
            },
        .RelationshipChanged =
            [this](uint64_t userId) {
                Logger().Logf(LogLevel::Info, "OnDiscordRelationshipChanged: {0}", userId);
                _lists.SyncRelationships();
            },
        .UserUpdated =
            [this, weak](uint64_t userId) {
                if (const auto changed = weak.lock()) OnUserChanged(changed, userId);
            },
        .InviteCreated = [this](const auto& invite) { _invites.OnCreated(invite); },
        .InviteUpdated = [this](const auto& invite) { _invites.OnUpdated(invite); },
        .MessageCreated = [this](uint64_t id) { _chats.OnMessageCreated(id); },
        .MessageUpdated = [this](uint64_t id) { _chats.OnMessageUpdated(id); },
        .MessageDeleted = [this](uint64_t id,
                                 uint64_t channelId) { _chats.OnMessageDeleted(id, channelId); },
        .TokenExpired =
            [this, weak] {
                Logger().Log(LogLevel::Info, "discord token expired, fetching new token");
                // The session is looked up when the operation starts, not when it is queued. The
                // lambda is no coroutine itself: it passes the session to FetchToken by value, so
                // nothing depends on the captures once it has returned.
                RunAsyncTask([this, weak]() -> base::Task<> {
                    const auto expired = weak.lock();
                    return expired ? FetchToken(expired, {}) : base::Task<>::FromResult();
                });
            },
    });
}

void DiscordManager::OnStatusChanged(const DiscordSessionPtr& session, DiscordClientStatus status) {
    if (status != DiscordClientStatus::Ready) return;
    Logger().Log(LogLevel::Info, "DiscordSDK is ready");
    // Set before the result, because WaitForReady checks IsReady as soon as it resumes.
    session->IsReady = true;
    session->Ready.TrySetResult();
    FetchLocalUser();
    // FetchLocalUser notifies observers, and one of them may have ended the session.
    if (session->IsOver) return;
    _presence.SyncUpdatePresence();
    _lists.SyncRelationships();
    (void)UpdateSDKName();
    _chats.OnReady();
}

void DiscordManager::OnUserChanged(const DiscordSessionPtr& session, uint64_t userId) {
    Logger().Logf(LogLevel::Info, "OnDiscordUserChanged: {0}", userId);
    // Called for its effect on a member the session already knows; the result is dropped. Users it
    // doesn't know are not added by this event.
    if (session->Members.contains(userId)) _players.GetMember(*session, userId);
    if (session->IsOver) return;
    FetchLocalUser();
    _lists.SyncRelationships();
}

// Publishes the user only if its contents changed. A new object equal to the old one, or null
// after null, stays silent, so this can be called on every user event. _results and _chats are
// told each time, with null and 0 if there is no user.
void DiscordManager::FetchLocalUser() {
    const auto session = Session();
    const DiscordUserPtr user = session ? session->LocalUser() : nullptr;
    _results.SetSelf(user);
    _chats.OnLocalUserChanged(user ? user->Id : 0);
    const DiscordUserPtr before = _localUser.Value();
    if (before != user && !(before && user && *before == *user)) _localUser.OnNext(user);
}

// Session() is null until there is a client, so a call before that returns null at once instead of
// waiting.
base::Task<DiscordSessionPtr> DiscordManager::WaitForReady() {
    const auto hold = Hold();
    const auto session = Session();
    if (!session) co_return nullptr;
    if (!session->IsReady) {
        base::CancellationSource waiting;
        co_await base::WhenAny(session->Ready.Task(), base::Delay(readyTimeout, waiting.Token()));
        // Ends the delay if Ready came first, so that it doesn't run on for the rest of the ten
        // seconds.
        waiting.Cancel();
    }
    // The wait can end in three ways: ready, timed out with IsReady still false, or woken by
    // EndSession with IsOver set. Only the first returns the session.
    co_return session->IsReady && !session->IsOver ? session : nullptr;
}

// --- The queue.

void DiscordManager::RunAsyncTask(std::function<base::Task<>()> operation) {
    _operations.push_back(std::move(operation));
}

// Starts at most one operation per call. With A, B and C queued and each finishing at once, the
// first three calls start A, B and C, and the fourth clears C, after which IsIdle is true. A
// failed operation is logged and doesn't hold up the next.
void DiscordManager::Update() {
    if (_currentOperation) {
        if (!_currentOperation.IsDone()) return;
        if (const auto error = std::exchange(_currentOperation, {}).Error()) {
            Logger().Logf(LogLevel::Error, "DiscordManager async op faulted: {0}", error);
        }
    }
    if (_operations.empty()) return;
    // Taken off the queue before it runs, since it may queue more or end the session, which clears
    // the queue. The function object dies when Update returns, while its task may still run, so a
    // coroutine must not rely on a lambda's captures after it suspends.
    const auto next = std::move(_operations.front());
    _operations.pop_front();
    _currentOperation = next();
}

// --- The display name of a provisional account.

uint64_t DiscordManager::LocalUserDiscordId() const {
    const auto user = _localUser.Value();
    return user ? user->Id : 0;
}

// False both for a provisional account and while there is no user, so it doesn't tell the two
// apart.
bool DiscordManager::LocalAccountLinked() const {
    const auto user = _localUser.Value();
    return user && !user->IsProvisional;
}

std::string DiscordManager::LocalPlayerName() const {
    const auto session = Session();
    const auto profile =
        session ? Root().MustGetManagerOfType<platform::PlayerProfileManager>().GetPlayer(
                      session->PlayerId)
                : nullptr;
    if (!profile) return "";
    const auto& fields = profile->details().fields();
    const auto found = fields.find("name");
    return found == fields.end() ? "" : found->second.string_value();
}

// Called when the profile changes, when the client gets ready and when a retry is due. Whichever
// of profile and client comes last finds everything in place; earlier calls simply return.
base::Task<> DiscordManager::UpdateSDKName() {
    const auto hold = Hold();
    const auto session = Session();
    const DiscordUserPtr user = _localUser.Value();
    const std::string name = LocalPlayerName();
    if (!session || !session->IsReady || !user || name.empty()) co_return;
    // Linked accounts keep their own name, and a name that already matches costs no request.
    if (!user->IsProvisional || user->GlobalName == name) co_return;
    // While a limit runs, no request is sent. If 5 seconds remain, the timer calls this method
    // again after 5 seconds, and it then reads the profile afresh, so the latest name is sent.
    if (const auto remaining = _results.RateLimitOf(updateName)) {
        ScheduleSDKNameRetry(*remaining);
        co_return;
    }
    const auto result = co_await session->Client->UpdateProvisionalAccountDisplayName(name);
    // After a failure, only a rate limit leads to a retry. Other failures wait for the next
    // profile change or Ready status.
    if (session->IsOver || _results.HandleResult(updateName, result)) co_return;
    if (const auto remaining = _results.RateLimitOf(updateName)) ScheduleSDKNameRetry(*remaining);
}

// The timer is kept in _nameRetry so that EndSession can stop it.
void DiscordManager::ScheduleSDKNameRetry(base::Ticks delay) {
    _nameRetry = base::Timer(delay).Subscribe([this] { (void)UpdateSDKName(); });
}

// --- Delegation to the parts.

base::Observable<MemberIdentityChange> DiscordManager::IdentityChanges() const {
    return _players.IdentityChanges();
}

// Asks _lists first, then the platform's lists for recent players, then the unified lists. An
// unknown type gets the shared _nullList and a warning rather than a null pointer.
std::shared_ptr<const ISocialServerList> DiscordManager::GetList(ListType listType) const {
    if (const auto list = _lists.Find(listType)) return list;
    if (listType == LIST_TYPE_RECENT_PLAYERS) return _zekListsManager->GetList(listType);
    const auto unified = std::ranges::find(_unifiedLists, listType,
                                           [](const auto& list) { return list->ListType(); });
    if (unified != _unifiedLists.end()) return *unified;
    Logger().Logf(LogLevel::Warn, "getList: null list returned for list type {0}",
                  ListType_Name(listType));
    return _nullList;
}

// The methods that take a player id differ in the operation they pass on. They return the task of
// _lists directly, so this function's frame isn't needed while it runs.
base::Task<> DiscordManager::Invite(std::string playerId) {
    return _lists.ChangeByPlayer(DiscordFriendOperation::SendGameFriendRequest,
                                 std::move(playerId));
}

base::Task<> DiscordManager::Accept(std::string playerId) {
    return _lists.ChangeByPlayer(DiscordFriendOperation::AcceptGameFriendRequest,
                                 std::move(playerId));
}

base::Task<> DiscordManager::Reject(std::string playerId) {
    return _lists.ChangeByPlayer(DiscordFriendOperation::RejectGameFriendRequest,
                                 std::move(playerId));
}

// Uses the operation for both the Discord and the game friendship, whereas Invite, Accept and
// Reject use those for game friends.
base::Task<> DiscordManager::Remove(std::string playerId) {
    return _lists.ChangeByPlayer(DiscordFriendOperation::RemoveDiscordAndGameFriend,
                                 std::move(playerId));
}

base::Task<> DiscordManager::Remove(MemberPtr member) { return _lists.Remove(std::move(member)); }

base::Task<> DiscordManager::Block(std::string playerId) {
    return _lists.ChangeByPlayer(DiscordFriendOperation::BlockUser, std::move(playerId));
}

base::Task<> DiscordManager::Unblock(std::string playerId) {
    return _lists.ChangeByPlayer(DiscordFriendOperation::UnblockUser, std::move(playerId));
}

base::Task<> DiscordManager::Ignore(std::string) { co_return; }
base::Task<> DiscordManager::Unignore(std::string) { co_return; }

base::Task<> DiscordManager::LockInvites(bool locked) { return _lists.LockInvites(locked); }

// The external methods take a member instead of a player id and use the operations for Discord
// friends.
base::Task<> DiscordManager::InviteExternal(MemberPtr member) {
    return _lists.ChangeExternal(DiscordFriendOperation::SendDiscordFriendRequest,
                                 std::move(member));
}

base::Task<> DiscordManager::AcceptExternal(MemberPtr member) {
    return _lists.ChangeExternal(DiscordFriendOperation::AcceptDiscordFriendRequest,
                                 std::move(member));
}

base::Task<> DiscordManager::RejectExternal(MemberPtr member) {
    return _lists.ChangeExternal(DiscordFriendOperation::RejectDiscordFriendRequest,
                                 std::move(member));
}

base::Observable<PresencePtr> DiscordManager::ObservePresence(const std::string& playerId) {
    return _presence.ObservePresence(playerId);
}

void DiscordManager::SetRichPresence(const RichPresence& richPresence) {
    _presence.SetRichPresence(richPresence);
}

void DiscordManager::SetActivity(const Activity* activity) { _presence.SetActivity(activity); }

base::Task<> DiscordManager::UpdatePresence() { return _presence.UpdatePresence(); }

// Invite streams and calls go through _invites, not straight to _zekInvitesManager, which it
// received in the constructor.
base::Observable<modes::Invites> DiscordManager::InvitesAsObservable() const {
    return _invites.InvitesAsObservable();
}

base::Observable<modes::Invites> DiscordManager::SentInvitesAsObservable() const {
    return _invites.SentInvitesAsObservable();
}

base::Observable<modes::Invites> DiscordManager::ReceivedInvitesAsObservable() const {
    return _invites.ReceivedInvitesAsObservable();
}

base::Observable<modes::InvitePtr> DiscordManager::InviteEventAsObservable() const {
    return _invites.InviteEventAsObservable();
}

base::Task<modes::InvitePtr> DiscordManager::SendInvite(std::string playerId, std::string message) {
    return _invites.SendInvite(std::move(playerId), std::move(message));
}

base::Task<modes::InviteResponse> DiscordManager::AcceptInvite(modes::InvitePtr invite) {
    return _invites.AcceptInvite(std::move(invite));
}

base::Task<> DiscordManager::RejectInvite(modes::InvitePtr invite) {
    return _invites.RejectInvite(std::move(invite));
}

}  // namespace social
