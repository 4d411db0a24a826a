/*
 * Keeps the player's social lists in memory as a copy of what the server reports. Login fetches
 * the lists and replaces their contents; after that, pushed messages add and remove members and
 * change locks. The operations at the end only send requests and leave the local lists alone, so
 * their effect shows up when a push arrives. Pushes, fetched lists and GetList all look up their
 * list through Find, which works on a map filled once in the constructor.
 */
#include "social/lists/ListsManager.h"

#include "base/Operators.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/lists/SocialUnifiedList.h"
#include "social/presence/PresenceManager.h"
#include "social/services/lists/game/v1/lists.pb.h"
#include "zek/assets/profile/common/playerprofile.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace social {

using namespace assets::lists::common;
using namespace services::lists::game::v1;

namespace {

// The types requested at login. The other lists made in the constructor are not asked for, so they
// stay empty unless a response or a push names them.
constexpr ListType fetched[] = {LIST_TYPE_FRIENDS, LIST_TYPE_INVITES, LIST_TYPE_BLOCKED,
                                LIST_TYPE_IGNORED, LIST_TYPE_RECENT_PLAYERS};

/// A person whom only the platform knows.
class ServerListMember : public ISocialServerListMember {
public:
    // The display name is built from the member _profile, since the parameter has been moved from
    // by then. This relies on _profile being declared before _displayName, because members are
    // initialized in the order of declaration.
    ServerListMember(std::string playerId, base::Observable<ProfilePtr> profile,
                     base::Observable<PresencePtr> presence)
        : _playerId(std::move(playerId)),
          _profile(std::move(profile)),
          _presence(std::move(presence)),
          _displayName(
              SocialListsUtil::ResolveDisplayName(_profile, base::Constant(std::string()))) {}

    std::string PlayerId() const override { return _playerId; }
    base::Observable<std::string> PlayerIdObservable() const override {
        return base::Constant(_playerId);
    }
    DiscordUserPtr ExternalAccount() const override { return nullptr; }
    base::Observable<DiscordUserPtr> ExternalAccountObservable() const override {
        return base::Constant(DiscordUserPtr());
    }
    bool CanSendInviteOffline() const override { return false; }
    base::Observable<ProfilePtr> Profile() const override { return _profile; }
    base::Observable<PresencePtr> Presence() const override { return _presence; }
    base::Observable<MemberDisplayName> DisplayName() const override { return _displayName; }

private:
    const std::string _playerId;
    const base::Observable<ProfilePtr> _profile;
    const base::Observable<PresencePtr> _presence;
    const base::Observable<MemberDisplayName> _displayName;
};

Request RequestFor(std::string playerId) {
    Request request;
    request.set_player_id(std::move(playerId));
    return request;
}

}  // namespace

// _nullList stays out of the map, so Find doesn't return it; it serves only as the fallback in
// GetList.
ListsManager::ListsManager(platform::Root& root)
    : Manager(root, "lists"),
      _client{root.CallInvoker()},
      _nullList(std::make_shared<ServerList>(LIST_TYPE_UNSPECIFIED)) {
    // The list objects are created once and then updated in place, so a pointer handed out by
    // GetList keeps showing current contents after a new login.
    for (const ListType type :
         {LIST_TYPE_FRIENDS, LIST_TYPE_INVITES, LIST_TYPE_BLOCKED, LIST_TYPE_IGNORED,
          LIST_TYPE_RECENT_PLAYERS, LIST_TYPE_INVITE_REQUESTS, LIST_TYPE_EXTERNAL_FRIENDS,
          LIST_TYPE_EXTERNAL_REQUESTS, LIST_TYPE_EXTERNAL_FRIENDS_INVITES}) {
        _lists[type] = std::make_shared<ServerList>(type);
    }
    // The unified types are second keys for the same objects, not copies: a friend added under
    // LIST_TYPE_FRIENDS is at once in LIST_TYPE_UNIFIED_FRIENDS too. Nine lists thus serve twelve
    // types.
    _lists[LIST_TYPE_UNIFIED_FRIENDS] = _lists[LIST_TYPE_FRIENDS];
    _lists[LIST_TYPE_UNIFIED_FRIENDS_INVITES] = _lists[LIST_TYPE_INVITES];
    _lists[LIST_TYPE_UNIFIED_REQUESTS] = _lists[LIST_TYPE_INVITE_REQUESTS];
}

