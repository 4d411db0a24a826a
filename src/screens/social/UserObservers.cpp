/*
 * Keeps rows in step with the social lists and the duel invites. TrackLists stores each update of
 * a list or of the invites and then has UpdateAll compare every observed player with the new
 * state. Update works out the relations from the player's key and, if another member now stands
 * for that key, lets Follow subscribe the row to that member's presence and profile. Lists,
 * observers and rows are tied together by the keys from KeyOf alone.
 */
#include "screens/social/UserObservers.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "pursuits/username/TrovPlayerProfile.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/assets/presence/common/presence.pb.h"
#include "social/lists/ISocialListsManager.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/widgets/items/Avatar.h"

namespace ui {

using namespace social::assets::lists::common;
using social::MemberPtr;

namespace {

/// The lists that determine a player's relations to the local one.
constexpr struct {
    // The position in this table is also the index into `_lists`. Find searches in the same order,
    // so a player who is in several lists is represented by the member from the first of them.
    ListType List;
    bool PlayerRelations::*Relation;
    const char* Title;
} TrackedUserLists[] = {
    {LIST_TYPE_FRIENDS, &PlayerRelations::IsFriend, "Friends"},
    {LIST_TYPE_BLOCKED, &PlayerRelations::IsBlocked, "Blocked"},
    {LIST_TYPE_IGNORED, &PlayerRelations::IsIgnored, "Ignored"},
    {LIST_TYPE_INVITE_REQUESTS, &PlayerRelations::HasLocalUserSentFriendRequest, "Invite Requests"},
    {LIST_TYPE_INVITES, &PlayerRelations::HasSentFriendRequestToLocalUser, "Invites"},
    {LIST_TYPE_RECENT_PLAYERS, &PlayerRelations::IsRecentPlayer, "Recent Players"},
    {LIST_TYPE_EXTERNAL_FRIENDS, &PlayerRelations::IsExternalFriend, "External Friends"},
    {LIST_TYPE_EXTERNAL_FRIENDS_INVITES, &PlayerRelations::HasSentFriendRequestToLocalUser,
     "External Invites"}};

/// Identifies players of the game by their player ID, and anyone else by their external account.
std::string KeyOf(const MemberPtr& member) {
    // The prefix keeps external IDs apart from player IDs: an account "42" without a player ID
    // becomes "external:42". With neither an ID nor an account the key is empty.
    const std::string id = member->PlayerId();
    const auto account = member->ExternalAccount();
    return !id.empty() || !account ? id : "external:" + account->ExternalId();
}

}  // namespace

struct UserObserversManager::UserObserver {
    PlayerRow Row;
    std::string Key;
    Changed OnChanged;
    PlayerRelations Relations;  ///< according to the last update of the lists
    // Declared last and therefore destroyed first, before the callback and the row that the
    // subscriptions use.
    base::DisposableCollection Subs;
};

// `_lists` gets its full size before TrackLists subscribes, because the callbacks write to it by
// index.
UserObserversManager::UserObserversManager() : _lists(std::size(TrackedUserLists)) { TrackLists(); }

// Defined here because UserObserver is incomplete in the header, and destroying the unique
// pointers needs the whole type.
UserObserversManager::~UserObserversManager() = default;

// Only the observers go. The subscriptions to lists and invites stay, so a later Observe starts
// from current data. Rows that a screen still holds remain valid but no longer change.
void UserObserversManager::Clear() { _observers.clear(); }

std::string UserObserversManager::Describe() const {
    std::string text = "Showing tracked lists ...\n";
    for (size_t i = 0; i < _lists.size(); ++i) {
        text += base::CompositeFormat("{0} ({1}):\n", TrackedUserLists[i].Title, _lists[i].size());
        int position = 0;
        // The map has no fixed order, so the position only counts the lines and may differ between
        // calls for the same player.
        for (const auto& [key, member] : _lists[i]) {
            text += base::CompositeFormat("[{0}] {1}\n", position++, key);
        }
    }
    text += "\nShowing tracked observers ...\n";
    for (const auto& observer : _observers) text += observer->Key + "\n";
    return text;
}

void UserObserversManager::TrackLists() {
    const auto* const lists = GameUIManager::ManagerOfType<social::ISocialListsManager>();
    // Without a lists manager nothing is subscribed, and all lists stay empty.
    for (size_t i = 0; lists && i < _lists.size(); ++i) {
        _subs.Add(lists->GetList(TrackedUserLists[i].List)
                      ->MembersObservable()
                      .Subscribe([this, i](const social::MemberList& members) {
                          // Each update brings the whole list, so the old content is dropped
                          // first. If two members have the same key, `emplace` keeps the first.
                          _lists[i].clear();
                          for (const MemberPtr& member : members) {
                              _lists[i].emplace(KeyOf(member), member);
                          }
                          UpdateAll();
                      }));
    }
    if (const auto* const invites = GameUIManager::ManagerOfType<modes::IInvitesManager>()) {
        _subs.Add(invites->InvitesAsObservable().Subscribe([this](const modes::Invites& present) {
            _invites = present;
            UpdateAll();
        }));
    }
}

PlayerRow UserObserversManager::Observe(const MemberPtr& member, Changed changed) {
    const auto row = std::make_shared<SocialPlayerListItemData>();
    // The ID has to be set before Add, since Follow may already run in there and chooses its
    // subscriptions by whether the row has a valid ID.
    row->SetPlayerID(member->PlayerId());
    UserObserver& observer = Add(row, KeyOf(member));
    // Set only after Add, so the relations found there aren't reported to a caller who has no row
    // yet.
    observer.OnChanged = std::move(changed);
    // Follows the given member even if Add found none or another one under this key. Follow drops
    // the earlier subscriptions.
    Follow(observer, member);
    return row;
}

PlayerRow UserObserversManager::Observe(const pursuits::TrovPlayerProfile& player) {
    const auto row = std::make_shared<SocialPlayerListItemData>();
    row->PopulateFrom(player);
    Add(row, player.PlayerID);
    return row;
}

UserObserversManager::UserObserver& UserObserversManager::Add(const PlayerRow& row,
                                                              std::string key) {
    // Each observer is allocated on its own, so references to it, such as the one captured in
    // Follow, stay valid when the vector grows.
    _observers.push_back(std::make_unique<UserObserver>());
    UserObserver& observer = *_observers.back();
    observer.Row = row;
    observer.Key = std::move(key);
    Update(observer);
    return observer;
}

void UserObserversManager::Follow(UserObserver& observer, const MemberPtr& member) {
    const PlayerRow row = observer.Row;
    // Reads the callback at each call and not once at the start, because Follow can run inside
    // Add, before Observe has set it.
    const Changed changed = [&observer] {
        if (const Changed tell = observer.OnChanged) tell();
    };
    // Ends the subscriptions to the previous member first, or both members would write to the same
    // row.
    observer.Subs.Clear();
    row->SocialListMember = member;
    observer.Subs.Add(member->ExternalAccountObservable().Subscribe(
        [row](const social::DiscordUserPtr& account) { row->SetExternalAccountInfo(account); }));
    observer.Subs.Add(member->Presence().Subscribe([row, changed](const auto& presence) {
        if (!presence) return;
        row->PopulateFrom(*presence);
        changed();
    }));
    observer.Subs.Add(member->Profile().Subscribe([row, changed](const auto& profile) {
        if (!profile) return;
        const auto player = pursuits::TrovPlayerProfile::Map(*profile);
        if (row->HasValidPlayerId()) {
            row->PopulateFrom(player);
        } else {
            // Without a valid player ID only the avatar is taken from the profile. The name comes
            // from the subscription to DisplayName below.
            row->SetAvatarData(AvatarData::FromProfile(player));
        }
        changed();
    }));
    if (row->HasValidPlayerId()) return;
    observer.Subs.Add(member->DisplayName().Subscribe([row, changed](const auto& name) {
        row->SetName(name.Name);
        row->SetDisplayNameIsExternal(name.IsExternal);
        changed();
    }));
}

PlayerRelations UserObserversManager::RelationsOf(const std::string& key) const {
    PlayerRelations relations;
    for (size_t i = 0; i < _lists.size(); ++i) {
        // Only ever sets a flag to true. Two lists share HasSentFriendRequestToLocalUser, and a
        // player who is in the first but not in the second must keep it.
        if (_lists[i].contains(key)) relations.*TrackedUserLists[i].Relation = true;
    }
    for (const modes::InvitePtr& invite : _invites) {
        // Invites that are no longer pending don't count. If several are pending with the same
        // player, the last one is used.
        if (invite->State() != modes::InviteState::Pending) continue;
        if (invite->From() == key) relations.IncomingDuelInvite = invite;
        if (invite->To() == key) relations.OutgoingDuelInvite = invite;
    }
    return relations;
}

MemberPtr UserObserversManager::Find(const std::string& key) const {
    for (const Members& list : _lists) {
        if (const auto found = list.find(key); found != list.end()) return found->second;
    }
    return nullptr;
}

void UserObserversManager::Update(UserObserver& observer) {
    const PlayerRelations relations = RelationsOf(observer.Key);
    // Relations start out as the defaults, so a player without any relation causes neither a
    // change of the row nor a call.
    if (relations != observer.Relations) {
        observer.Relations = relations;
        observer.Row->SetRelations(relations);
        if (const Changed changed = observer.OnChanged) changed();
    }
    // When players link or unlink an account, another member takes their place in the lists.
    const MemberPtr present = observer.Row->SocialListMember;
    // The key is computed anew from the member, so a member who has gained a player ID since no
    // longer matches, and the observer looks for the one that now has its key.
    if (present && KeyOf(present) == observer.Key) return;
    if (const MemberPtr member = Find(observer.Key)) Follow(observer, member);
}

void UserObserversManager::UpdateAll() {
    for (const auto& observer : _observers) Update(*observer);
}

}  // namespace ui
