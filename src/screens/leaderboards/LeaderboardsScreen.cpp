/*
 * Connects the side menu with two areas, scores and rewards, of which one shows at a time.
 * `ShownRewards` in the screen's data is the state that decides: empty for scores, otherwise the
 * kind of rewards. Menu callbacks change it through `OnViewSelected` and `ShowRewards`, and
 * `UpdateContent` applies it to the elements. `BuildSideMenu` runs for each reward table that
 * arrives and reads the same state to find the item to highlight, so `_scores` and `_rewards` must
 * exist before the first table does.
 */
#include "screens/leaderboards/LeaderboardsScreen.h"

#include "events/assets/leaderboards/client/leaderboards.pb.h"
#include "events/assets/leaderboards/common/reward_tables.pb.h"
#include "platform/assets/StandardPresentables.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/LeaderboardStrings.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/menus/SideMenu.h"

namespace ui {

using pursuits::LeaderboardsManager;

LeaderboardsScreenData::LeaderboardsScreenData(std::string leaderboardId,
                                               std::optional<RewardsMode> rewards, int32_t window)
    : LeaderboardId(std::move(leaderboardId)), Window(window), ShownRewards(rewards) {
    HeaderState = TrovHeaderState::SHOW_BACK;
    // This general title remains if there is no manager or the leaderboard is null.
    HeaderTitle = LeaderboardStrings::Leaderboard;
    if (auto* const manager = GameUIManager::ManagerOfType<LeaderboardsManager>()) {
        const auto present = manager->ObserveLeaderboard(LeaderboardId)
                                 .First()
                                 .Subscribe([this](const auto& leaderboard) {
                                     if (leaderboard)
                                         HeaderTitle = Name(leaderboard->presentable());
                                 });
    }
}

void LeaderboardsScreen::Bind() {
    const std::string& id = Data()->LeaderboardId;
    const int32_t window = Data()->Window;
    _scores = std::make_shared<LeaderboardViewData>(id, window);
    _rewards = std::make_shared<RankedRewardsViewData>(id, window);
    MustQ<LeaderboardView>(*this).SetDataSource(_scores);
    MustQ<RankedRewardsView>(*this).SetDataSource(_rewards);
    // The callback reads `_milestonesItemIndex` only when it runs, so it highlights the right item
    // even if the menu has been rebuilt since.
    MustQ<LeaderboardMilestonesPanel>(*this).SetDataSource(
        std::make_shared<LeaderboardMilestonesPanelData>(id, window, [this] {
            MustQ<SideMenu>(*this).SetInitialHighlightIndex(_milestonesItemIndex);
            ShowRewards(RewardsMode::Milestones);
        }));
    auto* const manager = GameUIManager::ManagerOfType<LeaderboardsManager>();
    // Without the manager there are no rewards to offer, but the menu still gets its three score
    // views.
    if (!manager) return BuildSideMenu(nullptr);
    Subs.Add(manager->ObservableRankedRewardsForLeaderboard(id).Subscribe(
        [this](const pursuits::RewardTablePtr& table) { BuildSideMenu(table); }));
}

void LeaderboardsScreen::BuildSideMenu(const pursuits::RewardTablePtr& table) {
    const bool hasMilestones = table && !table->milestones().empty();
    const bool hasRanks = table && !table->entries().empty();
    const bool hasPercentiles = table && !table->percentiles().empty();
    auto& rewards = Data()->ShownRewards;
    // Drops a choice that the table can't serve: milestones asked for without any in the table
    // lead back to the scores. If `rewards` is already empty, the second condition applies and the
    // reset changes nothing.
    if (rewards == RewardsMode::Milestones ? !hasMilestones : !hasRanks && !hasPercentiles) {
        rewards.reset();
    }

    std::vector<SideMenuItemData> items;
    int chosen = 0;
    const auto add = [&](const char* icon, const Text& label, const char* name, bool isOnShow,
                         std::function<void()> select) {
        // Taken before the item is added, so the size is the index it will get. If the friends'
        // scores are on show, `chosen` becomes 2.
        if (isOnShow) chosen = static_cast<int>(items.size());
        items.push_back({.Icon = icon,
                         .Label = label,
                         .Callback = std::move(select),
                         .Name = std::string("leaderboards-screen__view-") + name});
    };
    const auto addView = [&](const char* icon, const Text& label, const char* name,
                             LeaderboardViewType view) {
        // `ActiveView` keeps its value while rewards are shown, so without the check of `rewards`
        // a score view would count as on show, too.
        add(icon, label, name, !rewards && _scores->ActiveView() == view,
            [this, view] { OnViewSelected(view); });
    };
    const auto addRewards = [&](const char* icon, const Text& label, const char* name,
                                RewardsMode mode) {
        add(icon, label, name, rewards == mode, [this, mode] { ShowRewards(mode); });
    };
    addView("icon_side_menu_overview", LeaderboardStrings::Top, "topn", LeaderboardViewType::TopN);
    addView("icon_side_menu_bio", LeaderboardStrings::AroundYou, "aroundyou",
            LeaderboardViewType::AroundYou);
    addView("icon_side_menu_friends", LeaderboardStrings::Friends, "friends",
            LeaderboardViewType::Friends);
    // The index that the milestones get if there are any: 3, after the three score views.
    _milestonesItemIndex = static_cast<int>(items.size());
    if (hasMilestones) {
        addRewards("icon-flag", LeaderboardStrings::Milestones, "milestones",
                   RewardsMode::Milestones);
    }
    if (hasRanks) {
        addRewards("icon_side_menu_mail_rewards", LeaderboardStrings::Rewards, "rewards",
                   RewardsMode::Ranks);
    }
    auto& menu = MustQ<SideMenu>(*this);
    // The items go in before the highlight, because `chosen` counts within the new list.
    menu.SetData(items);
    menu.SetInitialHighlightIndex(chosen);
    UpdateContent();
}

void LeaderboardsScreen::OnViewSelected(LeaderboardViewType view) {
    // Switches back to the scores before any loading starts, because `CenterOnEntryIndex` gives up
    // on a list that has no layout.
    Data()->ShownRewards.reset();
    UpdateContent();
    // Setting a different view makes `LeaderboardView` fetch through its property callback.
    // Choosing the active view again changes nothing, so a failed attempt has to be repeated
    // explicitly.
    if (!_scores->SetActiveView(view)) MustQ<LeaderboardView>(*this).Retry();
}

void LeaderboardsScreen::ShowRewards(RewardsMode mode) {
    Data()->ShownRewards = mode;
    UpdateContent();
}

// Exactly one of the two areas is visible afterwards. While scores are shown, `_rewards` keeps its
// last mode.
void LeaderboardsScreen::UpdateContent() {
    const auto& rewards = Data()->ShownRewards;
    if (rewards) _rewards->SetMode(*rewards);
    SetVisible(Q("leaderboards-screen__view"), !rewards);
    SetVisible(Q("leaderboards-screen__rewards-view"), rewards.has_value());
}

}  // namespace ui
