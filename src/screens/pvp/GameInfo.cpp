/*
 * Fills the summary of a game mode and pops up milestones reached on its leaderboard. Bind
 * connects the parts of the document to single properties of the mode; OnDataSourceChanged sets
 * what depends on the mode as a whole and passes its leaderboard ID to FollowLeaderboard. The ID
 * is kept in _leaderboard, which the leaderboard buttons read when clicked. The subscription in
 * _milestones hands pending milestones to ShowMilestone, and closing the overlay dequeues one, so
 * that the next can follow.
 */
#include "screens/pvp/GameInfo.h"

#include <algorithm>

#include "pursuits/leaderboards/LeaderboardPayouts.h"
#include "screens/brokerage/BrokerageScreen.h"
#include "screens/pvp/GameModeDetailsModal.h"
#include "screens/pvp/GameModeRules.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/LeaderboardStrings.h"
#include "ui/core/strings/TrialsStrings.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/items/RewardCard.h"
#include "ui/widgets/texts/TimerLabel.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace ui {

namespace {

constexpr int32_t BestPlayers = 3;
constexpr const char* UpcomingRewards = "game-info__upcoming-rewards-button";

/// Returns an exchange result that grants all of `rewards`.
economy::ExchangeResultPtr Given(const economy::BrokerageListPtr& rewards) {
    economy::ExchangeResult::Message given;
    if (rewards) {
        for (const auto& reward : rewards->BrokerageEntries()) {
            auto& line = *given.add_ledger();
            line.set_i_d(reward->ID());
            line.set_type(reward->Type());
            line.set_q(reward->Q());
            line.set_op(zek::services::brokerage::common::OP_GIVE);
        }
    }
    return std::make_shared<const economy::ExchangeResult>(given);
}

// Keeps the milestone with the data of the reward overlay, so that ShowMilestone can tell which
// milestone an open overlay belongs to.
struct MilestoneData : BrokerageData {
    // The base class is initialized before the member, so the rewards are read before `milestone`
    // is moved from.
    explicit MilestoneData(pursuits::MilestoneReachedPtr milestone)
        : BrokerageData(Given(milestone->Rewards())), Milestone(std::move(milestone)) {
        Title = TrialsStrings::MilestoneCompleteTitle;
        SubTitle = TrialsStrings::MilestoneCompleteSubTitle;
    }
    pursuits::MilestoneReachedPtr Milestone;
};

}  // namespace

void ShowMilestone(const pursuits::MilestoneReachedPtr& milestone,
                   const std::function<void()>& then) {
    auto* const screens = ScreenManager::Instance();
    if (!milestone || !screens) return;
    // A milestone stays in the queue while its overlay is open, so the same one can arrive here
    // again. Pointers are compared, not contents: two milestones with equal values each get their
    // own overlay. Overlays with other data fail the cast.
    const bool isOpen = std::ranges::any_of(screens->OverlayScreens(), [&](const auto& overlay) {
        const auto open = std::dynamic_pointer_cast<MilestoneData>(overlay->GetData());
        return open && open->Milestone == milestone;
    });
    if (isOpen) return;
    const auto data = std::make_shared<MilestoneData>(milestone);
    // The dequeue action is dispatched before `then` runs, so `then` can go on to the next
    // milestone.
    data->HideCallback = [leaderboard = milestone->LeaderboardId, then] {
        GameUIManager::Instance().Store.Dispatch(DequeueMilestoneReward(leaderboard));
        if (then) then();
    };
    screens->ShowOverlay<BrokerageScreen>(data);
}

void GameInfo::FollowLeaderboard(const std::string& leaderboardId) {
    // Modes that are fetched again with the same leaderboard keep their scores and their
    // subscription.
    if (std::exchange(_leaderboard, leaderboardId) == leaderboardId) return;
    // Must come before the check for an empty ID. Otherwise a mode without a leaderboard would
    // still pop up milestones of the previous one.
    _milestones.End();
    if (leaderboardId.empty()) return;
    MustQ<LeaderboardView>(*this).SetDataSource(
        std::make_shared<LeaderboardViewData>(leaderboardId, 0, BestPlayers));
    _milestones = GameUIManager::Instance()
                      .Store
                      .Select([leaderboardId](const RootState& state) {
                          // Picks the first milestone of this leaderboard and skips those of
                          // others. With ladder, another, ladder pending, that is the first ladder
                          // and, once it is removed, the last one. Null means that none is left,
                          // which ShowMilestone ignores.
                          const auto& pending = state.PendingMilestoneRewards;
                          const auto next =
                              std::ranges::find_if(pending, [&](const auto& milestone) {
                                  return milestone->LeaderboardId == leaderboardId;
                              });
                          return next == pending.end() ? nullptr : *next;
                      })
                      .Subscribe([](const auto& next) { ShowMilestone(next); });
}

void GameInfo::OnDetach() {
    // Without this, FollowLeaderboard would take the same leaderboard for already followed when
    // the element is used again, and would not subscribe.
    _leaderboard.clear();
    _milestones.End();
}