void ListsManager::Init() {
    // Turns the error details of a refused call into a ListException, which is what callers of the
    // operations below can catch.
    Root().RegisterException<ListsError>([](const auto& status, const ListsError& details) {
        return ListException(details.error(), details.who_id(), status.message());
    });
    // A push for an unknown list is dropped after Find has logged it. The member is added before
    // OnMembersAdded runs, so the friend is already in the list when presence is queued.
    _feed.Follow<PlayerAddedToList>([this](const PlayerAddedToList& push) {
        const auto list = Find(push.list_id());
        if (!list) return;
        list->Add(NewMember(push.player_id(), true));
        OnMembersAdded(*list);
    });
    _feed.Follow<PlayerRemovedFromList>([this](const PlayerRemovedFromList& push) {
        if (const auto list = Find(push.list_id())) list->Remove(push.player_id());
    });
    _feed.Follow<ListLockUpdated>([this](const ListLockUpdated& push) {
        if (const auto list = Find(push.list_id())) list->SetLocked(push.locked());
    });
}

base::Task<> ListsManager::Shut() { return OnLogout(); }

base::Task<> ListsManager::OnLogin() {
    return _feed.Fetch(Fetch(), [this](const GetListsResponse& all) { Replace(all); });
}

base::Task<> ListsManager::OnLogout() {
    _feed.End();
    co_return;
}

void ListsManager::Clear() {
    // Iterates over a copy of the map, so the loop doesn't depend on _lists staying unchanged
    // while the lists are being emptied. Lists with two keys are cleared twice, and the second
    // pass finds them empty already.
    for (const auto& [type, list] : std::map(_lists)) {
        list->SetMaxSize(0);
        list->SetLocked(false);
        list->Clear();
    }
}

base::Task<GetListsResponse> ListsManager::Fetch() {
    // Held in a local variable so that it lasts across both awaits, until the coroutine ends.
    const auto hold = Hold();
    GetListsRequest request;
    for (const ListType type : fetched) request.add_list_ids(type);
    GetListsResponse all = co_await _client.GetLists(std::move(request));
    // Ids from the lists are joined without removing repeats: friends a, b and recent players b
    // give a, b, b.
    std::vector<std::string> playerIds;
    for (const List& list : all.lists()) {
        playerIds.insert(playerIds.end(), list.player_ids().begin(), list.player_ids().end());
    }
    const auto profiles =
        Root().MustGetManagerOfType<platform::PlayerProfileManager>().LookupPlayers(
            std::move(playerIds));
    // Waits for the lookup to end before returning, so the lists are filled only afterwards. A
    // failed lookup is logged and the lists are still returned, whereas a failed GetLists call
    // throws out of here.
    co_await profiles.Ended();
    if (profiles.Error()) {  // profiles are requested again when they are shown
        Logger().Logf(platform::LogLevel::Warn, "Failed to look up profiles: {0}",
                      profiles.Error());
    }
    co_return all;
}

void ListsManager::Replace(const GetListsResponse& all) {
    // Clearing first means that a list absent from the response ends up empty instead of keeping
    // members from before.
    Clear();
    for (const List& fetchedList : all.lists()) {
        const auto list = Find(fetchedList.id());
        if (!list) continue;
        // Size and lock are set before the members because observers aren't notified of these two;
        // whoever reacts to the new members then reads matching values.
        list->SetMaxSize(fetchedList.max_size());
        list->SetLocked(fetchedList.locked());
        MemberList members;
        for (const std::string& id : fetchedList.player_ids()) {
            members.push_back(NewMember(id, false));
        }
        // Recent players are kept in the opposite order to the server's: a, b, c becomes c, b, a.
        if (list->ListType() == LIST_TYPE_RECENT_PLAYERS) std::ranges::reverse(members);
        list->Replace(members);
        if (!members.empty()) OnMembersAdded(*list);
    }
}

