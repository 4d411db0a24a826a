/*
 * Shows a trial as a card and provides the timer and leaderboard button as functions that take any
 * parent element. Binding registers callbacks for properties of the card's data, so that a change
 * touches just the parts that depend on it. The enter button depends on both the run's status and
 * the availability, which is why `ShowWindow` ends by calling `ShowStatus`.
 */
#include "screens/trials/TrialCard.h"

#include "screens/leaderboards/LeaderboardsScreen.h"
#include "screens/trials/TrialsScreen.h"
#include "ui/core/strings/TrialsStrings.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/texts/LineHeightLabel.h"
#include "ui/widgets/texts/TimerLabel.h"

namespace ui {

namespace {

const std::map<TrialCardStatus, std::string> StatusToClass = {
    {TrialCardStatus::Ready, "trial-card--ready"},
    {TrialCardStatus::InProgress, "trial-card--in-progress"},
    {TrialCardStatus::LossPending, "trial-card--loss-pending"},
    {TrialCardStatus::OutOfRuns, "trial-card--out-of-runs"}};
const std::map<AvailabilityState, std::string> AvailabilityToClass = {
    {AvailabilityState::Upcoming, "availability--upcoming"},
    {AvailabilityState::Live, "availability--live"},
    {AvailabilityState::Ended, "availability--ended"}};

}  // namespace

// Without a label for the window the timer is hidden and its former data is left alone.
void ShowTimer(toolkit::Element& parent, const char* timer, const TrialCardData& trial) {
    auto& label = MustQFromInstance<TimerLabel>(parent, timer);
    const auto shown = AvailabilityLabels::ForWindow(trial.Window(), trial.Availability());
    SetVisible(&label, shown.has_value());
    if (shown) label.SetTimerData(*shown);
}

// The click handler shares ownership of the trial's data and reads the leaderboard's id when
// tapped, so it uses the id that is current then.
void SetUpRanks(toolkit::Element& parent, const char* button, const TrialCardDataPtr& trial,
                const std::string& label) {
    MustQFromInstance<StandardButton>(parent, button)
        .SetUp(StandardButtonStyle::Tertiary, label,
               [trial] {
                   ScreenManager::Instance()->ShowScreen<LeaderboardsScreen>(
                       std::make_shared<LeaderboardsScreenData>(trial->LeaderboardId()));
               })
        ->SetIcon("icon_leaderboards");
}

void TrialCard::Bind() {
    // Has to be set before the callbacks are registered, because `ShowStatus` uses `_enter`
    // without a check.
    _enter = MustQFromInstance<StandardButton>(*this, "trial-card__button")
                 .SetUp(
                     StandardButtonStyle::Secondary, TrialsStrings::EnterTrial, [this] { Enter(); },
                     StandardButtonSize::Medium);
    auto& title = MustQFromInstance<OutlinedLabel>(*this, "trial-card__title");
    RegisterPropertyChangeCallback("Name",
                                   [&title](TrialCardData& data) { title.SetText(data.Name()); });
    RegisterPropertyChangeCallback("Icon", [this](TrialCardData& data) {
        MustQ<AsyncImage>(*this, "trial-card__background").SetImageKey(data.Icon());
    });
    RegisterPropertyChangeCallback("Status", [this](TrialCardData& data) { ShowStatus(data); });
    RegisterPropertyChangeCallback("Trial", [this](TrialCardData& data) {
        MustQFromInstance<TrialMilestoneBar>(*this, "trial-card__milestone")
            .SetDataSource(data.MilestoneBar);
        // Rank, milestones and the button to the leaderboard make sense only with a leaderboard,
        // so they appear and vanish together.
        const bool hasScores = !data.LeaderboardId().empty();
        // `shared_from_this` requires that the data is owned by a shared pointer; it throws
        // otherwise.
        SetUpRanks(*this, "trial-card__leaderboard-button", data.shared_from_this());
        SetVisible(Q("trial-card__leaderboard-button"), hasScores);
        SetVisible(Q("trial-card__milestone"), hasScores);
        SetVisible(Q("trial-card__rank"), hasScores);
        // Another trial may have other dates while its availability stays the same, and then the
        // "Availability" callback alone would not refresh the timer.
        ShowWindow(data);
    });
    RegisterPropertyChangeCallback("Availability",
                                   [this](TrialCardData& data) { ShowWindow(data); });
    RegisterPropertyChangeCallback("IsClosingSoon", [this](TrialCardData& data) {
        EnableClass("trial-card--closing-soon", data.IsClosingSoon());
    });
    RegisterPropertyChangeCallback("HasRunLimit", [this](TrialCardData& data) {
        SetVisible(Q("trial-card__runs-left"), data.HasRunLimit());
    });
    RegisterPropertyChangeCallback("IsBestRunScoring", [this](TrialCardData& data) {
        SetVisible(Q("trial-card__best-run"), data.IsBestRunScoring());
    });
}

void TrialCard::ShowStatus(const TrialCardData& data) {
    SwapInClassList(*this, data.Status(), StatusToClass);
    const bool isOut = data.Status() == TrialCardStatus::OutOfRuns;
    // Covers a run in progress as well as one with a pending loss; both offer to continue.
    const bool isRunning = !isOut && data.Status() != TrialCardStatus::Ready;
    _enter->SetStyle(isRunning ? StandardButtonStyle::Primary : StandardButtonStyle::Secondary);
    _enter->SetLabelText(isOut       ? TrialsStrings::NoRunsLeft
                         : isRunning ? TrialsStrings::ContinueTrial
                                     : TrialsStrings::EnterTrial);
    // A read-only trial keeps the text for its status, but the button cannot be used.
    _enter->SetIsEnabled(!isOut && !data.IsReadOnly());
}

void TrialCard::ShowWindow(const TrialCardData& data) {
    SwapInClassList(*this, data.Availability(), AvailabilityToClass);
    EnableClass("trial-card--read-only", data.IsReadOnly());
    ShowTimer(*this, "trial-card__timer", data);
    // Whether the trial is read-only also decides if the button is enabled, so the status is shown
    // anew.
    ShowStatus(data);
}

void TrialCard::Enter() {
    if (const auto* const data = DataSourceOfType()) {
        ScreenManager::Instance()->ShowScreen<TrialsScreen>(
            std::make_shared<TrialsScreenData>(data->TrialId));
    }
}

}  // namespace ui
