#pragma once

#include <optional>

#include "pursuits/username/TrovPlayerProfile.h"
#include "screens/social/UserObservers.h"
#include "toolkit/core/Scheduler.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// The lists of players on the friends screen. Links refer to them by these names.
enum class FriendsScreenState : int32_t {
    OnlineFriendsTab,
    OfflineFriendsTab,
    FriendsRequestsTab,
    RecentPlayersTab,
    BlockedPlayersTab,
    AddFriendScreen,
};
ENUM_NAMES(FriendsScreenState, OnlineFriendsTab, OfflineFriendsTab, FriendsRequestsTab,
           RecentPlayersTab, BlockedPlayersTab, AddFriendScreen)

/// Sent by a list to switch the friends screen to another list.
struct GotoScreenStateEvent : toolkit::Event {
    explicit GotoScreenStateEvent(FriendsScreenState state) : State(state) {}
    const FriendsScreenState State;
};

class FriendsScreenFriendsListStateData : public VisualElementData {
public:
    explicit FriendsScreenFriendsListStateData(std::vector<PresenceGroup> groups)
        : Groups(std::move(groups)) {}

    /// The groups to show, in this order. `Elsewhere` has a heading.
    const std::vector<PresenceGroup> Groups;
};

/// Lists the player's friends, both in the game and outside. The document contains a
/// `FetchedContent` with an `ItemListView`, the label "friends-list-state__capacity" and the button
/// "friends-list-state__link-discord-button". If the player has no friends, it shows
/// "friends-list-state__nobody" with the button "friends-list-state__empty-button", which leads to
/// the search.
class FriendsScreenFriendsListState
    : public VisualElementWithSubscriptionsOf<FriendsScreenFriendsListStateData> {
protected:
    void Bind() override;
    void Dispose() override;
    bool OnDataSourceChanged(FriendsScreenFriendsListStateData* data) override;

private:
    void FollowDiscordLinkage();
    void HandleListsChanged(const social::MemberList& friends, const social::MemberList& externals);
    void BuildFlatRows();
    PlayerRows RowsOf(PresenceGroup group) const;

    std::optional<UserObserversManager> _observers;
    PlayerRows _allMembers;
    size_t _shown = 0;  ///< the number of friends shown, in all groups
    toolkit::ItemPtr _rebuild, _patience;
    bool _canLinkDiscord = false;
    std::string _discordAccount;
};

class FriendsScreenPlayersStateData : public VisualElementData {
public:
    FriendsScreenPlayersStateData(social::ListType list, std::string emptyText)
        : List(list), EmptyText(std::move(emptyText)) {}

    const social::ListType List;
    const std::string EmptyText;  ///< a text or its localization key
};

/// Shows one of the player's social lists in a `FetchedContent` with an `ItemListView`.
class FriendsScreenPlayersState
    : public VisualElementWithSubscriptionsOf<FriendsScreenPlayersStateData> {
protected:
    void Dispose() override;
    bool OnDataSourceChanged(FriendsScreenPlayersStateData* data) override;

private:
    std::optional<UserObserversManager> _observers;
};

/// Keeps the last search results, so that they are still there when the player returns to the tab.
class FriendsScreenAddFriendStateData : public VisualElementData {
public:
    using Players = std::vector<pursuits::TrovPlayerProfile>;
    std::string Query;                     ///< the text of the last search
    std::optional<Players> SearchResults;  ///< empty before the first search
};

/// Finds players by name with a `SearchBar`. The results are shown in a `FetchedContent` with an
/// `ItemListView`.
class FriendsScreenAddFriendState
    : public VisualElementWithSubscriptionsOf<FriendsScreenAddFriendStateData> {
protected:
    void Bind() override;
    void Dispose() override;
    bool OnDataSourceChanged(FriendsScreenAddFriendStateData* data) override;

private:
    using Players = FriendsScreenAddFriendStateData::Players;

    void OnExecuteSearch(const std::string& text);
    /// Shows the players and returns whether there are any.
    bool OnSearchResults(const Players& players);

    std::optional<UserObserversManager> _observers;
};

}  // namespace ui
