/*
 * Binds a trial's data to the labels and icons of its run, and merges two sources for the
 * challenge box: the run's state, which names an objective and carries a bonus, and the list of
 * objectives observed through TrialsManager. Either source can change on its own, so a change of
 * state or status, a new list and progress on one objective all lead to ShowChallenge, which reads
 * everything afresh. OnDataSourceChanged starts the observation of the list, and OnDetach ends it
 * along with the subscriptions to single objectives.
 */
#include "screens/trials/TrialDetails.h"

#include <algorithm>
#include <cmath>

#include "trov/services/trials/game/v1/trials.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/TrialsFormat.h"
#include "ui/core/strings/TrialsStrings.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/LocalizedLabel.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/texts/LineHeightLabel.h"
#include "zek/assets/objectives/common/objectives.pb.h"

namespace ui {

using economy::objectives::ObjectivePtr;
using economy::objectives::ObjectiveWithState;

void TrialDetails::Bind() {
    for (const auto& [name, text] :
         {std::pair("trials-screen__points-label", TrialsStrings::Points),
          {"trials-screen__streak-label", TrialsStrings::Streak},
          {"trials-screen__challenge-heading", TrialsStrings::Challenge}}) {
        MustQ<LocalizedLabel>(*this, name).SetLocalizationKey(text);
    }
    auto& tier = MustQFromInstance<OutlinedLabel>(*this, "trials-screen__tier-label");
    RegisterPropertyChangeCallback("TierText",
                                   [&tier](TrialCardData& data) { tier.SetText(data.TierText()); });
    RegisterPropertyChangeCallback("PointsText",
                                   [this](TrialCardData& data) { CountPoints(data); });
    RegisterPropertyChangeCallback("PointsIcon", [this](TrialCardData& data) {
        for (const char* const icon :
             {"trials-screen__points-icon", "trials-screen__challenge-bonus-points-icon"}) {
            MustQ<AsyncImage>(*this, icon).SetImageKey(data.PointsIcon());
        }
    });
    RegisterPropertyChangeCallback("HasRunLimit", [this](TrialCardData& data) {
        SetVisible(Q("trials-screen__runs-left"), data.HasRunLimit());
    });
    RegisterPropertyChangeCallback("IsBestRunScoring", [this](TrialCardData& data) {
        ShowText(*this, "trials-screen__best-run",
                 data.IsBestRunScoring() ? std::string(TrialsStrings::BestRunScoring) : "");
    });
    for (const char* const property : {"State", "Status"}) {
        RegisterPropertyChangeCallback(property, [this] { ShowChallenge(); });
    }
}

bool TrialDetails::OnDataSourceChanged(TrialCardData* data) {
    // Ended before the null check, so that without data, or without a manager below, no list of
    // the previous trial can still arrive.
    _objectiveList.End();
    if (!data) return false;
    MustQFromInstance<TrialMilestoneBar>(*this, "trials-screen__milestone")
        .SetDataSource(data->MilestoneBar);
    if (const auto* const trials = GameUIManager::ManagerOfType<modes::TrialsManager>()) {
        _objectiveList = trials->ChallengeObjectivesAsObservable(data->TrialId)
                             .Subscribe([this](const auto& all) { FollowChallenge(all); });
    }
    return true;
}

void TrialDetails::OnDetach() {
    _objectiveList.End();
    _progress.Clear();
}

// Shows the new points at once, or counts up to them if they have grown since they were last
// shown. The last value is kept in the data rather than in this element, so another element with
// the same data continues from it.
void TrialDetails::CountPoints(TrialCardData& trial) {
    auto& label = MustQFromInstance<OutlinedLabel>(*this, "trials-screen__points");
    const int64_t points = trial.State() ? trial.State()->at_risk() : 0;
    const int64_t seen = std::exchange(trial.SeenPoints, points);
    // A count that is still running would overwrite the text set below.
    _counting.End();
    label.SetText(trial.PointsText());
    if (points <= seen) return;
    // With 100 points seen and 250 now, `more` is 150, so a share of 0.5 shows 175. Equal or fewer
    // points have returned above and aren't animated.
    const auto show = [&label, seen, more = points - seen](float share) {
        label.SetText(TrialsFormat::Points(seen + std::llround(share * more)));
    };
    _counting.Begin()->Insert(
        0, MarbolenTween::FloatUpdate(0, 1, 0.6f, engine::Ease::OutQuad, 0, show));
}

void TrialDetails::FollowChallenge(const std::vector<ObjectivePtr>& objectives) {
    _objectives = objectives;
    // The old subscriptions go first; an objective that is in both lists would otherwise call
    // ShowChallenge twice for each change.
    _progress.Clear();
    for (const ObjectivePtr& objective : _objectives) {
        _progress.Add(objective->Changed().Subscribe([this] { ShowChallenge(); }));
    }
    ShowChallenge();
}

void TrialDetails::ShowChallenge() {
    const TrialCardData* const trial = DataSourceOfType();
    if (!trial) return;
    const auto state = trial->State();
    const std::string key = state ? state->challenge().objective_key() : "";
    // Without a key the first objective is taken, and an empty list gives end() here too. A key
    // that isn't in the list also gives end(), which hides the box.
    const auto found = key.empty() ? _objectives.begin()
                                   : std::ranges::find(_objectives, key, &ObjectiveWithState::ID);
    const bool isOutOfRuns = trial->Status() == TrialCardStatus::OutOfRuns;
    Element& box = MustQ(*this, "trials-screen__challenge");
    SetVisible(&box, found != _objectives.end() && !isOutOfRuns);
    if (found == _objectives.end()) return;

    const ObjectiveWithState& challenge = **found;
    const auto& described = challenge.Asset()->presentable().description_localized().translated();
    WriteText(box, "trials-screen__task", described.empty() ? challenge.Title() : described);
    // Progress is shown from two steps on: 3 of 5 gives both numbers joined by a slash, while a
    // challenge of one step gets an empty text.
    ShowText(box, "trials-screen__steps",
             challenge.NumSteps() < 2 ? ""
                                      : TrialsFormat::Points(challenge.CompletedSteps()) + " / " +
                                            TrialsFormat::Points(challenge.NumSteps()));
    box.EnableClass("trials-screen__challenge--complete", challenge.IsFulfilled());
    const int64_t bonus = state ? state->challenge().bonus_points() : 0;
    SetVisible(Q("trials-screen__challenge-bonus-box"), bonus > 0);
    WriteText(box, "trials-screen__bonus", TrialsFormat::SignedPoints(bonus));
}

}  // namespace ui
