/*
 * Keeps a row for each friend, shows the rows of those who are online and reports the chosen one
 * to the owner. A new friends list replaces all rows and observers at once, while a change of a
 * single friend only schedules a rebuild of the visible list. Both paths end in the same method,
 * which filters, sorts and restores the selection by player ID.
 */
#include "screens/pvp/PvPGameModeSubScreenDuels.h"

#include <algorithm>
#include <unordered_set>

#include "base/CompositeFormat.h"
#include "engagement/links/LinkRoutingManager.h"
#include "screens/social/FriendsLogging.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/lists/ISocialListsManager.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/SortByText.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemListView.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/menus/FetchedContent.h"

namespace ui {

namespace {
constexpr double RebuildDelay = 150;  // milliseconds
const FriendsLogging Logger{"[Friends] [PvPGameModeSubScreenDuels]"};
}  // namespace

void PvPGameModeSubScreenDuels::Bind() {
    const auto leadTo = [this](const char* button, const Text& label, const char* icon,
                               const char* link) {
        MustQFromInstance<StandardButton>(*this, button)
            .SetUp(StandardButtonStyle::Tertiary, label,
                   [link] { engagement::LinkRoutingManager::Instance().ProcessForBundle(link); })
            ->SetIcon(icon);
    };
    leadTo("pvp-game-mode-sub-screen-duels__add-friends", FriendsStrings::AddFriendsText,
           "icon-friend-add", "friends?screenState=AddFriendScreen");
    leadTo("pvp-game-mode-sub-screen-duels__view-friends", DuelsStrings::ViewFriends,
           "icon_side_menu_friends", "friends?screenState=OnlineFriendsTab");
    _rebuild = Schedule([this](auto) { ShowOnlineFriends(); });
    // Paused at once, so that it waits until an observer asks for a rebuild.
    _rebuild->Pause();
    Subs.Add(MustQ<ItemListView>(*this).SelectedItem().Subscribe([this](const SelectedItem& item) {
        // An empty selection is ignored, so replacing the list's items can't lose the chosen
        // friend. ShowOnlineFriends and Dispose decide when to drop it.
        if (item.Item) Select(std::dynamic_pointer_cast<SocialPlayerListItemData>(item.Item));
    }));
    MustQ<FetchedContent>(*this).SetState(ContentState::Empty);
    // Created before the subscription below, whose handler dereferences it.
    _observers.emplace();
    const auto* const lists = GameUIManager::ManagerOfType<social::ISocialListsManager>();
    if (!lists) return;
    Subs.Add(lists->GetList(social::assets::lists::common::LIST_TYPE_UNIFIED_FRIENDS)
                 ->MembersObservable()
                 .Subscribe([this](const social::MemberList& friends) {
                     HandleFriendsListDataChange(friends);
                 }));
}

void PvPGameModeSubScreenDuels::Dispose() {
    VisualElementWithSubscriptionsOf::Dispose();
    _observers.reset();
    _friends.clear();
    Select(nullptr);
}

void PvPGameModeSubScreenDuels::HandleFriendsListDataChange(const social::MemberList& friends) {
    _observers->Clear();
    _friends.clear();
    std::unordered_set<std::string> seen;
    for (const social::MemberPtr& member : friends) {
        const std::string id = member->PlayerId();
        // A repeated ID would give a friend two rows, and an empty one would match the empty
        // `chosen` in ShowOnlineFriends.
        if (id.empty() || !seen.insert(id).second) continue;
        _friends.push_back(_observers->Observe(member, [this] {
            // A pending rebuild isn't pushed back by further changes: with changes at 0, 50 and
            // 140 ms the list is rebuilt once, at about 150 ms.
            if (!_rebuild->IsActive()) _rebuild->ExecuteLater(RebuildDelay);
        }));
        _friends.back()->SetUIMode(SocialListItemUIMode::PvPListMode);
    }
    ShowOnlineFriends();
}

void PvPGameModeSubScreenDuels::ShowOnlineFriends() {
    PlayerRows online;
    std::ranges::copy_if(_friends, std::back_inserter(online), [](const PlayerRow& row) {
        return row->IsReadyForList() && row->IsOnline();
    });
    SortByText(online, [](const PlayerRow& row) { return row->Name(); });
    // Compared by ID, because a new friends list brings new row objects. Without a selection the
    // ID is empty and matches no row.
    const std::string chosen = _selected ? _selected->PlayerID() : "";
    const auto same = std::ranges::find(online, chosen, &SocialPlayerListItemData::PlayerID);
    const bool isThere = same != online.end();
    // Computed after sorting and before `online` is moved into the list, which would make `same`
    // useless.
    const int index = isThere ? static_cast<int>(same - online.begin()) : -1;
    MustQ<FetchedContent>(*this).SetState(online.empty() ? ContentState::Empty
                                                         : ContentState::Ready);
    Logger.Log(
        base::CompositeFormat("{0} of {1} friends are online", online.size(), _friends.size()));
    auto& list = MustQ<ItemListView>(*this);
    list.SetItemsSource(toolkit::MakeItems(std::move(online)));
    if (isThere) {
        list.SetSelection(index);
    } else {
        // The chosen friend is offline or no longer a friend, so the owner must hear that nobody
        // is chosen. Without a previous choice this does nothing.
        Select(nullptr);
    }
}

void PvPGameModeSubScreenDuels::Select(const PlayerRow& player) {
    if (std::exchange(_selected, player) == player) return;
    const auto* const data = DataSourceOfType();
    // Calls a copy, which stays valid even if the owner replaces the data during the call.
    if (const auto tell = data ? data->OnSelectPlayer : nullptr) tell(player);
}

}  // namespace ui
