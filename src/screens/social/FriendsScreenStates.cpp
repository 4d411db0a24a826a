/*
 * Fills the tabs of the friends screen: friends by presence, one other social list, and the search
 * for players. The two list states subscribe to their social lists when they get their data, while
 * the search waits for the action of its `SearchBar`. All three turn players into rows through
 * `_observers`, hand the rows to an `ItemListView`, and set a `FetchedContent` to tell whether
 * there is anything to show. The friends list also filters, groups and sorts its rows again when a
 * friend changes. `_observers` must exist before rows are made.
 */
#include "screens/social/FriendsScreenStates.h"

#include <algorithm>
#include <unordered_set>

#include "base/CompositeFormat.h"
#include "base/Operators.h"
#include "base/Text.h"
#include "platform/login/LoginManager.h"
#include "pursuits/entitlements/EntitlementsManager.h"
#include "screens/social/FriendsLogging.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/lists/ISocialListsManager.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/SortByText.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemListView.h"
#include "ui/modals/SocialHelpers.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/inputs/SearchBar.h"
#include "ui/widgets/menus/FetchedContent.h"

namespace ui {

using namespace social::assets::lists::common;
using social::MemberList, social::MemberPtr;

namespace {

constexpr const char* LinkDiscordButton = "friends-list-state__link-discord-button";
/// `RebuildDelay` combines changes, such as many friends coming online at once. After `Patience`,
/// friends whose data hasn't arrived are shown without it.
constexpr double RebuildDelay = 150, Patience = 5000;  // milliseconds

const FriendsLogging SearchLog{"[Friends] [FriendsScreenAddFriendState]"};

// Types other than the blocked and recent players get the prefix of the requests tab.
FriendsLogging LogOf(ListType list) {
    return {list == LIST_TYPE_BLOCKED          ? "[Friends] [FriendsScreenBlockedState]"
            : list == LIST_TYPE_RECENT_PLAYERS ? "[Friends] [FriendsScreenRecentState]"
                                               : "[Friends] [FriendsScreenRequestsState]"};
}

// An empty result means that `BuildFlatRows` adds no heading row for the group.
std::string HeaderForGroup(PresenceGroup group) {
    return group == PresenceGroup::Elsewhere
               ? std::string(FriendsStrings::OnlineElsewhereSectionHeader)
               : "";
}

/// Returns null if there is no platform client.
std::shared_ptr<const social::ISocialServerList> ListOf(ListType type) {
    const auto* const lists = GameUIManager::ManagerOfType<social::ISocialListsManager>();
    return lists ? lists->GetList(type) : nullptr;
}

}  // namespace

// --- Friends.

void FriendsScreenFriendsListState::Bind() {
    // Both tasks stay paused until `ExecuteLater` starts them: `_rebuild` after a change to a
    // friend, `_patience` after a change to the lists.
    _rebuild = Schedule([this](auto) { BuildFlatRows(); });
    _rebuild->Pause();
    _patience = Schedule([this](auto) {
        // `RowsOf` leaves out rows that aren't ready, so they have to be marked before the list is
        // built again.
        for (const PlayerRow& row : _allMembers) row->MakeReady();
        BuildFlatRows();
    });
    _patience->Pause();
    MustQFromInstance<StandardButton>(*this, "friends-list-state__empty-button")
        .SetUp(StandardButtonStyle::Secondary, FriendsStrings::AddFriendsText,
               [this] { Send(GotoScreenStateEvent(FriendsScreenState::AddFriendScreen)); });
    FollowDiscordLinkage();
}

void FriendsScreenFriendsListState::FollowDiscordLinkage() {
    const auto button = MustQFromInstance<StandardButton>(*this, LinkDiscordButton)
                            .SetUp(StandardButtonStyle::Tertiary, FriendsStrings::LinkDiscordText,
                                   &SocialHelpers::AttemptDiscordLink);
    // The button depends on two sources that report independently, so each stores its value in a
    // field and then calls this to combine both. It is shown while linking is enabled and the
    // account name is empty.
    const auto update = [this, button] {
        button->SetIsVisible(_canLinkDiscord && _discordAccount.empty());
    };
    // `_canLinkDiscord` starts as false, so the button is hidden until the entitlement is reported
    // as active.
    update();
    if (const auto* const entitlements =
            GameUIManager::ManagerOfType<pursuits::EntitlementsManager>()) {
        Subs.Add(entitlements->ObserveEntitlementIsActive("enable_discord_linking")
                     .ObserveOnMainThread()
                     .Subscribe([this, update](bool isActive) {
                         _canLinkDiscord = isActive;
                         update();
                     }));
    }
    Subs.Add(
        SocialHelpers::SubscribeToDiscordAccountLinkage([this, update](const std::string& name) {
            _discordAccount = name;
            update();
        }));
}

bool FriendsScreenFriendsListState::OnDataSourceChanged(FriendsScreenFriendsListStateData* data) {
    // A set `_observers` means that the lists are already being followed; subscribing again would
    // handle each change twice.
    if (!data || _observers) return false;
    // This comes before the subscription because `BuildFlatRows` sets the final state. If the
    // lists arrive at once, setting `Waiting` later would hide them.
    MustQ<FetchedContent>(*this).SetState(ContentState::Waiting);
    _observers.emplace();
    const auto friends = ListOf(LIST_TYPE_FRIENDS), externals = ListOf(LIST_TYPE_EXTERNAL_FRIENDS);
    if (!friends) {
        // Without lists there is nothing to wait for. Two empty lists make `BuildFlatRows` leave
        // `Waiting` and show that the player has no friends.
        HandleListsChanged({}, {});
        return true;
    }
    // The order in the vector decides the indices below: `lists[0]` holds the friends and
    // `lists[1]` the external ones. The capacity counts just the former, so it can be less than
    // the number of friends listed.
    Subs.Add(base::CombineLatest(
                 std::vector{friends->MembersObservable(), externals->MembersObservable()})
                 .Subscribe([this, friends](const std::vector<MemberList>& lists) {
                     HandleListsChanged(lists[0], lists[1]);
                     WriteText(*this, "friends-list-state__capacity",
                               StringUtils::Format(FriendsStrings::FriendCapacity,
                                                   static_cast<int32_t>(lists[0].size()),
                                                   friends->MaxSize()));
                 }));
    return true;
}

void FriendsScreenFriendsListState::Dispose() {
    // The handlers in `Subs` dereference `_observers`, so the base class is disposed before the
    // optional is emptied.
    VisualElementWithSubscriptionsOf::Dispose();
    _observers.reset();
    _allMembers.clear();
}

void FriendsScreenFriendsListState::HandleListsChanged(const MemberList& friends,
                                                       const MemberList& externals) {
    // The rows are made anew for each change of the lists, so the observers of the previous rows
    // are dropped first.
    _observers->Clear();
    _allMembers.clear();
    const auto rebuild = [this] {
        // A pending rebuild isn't postponed by further changes. With changes after 0, 100 and 140
        // ms, the list is built once, 150 ms after the first, so a steady stream of changes can't
        // hold it back.
        if (!_rebuild->IsActive()) _rebuild->ExecuteLater(RebuildDelay);
    };
    std::unordered_set<std::string> seen;
    // The friends come first, so that a player in both lists is represented by the entry from
    // `friends`.
    for (const MemberList* const list : {&friends, &externals}) {
        for (const MemberPtr& member : *list) {
            const std::string id = member->PlayerId();
            // Members without a player id can't be compared by it and are all kept. For example,
            // the friends "ann" and "" with the externals "ann", "" and "bo" give four rows: just
            // the second "ann" is skipped.
            if (!id.empty() && !seen.insert(id).second) continue;
            _allMembers.push_back(_observers->Observe(member, rebuild));
        }
    }
    BuildFlatRows();
    // The new rows may still lack their data, so the wait starts with each change of the lists.
    _patience->ExecuteLater(Patience);
}

PlayerRows FriendsScreenFriendsListState::RowsOf(PresenceGroup group) const {
    PlayerRows rows;
    std::ranges::copy_if(_allMembers, std::back_inserter(rows), [group](const PlayerRow& row) {
        return row->IsReadyForList() && row->PresenceGroup() == group;
    });
    // Sorting happens within one group; the order of the groups comes from `data->Groups`.
    SortByText(rows, [](const PlayerRow& row) { return row->Name(); });
    return rows;
}

void FriendsScreenFriendsListState::BuildFlatRows() {
    const auto* const data = DataSourceOfType();
    const bool isAnybodyReady =
        std::ranges::any_of(_allMembers, &SocialPlayerListItemData::IsReadyForList);
    // Keep the previous rows until the data of at least one friend has arrived.
    if (!data || (!isAnybodyReady && !_allMembers.empty())) return;
    PlayerRows all;
    for (const PresenceGroup group : data->Groups) {
        const PlayerRows rows = RowsOf(group);
        const std::string heading = HeaderForGroup(group);
        // A group without rows gets no heading, so a heading is always followed by at least one
        // friend.
        if (!rows.empty() && !heading.empty()) {
            all.push_back(SocialPlayerListItemData::Heading(heading));
        }
        all.insert(all.end(), rows.begin(), rows.end());
    }
    // These differ when friends exist but none is in the groups of this tab. If the single friend
    // is offline, the online tab has `isEmpty` and `hasFriends` both true: it shows the empty
    // state of the content, not "friends-list-state__nobody", and hides the capacity. `isEmpty`
    // must be read before `all` is moved from.
    const bool isEmpty = all.empty(), hasFriends = !_allMembers.empty();
    MustQ<ItemListView>(*this).SetItemsSource(toolkit::MakeItems(std::move(all)));
    auto& content = MustQ<FetchedContent>(*this);
    content.SetState(isEmpty ? ContentState::Empty : ContentState::Ready);
    SetVisible(&content, hasFriends);
    SetVisible(Q("friends-list-state__nobody"), !hasFriends);
    SetVisible(Q("friends-list-state__capacity"), !isEmpty);
}

// --- Other players.

bool FriendsScreenPlayersState::OnDataSourceChanged(FriendsScreenPlayersStateData* data) {
    if (!data || _observers) return false;
    auto& content = MustQ<FetchedContent>(*this);
    content.SetEmptyText(data->EmptyText);
    // This remains the state if `ListOf` returns null below.
    content.SetState(ContentState::Empty);
    _observers.emplace();
    const auto list = ListOf(data->List);
    if (!list) return true;
    Subs.Add(list->MembersObservable().Subscribe(
        [this, &content, log = LogOf(data->List)](const MemberList& members) {
            _observers->Clear();
            PlayerRows rows;
            // People who have sent a request both in the game and on Discord are listed twice.
            std::unordered_set<MemberPtr> seen;
            for (const MemberPtr& member : members) {
                // The set compares pointers, so a repeated entry is skipped if it is the same
                // member object: the entries a, b, a give the rows a, b.
                if (seen.insert(member).second) rows.push_back(_observers->Observe(member));
            }
            log.Log(base::CompositeFormat("shows {0} players", rows.size()));
            // The state is chosen before the rows are moved into the list, since `rows` can't tell
            // afterwards whether it was empty.
            content.SetState(rows.empty() ? ContentState::Empty : ContentState::Ready);
            MustQ<ItemListView>(*this).SetItemsSource(toolkit::MakeItems(std::move(rows)));
        }));
    return true;
}

void FriendsScreenPlayersState::Dispose() {
    VisualElementWithSubscriptionsOf::Dispose();
    _observers.reset();
}

// --- The search.

void FriendsScreenAddFriendState::Bind() {
    // The observers are made once here, not with the data, because `OnSearchResults` reuses them
    // for every search and clears them itself.
    _observers.emplace();
    Subs.Add(MustQ<SearchBar>(*this).SearchActionEvent().Subscribe(
        [this](const std::string& text) { OnExecuteSearch(text); }));
}

void FriendsScreenAddFriendState::Dispose() {
    VisualElementWithSubscriptionsOf::Dispose();
    _observers.reset();
}

bool FriendsScreenAddFriendState::OnDataSourceChanged(FriendsScreenAddFriendStateData* data) {
    if (!data) return false;
    auto& content = MustQ<FetchedContent>(*this);
    content.SetEmptyText(FriendsStrings::SearchFriendsText);
    content.SetState(ContentState::Empty);
    MustQ<SearchBar>(*this).SetText(data->Query);
    // Results from an earlier visit are shown without a new search. If they hold nobody to show,
    // the content stays `Empty`.
    if (data->SearchResults && OnSearchResults(*data->SearchResults)) {
        content.SetState(ContentState::Ready);
    }
    return true;
}

void FriendsScreenAddFriendState::OnExecuteSearch(const std::string& text) {
    const std::string query(base::Trim(text));
    auto& content = MustQ<FetchedContent>(*this);
    auto* const data = DataSourceOfType();
    // The query is stored before the search starts, so the text is kept even if the player leaves
    // before the reply.
    if (data) data->Query = query;
    if (query.empty()) {  // nothing to search for
        // Searching for blank text removes the earlier results. `OnSearchResults` returns false
        // for an empty list, so the call both clears the rows and leads to the `Empty` state.
        // `SearchResults` then holds an empty list instead of no value.
        if (data && data->SearchResults && !OnSearchResults({})) {
            content.SetState(ContentState::Empty);
        }
        return;
    }
    content.SetEmptyText(FriendsStrings::NoSearchResultsErrorText);
    // The first function can run again when the player retries a failed search, so it owns a copy
    // of the query and creates a new completion source each time.
    content.Fetch(
        [query] {
            const base::TaskCompletionSource<Players> found;
            GameUIManager::SendUIMessage(
                TrovFriendsListSearch(
                    query, [found](const Players& players) { found.TrySetResult(players); }),
                nullptr, [found](const auto&, const std::exception_ptr& error) {
                    found.TrySetError(error);
                });
            return found.Task();
        },
        [this](const Players& players) { return OnSearchResults(players); });
}

bool FriendsScreenAddFriendState::OnSearchResults(const Players& players) {
    const auto* const login = GameUIManager::ManagerOfType<platform::LoginManager>();
    // Without a login manager this is empty, and just profiles without an id are left out below.
    const std::string self = login ? login->LocalPlayerID() : "";
    _observers->Clear();
    PlayerRows rows;
    for (const auto& player : players) {
        if (player.PlayerID != self) rows.push_back(_observers->Observe(player));
    }
    // The player's own profile is stored too and filtered again on the next display: the results
    // "me" and "ingrid" are both kept but give one row. When stored results are restored,
    // `players` can refer to this very list, and assigning it to itself leaves it unchanged.
    if (auto* const data = DataSourceOfType()) data->SearchResults = players;
    const bool isAnybodyThere = !rows.empty();
    SearchLog.Log(base::CompositeFormat("found {0} players", rows.size()));
    MustQ<ItemListView>(*this).SetItemsSource(toolkit::MakeItems(std::move(rows)));
    return isAnybodyThere;
}

}  // namespace ui