void GameInfo::Bind() {
    RegisterPropertyChangeCallback("Icon", [this](GameModeData& mode) {
        auto& icon = MustQ<AsyncImage>(*this);
        icon.EnableClass("hidden", mode.Icon().empty());
        if (!mode.Icon().empty()) icon.SetImageKey(mode.Icon());
    });
    RegisterPropertyChangeCallback("GameModeSubtitle", [this](GameModeData& mode) {
        SetVisible(Q("game-mode__subtitle"), !mode.GameModeSubtitle().empty());
    });
    RegisterPropertyChangeCallback("OpponentPlayerName", [this](GameModeData& mode) {
        Element& challenge = MustQ(*this, "game-info__challenge");
        SetVisible(&challenge, !mode.OpponentPlayerName().empty());
        PulseClass(challenge, "game-info__challenge--here", "game-info__challenge--new");
    });
    for (const char* const part : {"game-info__win", "game-info__rewards"}) {
        // The scale depends on both heights, so a change of either element recalculates it.
        Subs.Add(MustQ(*this, part).On<toolkit::GeometryEvent>([this](auto&) { FitRewards(); }));
    }
    auto& timer = MustQFromInstance<TimerLabel>(*this, "game-info__availability-timer");
    RegisterPropertyChangeCallback("Availability", [this, &timer](GameModeData& mode) {
        const auto shown = AvailabilityLabels::ForWindow(mode.Window, mode.Availability());
        SetVisible(&timer, shown.has_value());
        if (shown) timer.SetTimerData(*shown);
        // There are no scores before the mode begins.
        const bool isUpcoming = mode.Availability() == AvailabilityState::Upcoming;
        // LeaderboardId and Window are read here, but the callback is registered for Availability,
        // so set them first. A live mode with a leaderboard shows the board, an upcoming one the
        // plain part and the rewards button. Duels show none of the three.
        const bool hasLeaderboard = !mode.LeaderboardId.empty();
        const bool hasScores = hasLeaderboard && !isUpcoming;
        SetVisible(Q("game-info__board"), hasScores);
        SetVisible(Q("game-info__plain"), !hasScores && !mode.IsDuels());
        SetVisible(Q(UpcomingRewards), hasLeaderboard && isUpcoming);
    });
    SetUpLeaderboardButton("game-info__header-leaderboard-button", "", "icon_leaderboards", {});
    SetUpLeaderboardButton("game-info__header-rewards-button", "", "mission_rewards",
                           RewardsMode::Ranks);
    SetUpLeaderboardButton(UpcomingRewards, LeaderboardStrings::RankedRewards, "mission_rewards",
                           RewardsMode::Ranks);
    MustQFromInstance<StandardButton>(*this, "game-info__info-button")
        .SetUp(StandardButtonStyle::Tertiary, TrialsStrings::ModeDescriptionHint, [this] {
            const auto mode = std::dynamic_pointer_cast<GameModeData>(OwnDataSource());
            if (mode) GameModeDetailsModal::Show(mode);
        });
}

void GameInfo::FitRewards() {
    constexpr float least = 0.6f;  // smaller amounts would be illegible
    Element &win = MustQ(*this, "game-info__win"), &rewards = MustQ(*this, "game-info__rewards");
    // The divisor is at least 1, so empty rewards don't cause a division by zero. Rewards are
    // never enlarged: a room of 42 for a height of 56 gives 0.75, a room of 60 gives 1.
    const float scale = std::min(1.f, win.Layout().height / std::max(1.f, rewards.Layout().height));
    rewards.SetTransformScale({scale, scale, 1});
    // Transparency keeps the box in the layout, so its height can still be measured when there is
    // more room again.
    win.InlineStyle().SetOpacity(scale < least ? 0 : 1);
}

void GameInfo::SetUpLeaderboardButton(const char* button, const std::string& label,
                                      const char* icon, std::optional<RewardsMode> rewards) {
    MustQFromInstance<StandardButton>(*this, button)
        .SetUp(StandardButtonStyle::Tertiary, label,
               [this, rewards] {
                   // _leaderboard is read at the click, so a button set up in Bind opens the
                   // leaderboard of the mode shown at that time.
                   ScreenManager::Instance()->ShowScreen<LeaderboardsScreen>(
                       std::make_shared<LeaderboardsScreenData>(_leaderboard, rewards));
                   return LeadingAway(*this);
               })
        ->SetIcon(icon);
}

bool GameInfo::OnDataSourceChanged(GameModeData* mode) {
    if (!mode) return false;
    SetVisible(Q("game-info__opponent"), mode->IsDuels());
    // Duels have neither a schedule nor details.
    SetVisible(Q("game-info__facts"), !mode->IsDuels());
    MustQFromInstance<GameModeRulesDisplay>(*this, "game-info__rules")
        .SetDataSource(std::make_shared<GameModeRulesDisplayData>(mode->GameModeOverrides));
    // The list is dereferenced, so it must not be null even if there are no rewards. Both
    // factories of GameModeData set it.
    SetVisible(Q("game-info__win"), !mode->RewardsWinningList->entries().empty());
    ShowRewardsOf(std::make_shared<economy::BrokerageListAsset>(mode->RewardsWinningList),
                  Q("game-info__rewards"), ItemCardSize::Small);
    FollowLeaderboard(mode->LeaderboardId);
    return true;
}

}  // namespace ui
