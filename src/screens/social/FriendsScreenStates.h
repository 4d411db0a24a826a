#pragma once

#include <optional>

#include "pursuits/username/TrovPlayerProfile.h"
#include "screens/social/UserObservers.h"
#include "toolkit/core/Scheduler.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// The lists of players on the friends screen. Links name them.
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

/// A list leads the friends screen to another one.
struct GotoScreenStateEvent : toolkit::Event {
    explicit GotoScreenStateEvent(FriendsScreenState state) : State(state) {}
    const FriendsScreenState State;
};

class FriendsScreenFriendsListStateData : public VisualElementData {
public:
    explicit FriendsScreenFriendsListStateData(std::vector<PresenceGroup> groups)
        : Groups(std::move(groups)) {}

    /// The friends who are there, one group after the other. Those who are elsewhere have a
    /// heading.
    const std::vector<PresenceGroup> Groups;
};

/// Friends, in the game and outside. Its parts are a `FetchedContent` with an `ItemListView`,
/// "friends-list-state__nobody" for who has no friends, with the button
/// "friends-list-state__empty-button", which leads to the search, the label
/// "friends-list-state__capacity" and the button "friends-list-state__link-discord-button".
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
    size_t _shown = 0;  ///< friends, of all groups
    toolkit::ItemPtr _rebuild, _patience;
    bool _canLinkDiscord = false;
    std::string _discordAccount;
};

class FriendsScreenPlayersStateData : public VisualElementData {
public:
    FriendsScreenPlayersStateData(social::ListType list, std::string emptyText)
        : List(list), EmptyText(std::move(emptyText)) {}

    const social::ListType List;
    const std::string EmptyText;  ///< a text or its id
};

/// One of the player's social lists as it is, in a `FetchedContent` with an `ItemListView`.
class FriendsScreenPlayersState
    : public VisualElementWithSubscriptionsOf<FriendsScreenPlayersStateData> {
protected:
    void Dispose() override;
    bool OnDataSourceChanged(FriendsScreenPlayersStateData* data) override;

private:
    std::optional<UserObserversManager> _observers;
};

/// What was found last, also for who comes back to it.
class FriendsScreenAddFriendStateData : public VisualElementData {
public:
    using Players = std::vector<pursuits::TrovPlayerProfile>;
    std::optional<Players> SearchResults;  ///< none before the first search
};

/// Finds players by their names, with a `SearchBar`. What it finds is in a `FetchedContent` with an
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
    /// Whether there are any.
    bool OnSearchResults(const Players& players);

    std::optional<UserObserversManager> _observers;
};

}  // namespace ui