// isNew is passed on to ObservePlayer. It is true for a pushed player, whom no lookup has
// preceded, and false for those whose profiles Fetch has just looked up.
MemberPtr ListsManager::NewMember(const std::string& playerId, bool isNew) {
    return std::make_shared<ServerListMember>(
        playerId,
        Root().MustGetManagerOfType<platform::PlayerProfileManager>().ObservePlayer(playerId,
                                                                                    isNew),
        Root().MustGetManagerOfType<IPresenceManager>().ObservePresence(playerId));
}

// Only friends cause a presence fetch. Without a PresenceManager the step is skipped.
void ListsManager::OnMembersAdded(const ServerList& list) {
    if (list.ListType() != LIST_TYPE_FRIENDS) return;
    if (auto* const presence = Root().GetManagerOfType<PresenceManager>()) presence->QueueFetch();
}

// Returns null for a type that isn't in the map, so callers must check. ListType_Name gives an
// empty string for a number the enum doesn't define, in which case the warning shows the number
// itself.
std::shared_ptr<ServerList> ListsManager::Find(ListType type) const {
    const auto found = _lists.find(type);
    if (found != _lists.end()) return found->second;
    const std::string& name = ListType_Name(type);
    Logger().Logf(platform::LogLevel::Warn, "GetList: Null listed returne for list type {0}",
                  name.empty() ? std::to_string(type) : name);
    return nullptr;
}

// Never returns null: types that Find doesn't know share the one empty list.
std::shared_ptr<const ISocialServerList> ListsManager::GetList(ListType listType) const {
    const auto list = Find(listType);
    return list ? list : _nullList;
}

// Without a LoginManager the player counts as unrestricted, here and in the observable below.
bool ListsManager::IsAgeRestricted() const {
    const auto* const login = Root().GetManagerOfType<platform::LoginManager>();
    return login && login->IsAgeRestricted();
}

base::Observable<bool> ListsManager::IsAgeRestrictedObservable() const {
    const auto* const login = Root().GetManagerOfType<platform::LoginManager>();
    return login ? login->IsAgeRestrictedObservable() : base::Constant(false);
}

// --- Operations on the server.

base::Task<> ListsManager::Invite(std::string playerId) {
    // The id is taken by value here and in the operations below, so the coroutine owns its string
    // however long the caller's lives.
    co_await _client.InviteFriend(RequestFor(std::move(playerId)));
}

base::Task<> ListsManager::Accept(std::string playerId) {
    co_await _client.AcceptFriend(RequestFor(std::move(playerId)));
}

base::Task<> ListsManager::Reject(std::string playerId) {
    co_await _client.RejectFriend(RequestFor(std::move(playerId)));
}

base::Task<> ListsManager::Remove(std::string playerId) {
    co_await _client.RemoveFriend(RequestFor(std::move(playerId)));
}

// Reads the id before the call starts and hands over a string, so the member isn't needed while
// the request runs. The member must not be null.
base::Task<> ListsManager::Remove(MemberPtr member) { return Remove(member->PlayerId()); }

base::Task<> ListsManager::Block(std::string playerId) {
    co_await _client.BlockPlayer(RequestFor(std::move(playerId)));
}

base::Task<> ListsManager::Unblock(std::string playerId) {
    co_await _client.UnblockPlayer(RequestFor(std::move(playerId)));
}

base::Task<> ListsManager::Ignore(std::string playerId) {
    co_await _client.IgnorePlayer(RequestFor(std::move(playerId)));
}

base::Task<> ListsManager::Unignore(std::string playerId) {
    co_await _client.UnignorePlayer(RequestFor(std::move(playerId)));
}

// The Locked value of a list doesn't change here, but when ListLockUpdated arrives or the lists
// are next replaced.
base::Task<> ListsManager::LockInvites(bool locked) {
    LockRequest request;
    request.set_locked(locked);
    co_await _client.LockInvites(std::move(request));
}

}  // namespace social
