/*
 * Connects one trial's data with the ladder, details and buttons of its screen. Property changes
 * lead to ShowTrial, which updates visibility and ladder on each run, but requests the tier's
 * reward and the recovery price only for a new state object. The answers arrive later and go into
 * `_reward`, which the ladder observes, or into the data of the recover button; each kind has its
 * own latest-request guard, so an answer for an older state is dropped. Bind creates the buttons
 * and clears `_shown` before it subscribes, since ShowTrial uses both.
 */
#include "screens/trials/TrialsScreen.h"

#include "economy/brokerage/SimpleBrokerage.h"
#include "economy/inventory/InventoryManager.h"
#include "missions/state/MissionManager.h"
#include "screens/brokerage/BrokerageScreen.h"
#include "screens/trials/TrialCard.h"
#include "screens/trials/TrialDetails.h"
#include "ui/core/messages/TrialMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/PendingFightTransactions.h"
#include "ui/core/strings/TrialsStrings.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/frontstage/TrovBackgroundType.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"
#include "ui/widgets/brokerage/StandardResourceCostButton.h"
#include "ui/widgets/menus/FetchedContent.h"
#include "ui/widgets/texts/LineHeightLabel.h"

namespace ui {

using modes::TrialsManager;
using trov::services::trials::game::v1::PreviewPointsResponse;

static constexpr const char* Ember = "trials/recovery/base";

// Follow comes first, as it may already supply the name that the header takes; an empty name gives
// the general title.
TrialsScreenData::TrialsScreenData(std::string trialId)
    : Trial(std::make_shared<TrialCardData>(std::move(trialId))) {
    Trial->Follow();
    BgType = TrovBackgroundType::TRIALS_DIFFICULTY_1;
    HeaderTitle = Trial->Name().empty() ? std::string(TrialsStrings::Title) : Trial->Name();
    HeaderData =
        std::make_shared<TrovHeaderData>(TrovHeaderState::SHOW_BACK, ResourceBarState::Hidden);
}

void TrialsScreen::Bind() {
    MustQ<TrialDetails>(*this).SetDataSource(Data()->Trial);
    MustQ(*this, "trials-screen__rank").SetDataSource(Data()->Trial);
    MustQFromInstance<OutlinedLabel>(*this, "trials-screen__out-of-runs-title")
        .SetText(TrialsStrings::NoRunsLeft);
    WriteText(*this, "trials-screen__out-of-runs-body", TrialsStrings::OutOfRunsBody);
    _cashOut = MustQFromInstance<StandardButton>(*this, "trials-screen__cash-out")
                   .SetUp(
                       StandardButtonStyle::Secondary, TrialsStrings::CashOut,
                       [this] { OnCashOutPressed(); }, StandardButtonSize::Large);
    _recover = std::make_shared<StandardResourceCostButtonData>();
    _recover->SetLabelText(TrialsStrings::Recover);
    _recover->SetSize(StandardButtonSize::Large);
    _recover->SetResourceDisplayStyle(BrokerageResourceDisplayStyle::XofY);
    _recover->OnClick = [this] { OnRecoverPressed(); };
    MustQFromInstance<StandardResourceCostButton>(*this, "trials-screen__recover")
        .SetDataSource(_recover);
    SetUpRanks(*this, "trials-screen__leaderboard-button", Data()->Trial,
               Text{"ID_SCREENS_TRIALS_BASE_RANKS"});
    MustQFromInstance<TrialLadder>(*this, "trials-screen__ladder").OnNodeClicked = [this](int32_t) {
        OnFightPressed();
    };

    if (auto* const trials = GameUIManager::ManagerOfType<TrialsManager>()) {
        MustQ<FetchedContent>(*this, "trials-screen__ladder")
            .Fetch([trials, id = Trial().TrialId] { return trials->KnownTrialState(id); },
                   [](const TrialCardData::StatePtr& state) { return state != nullptr; });
    }

    // The elements are new, so even a state that was shown before must load its reward and cost
    // again.
    _shown = nullptr;
    _refresh = Schedule([this](auto) { ShowTrial(); });
    Subs.Add(Data()->Trial->OnPropertyChanged([this](auto&, auto) { Refresh(); }));
    Data()->Trial->FetchRank();
    FollowPlayer();
}

void TrialsScreen::FollowPlayer() {
    if (const auto* const inventory = GameUIManager::ManagerOfType<economy::InventoryManager>()) {
        // Follows the item and, through the switch, the changes of whichever item is current. A
        // player without the item yields a constant null instead, so the cost is still shown again
        // when the item disappears.
        Subs.Add(inventory->ObserveItem(Ember)
                     .SelectSwitch([](const economy::InventoryManager::ItemPtr& item) {
                         return item ? item->Changed() : base::Constant(item);
                     })
                     .ObserveOnMainThread()
                     .Subscribe([this](const auto&) { ShowRecoverCost(); }));
    }
    // Cashing out shows the milestones that it has reached. Remove them from the queue, so that
    // they aren't shown again elsewhere.
    Subs.Add(GameUIManager::Instance()
                 .Store
                 .Select([trial = Data()->Trial](const RootState& state) {
                     const auto& pending = state.PendingMilestoneRewards;
                     const auto own = std::ranges::find(pending, trial->LeaderboardId(),
                                                        &pursuits::MilestoneReached::LeaderboardId);
                     return own == pending.end() ? nullptr : *own;
                 })
                 .WhereNotNull()
                 .ObserveOnMainThread()
                 .Subscribe([](const auto& own) {
                     GameUIManager::Instance().Store.Dispatch(
                         DequeueMilestoneReward(own->LeaderboardId));
                 }));
    _rewards = PendingFightTransactions::Consume(
        TrialsManager::TierClearExtractName, [](const PendingFightTransaction& pending) {
            const auto data = std::make_shared<BrokerageData>(pending.Transaction);
            data->Title = TrialsStrings::TierClearBonus;
            BrokerageScreen::ShowIfPresentable(data);
        });
}

// Null without a manager, without a config or with a config that names no mission. The functions
// of TrialsFightLock accept that.
missions::MissionPtr TrialsScreen::Mission() const {
    const auto* const missions = GameUIManager::ManagerOfType<missions::MissionManager>();
    const std::string id = Trial().Trial() ? Trial().Trial()->mission_id() : "";
    return missions && !id.empty() ? missions->GetMission(id) : nullptr;
}

void TrialsScreen::ShowTrial() {
    const TrialCardData& trial = Trial();
    const bool isOutOfRuns = trial.Status() == TrialCardStatus::OutOfRuns;
    // A loss in a trial that can only be viewed doesn't count here, so neither the recover button
    // nor its text appears once the trial is no longer live.
    const bool isLost = trial.Status() == TrialCardStatus::LossPending && !trial.IsReadOnly();
    EnableClass("trials-screen--out-of-runs", isOutOfRuns);
    EnableClass("trials-screen--read-only", trial.IsReadOnly());
    ShowTimer(*this, "trials-screen__timer", trial);
    SetVisible(Q("trials-screen__rank-container"), !trial.LeaderboardId().empty());
    SetVisible(Q("trials-screen__details-separator"), isLost);
    SetVisible(Q("trials-screen__ladder"), !isOutOfRuns);
    _cashOut->SetIsVisible(!isOutOfRuns);
    _cashOut->SetIsEnabled(trial.CanCashOut());
    _recover->SetIsVisible(isLost);
    WriteText(*this, "trials-screen__loss",
              isLost ? std::string(Text{"ID_SCREENS_TRIALS_BASE_HOW_RECOVER"}) : "");
    ShowLadder();
    FetchNewRuns();
    // States are compared by pointer. What stands above also depends on status, availability and
    // config and must run each time; what follows sends requests and would repeat them without
    // need.
    if (trial.State() == _shown) return;
    _shown = trial.State();
    ShowTierReward();
    ShowRecoverCost();
}

// Fetches the run again if the config object has been replaced. The first config is just
// remembered: `seen` is null then. With config A seen and B set, one request is sent, and the next
// call finds B in both places. A failed request is ignored.
void TrialsScreen::FetchNewRuns() {
    TrialCardData& trial = *Data()->Trial;
    const auto seen = std::exchange(trial.SeenTrial, trial.Trial());
    auto* const trials = GameUIManager::ManagerOfType<TrialsManager>();
    if (!trials || !seen || seen == trial.Trial()) return;
    base::FireAndForget(trials->GetTrialState(trial.TrialId), [](const std::exception_ptr&) {});
}

void TrialsScreen::ShowLadder() {
    const TrialCardData& trial = Trial();
    if (!trial.State()) return;
    const TrialLadder::TierInfo* tier = nullptr;
    if (trial.Trial() && !trial.Trial()->tiers().empty()) {
        const int last = trial.Trial()->tiers_size() - 1;
        // The index is forced into the tiers of the config: with 3 tiers, 5 becomes 2 and -1
        // becomes 0. Without tiers, `tier` stays null, which SetFights accepts.
        tier = &trial.Trial()->tiers(std::clamp(trial.State()->tier_index(), 0, last));
    }
    _reward->SetPointsIconAddressable(trial.PointsIcon());
    auto& ladder = MustQFromInstance<TrialLadder>(*this, "trials-screen__ladder");
    // A tier without a clear node gets no reward slot at all, rather than an empty one.
    ladder.SetFights(tier, *trial.State(),
                     tier && !tier->clear_node_id().empty() ? _reward : nullptr);
    ladder.SetNodesInteractive(!trial.IsReadOnly() &&
                               trial.Status() != TrialCardStatus::LossPending);
}

// Two requests fill the same reward: the preview sets the points, and GetTierClearRewards the
// items. They can finish in any order, as each writes other properties and the ladder shows the
// slot as soon as one has something.
void TrialsScreen::ShowTierReward() {
    auto* const trials = GameUIManager::ManagerOfType<TrialsManager>();
    if (!trials || !_shown || !Trial().Trial()) return;
    TrialsPreviewPointsMessage message;
    message.TrialId = Trial().TrialId;
    message.OnPreview = WhileLatest(*this, _points, [this](const PreviewPointsResponse& points) {
        _reward->SetClearPoints(points.tier_clear_points());
    });
    GameUIManager::SendUIMessage(std::move(message));

    using Rewards = std::optional<missions::NodeFirstTimeRewards>;
    base::FireAndForget<Rewards>(
        trials->GetTierClearRewards(Trial().Trial()->id(), _shown->tier_index()),
        [](const std::exception_ptr&) {},
        WhileLatest(*this, _tierRewards, [this](const Rewards& rewards) {
            // No rewards become a null list and a count of 0, which also clears what an earlier
            // tier had set. One entry sets HasRewards alone, two set HasSeveral as well.
            const auto list = rewards ? rewards->ImmediateRewards : nullptr;
            _reward->Rewards->SetBrokerageList(list);
            const size_t count = list ? list->BrokerageEntries().size() : 0;
            _reward->SetHasRewards(count > 0);
            _reward->SetHasSeveral(count > 1);
            _reward->SetIsClaimed(rewards && rewards->ImmediateRewardsClaimed);
        }));
}

void TrialsScreen::ShowRecoverCost() {
    const int64_t cost = _shown && _shown->loss_pending() ? _shown->recover_cost() : 0;
    // Drop and the reset come before the early return. Otherwise an answer for an earlier loss
    // could still put a price on the button after that loss has been settled.
    _cost.Drop();
    _recover->SetRequirementCardData(nullptr);
    if (cost <= 0) return;
    const auto price = std::make_shared<economy::SimpleBrokerageList>(
        std::vector<economy::BrokerageEntryPtr>{std::make_shared<economy::SimpleBrokerageEntry>(
            "itm", Ember, static_cast<double>(cost))});
    BrokerageCardDataManager::Instance().ConvertToBrokerageItemCardData(
        price,
        WhileLatest(*this, _cost,
                    [this](const BrokerageItemCards& cards) {
                        // The list has a single entry, so the first card is the price; without
                        // cards the requirement stays null.
                        if (!cards.empty()) _recover->SetRequirementCardData(cards.front());
                    }),
        BrokerageCardOrigin::Unknown, {}, true);
}

}  // namespace ui
