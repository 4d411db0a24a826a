/*
 * Combines a mission's fixed definition with what the server and the objectives report about the
 * player. Handlers for server messages first check that the message is for this mission, then
 * stage a changed copy of the state, which observers get with `Publish`. `OnResults` derives the
 * lock and the missing prerequisite missions from the requirements, and so it has to run after any
 * change to their results. When the definition is replaced, a new object is built and
 * `CarryOverFrom` feeds it the old results through the same paths.
 */
#include "missions/campaigns/MissionWithState.h"

#include <algorithm>
#include <map>

#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "base/ObservableExtensions.h"
#include "missions/assets/campaigns/client/campaigns.pb.h"
#include "missions/services/campaigns/game/v1/campaigns.pb.h"
#include "missions/services/missions/game/v1/events.pb.h"
#include "zek/assets/objectives/common/objectives.pb.h"

namespace missions::campaigns {

MissionWithState::MissionWithState(const MissionRequirementKinds& kinds,
                                   std::shared_ptr<const MissionDetails> asset)
    : Asset(std::move(asset)) {
    const auto& requirements = Asset->requirements();
    for (const auto& data : requirements.requirement_data()) {
        // The pointer refers to a part of the definition but shares ownership of all of it, so
        // nothing is copied and the data lives as long as the requirement.
        _requirements.push_back(kinds.CreateSpecificMissionRequirement({Asset, &data}));
    }
    MissionRequirementsWithState::PresentablePtr presentable;
    if (requirements.has_presentable()) presentable = {Asset, &requirements.presentable()};
    _requirementSet = std::make_shared<const MissionRequirementsWithState>(
        std::vector<MissionRequirementsWithState::Requirement>(_requirements.begin(),
                                                               _requirements.end()),
        std::move(presentable));
    // Must come before `OnResults`, which leaves the lock alone while results are missing. Until
    // then the definition alone decides.
    Change([this](State& state) { state.IsLocked = Asset->locked(); });
    OnResults();
    Publish();
}

const std::string& MissionWithState::MissionID() const { return Asset->mission_i_d(); }
std::string MissionWithState::Title() const { return Asset->title().translated(); }
std::string MissionWithState::Subtitle() const { return Asset->subtitle().translated(); }
std::string MissionWithState::Description() const { return Asset->description().translated(); }
std::string MissionWithState::Info() const { return Asset->info().translated(); }
std::string MissionWithState::MissionDifficultyID() const { return Asset->mission_difficulty(); }
std::string MissionWithState::Icon() const { return Asset->icon(); }
std::string MissionWithState::MapCallToAction() const { return Asset->map_call_to_action().url(); }
std::string MissionWithState::TeamSelectCallToAction() const {
    return Asset->team_select_call_to_action().url();
}

MissionWithState::ImagePtr MissionWithState::Image() const {
    // Shares ownership of the whole definition, so the image stays valid even if the mission is
    // destroyed.
    return Asset->has_image() ? ImagePtr(Asset, &Asset->image()) : nullptr;
}

// Unknown codes give no type. The alias is needed because `MissionType` alone means this method
// inside the class.
std::optional<MissionType> MissionWithState::MissionType() const {
    using Type = campaigns::MissionType;
    static const std::map<std::string, Type> types = {{"campaign", Type::Campaign},
                                                      {"character", Type::Character},
                                                      {"grindable", Type::Grindable},
                                                      {"event", Type::Event},
                                                      {"interlude", Type::Interlude}};
    const auto found = types.find(Asset->mission_type());
    return found == types.end() ? std::nullopt : std::optional(found->second);
}

base::Observable<std::shared_ptr<const MissionWithState>> MissionWithState::Changed() const {
    return base::ObserveChanges(shared_from_this(), _state.AsObservable());
}

// Starts from the latest staged state, so several changes before one `Publish` add up.
template <class F>
void MissionWithState::Change(F change) {
    State state = *_state;
    change(state);
    _state.Set(std::move(state));
}

void MissionWithState::Publish() const {
    // Requirements go first, so that they are up to date when observers of the mission's state
    // react.
    for (const auto& requirement : _requirements) requirement->Publish();
    _state.Publish();
}

// The flag follows the latest status, so a count of 0 also resets it.
void MissionWithState::OnMissionStatus(const services::campaigns::game::v1::MissionStatus& status) {
    if (status.mission_id() != MissionID()) {
        throw base::InvalidOperationError("Received status for mission " + status.mission_id() +
                                          ", but this is mission " + MissionID());
    }
    Change([&](State& state) { state.HasEverBeenCompleted = status.successful_completions() > 0; });
}

void MissionWithState::OnMissionCompletionHistorical(
    const services::missions::game::v1::MissionCompletionHistoricalEvent& notification) {
    if (notification.mission_id() != MissionID()) {
        throw base::InvalidOperationError("Received completion for mission " +
                                          notification.mission_id() + ", but this is mission " +
                                          MissionID());
    }
    const auto& encounters = notification.completed_encounters();
    // Replaces the previous encounters instead of adding to them.
    OnCompletedEncounters({encounters.begin(), encounters.end()});
}

// Only encounters in the definition count towards the progress, but all are stored, so that
// `CarryOverFrom` can count them again under a new definition. If the definition has 4 encounters
// and the player has completed 2 of them plus one that it doesn't contain, the progress is 0.5.
void MissionWithState::OnCompletedEncounters(Ids encounters) {
    const std::set<std::string> all(Asset->encounters().begin(), Asset->encounters().end());
    const auto completed =
        std::ranges::count_if(encounters, [&all](const auto& id) { return all.contains(id); });
    Change([&](State& state) {
        // A mission without encounters stays at 0, which avoids dividing by zero.
        state.Progress =
            all.empty() ? 0 : static_cast<float>(completed) / static_cast<float>(all.size());
        state.CompletedEncounters = std::move(encounters);
    });
}

void MissionWithState::OnMissionRequirementEvaluation(
    const services::missions::game::v1::MissionRequirementsEvaluationResponse& response) {
    if (response.mission_i_d() != MissionID()) {
        throw base::InvalidOperationError("Received evaluation for mission " +
                                          response.mission_i_d() + ", but this is mission " +
                                          MissionID());
    }
    // Results are matched to requirements by index, so the number and the type codes must agree.
    // All checks come before the first change, so a bad response leaves the requirements
    // untouched.
    if (std::ssize(_requirements) != response.results_size()) {
        throw base::InvalidOperationError(
            "Mismatch between requirement count and evaluation results.");
    }
    for (int i = 0; i < response.results_size(); ++i) {
        const auto& expected = _requirements[i]->RequirementType();
        if (response.results(i).requirement_type() != expected) {
            throw base::InvalidOperationError(base::CompositeFormat(
                "Requirement type mismatch at index {0}: expected {1}, got {2}", i, expected,
                response.results(i).requirement_type()));
        }
    }
    for (int i = 0; i < response.results_size(); ++i) {
        _requirements[i]->OnEvaluationResult(
            std::make_shared<const MissionRequirementWithState::Result>(response.results(i)));
    }
    // Every requirement now has a result that was made for this definition.
    _hasOldResults = false;
    OnResults();
}

// Recounts everything from scratch. With 3 requirements, 2 of them evaluated and 1 met, the lock
// stays as it was. If the third is then met, 3 are evaluated and 2 met, and the mission is locked.
void MissionWithState::OnResults() {
    _counts = {static_cast<int>(_requirements.size())};
    std::optional<Ids> missing;
    bool areAllDetailed = true;
    for (const auto& requirement : _requirements) {
        _counts.Evaluated += requirement->IsEvaluated();
        // `IsEvaluated` has to be tested too, because `IsSatisfied` is also true without a result.
        _counts.Satisfied += requirement->IsEvaluated() && requirement->IsSatisfied();
        const auto* const progress =
            dynamic_cast<const MissionProgressRequirement*>(requirement.get());
        if (!progress) continue;
        // From here on, an empty list means that no mission is missing, while no list means that
        // there are no progress requirements.
        if (!missing) missing.emplace();
        areAllDetailed &= progress->EvaluationResultDetails() != nullptr;
        for (const std::string& id : progress->MissingMissions()) {
            // Several requirements may name the same mission; the first mention sets its place.
            if (std::ranges::find(*missing, id) == missing->end()) missing->push_back(id);
        }
    }
    Change([&](State& state) {
        // Holds at once for a mission without requirements, whose lock is then the definition's.
        if (_counts.Evaluated == _counts.All) {
            state.IsLocked = Asset->locked() || _counts.Satisfied < _counts.All;
        }
        // An incomplete list would look final, so the previous one stays until all progress
        // requirements have details.
        if (missing && areAllDetailed) state.PrereqMissions = *std::move(missing);
    });
}

void MissionWithState::OnObjectives(ObjectiveList missionObjectives) {
    campaigns::MissionObjectiveCompletionInfo info;
    for (const auto& objective : missionObjectives) {
        // Objectives without a definition or a type remain in the list but aren't counted. Of 5
        // objectives, one of them without a type and 2 of the others fulfilled, 2 of 4 are
        // completed.
        if (!objective->Asset() || objective->Asset()->objective_type().empty()) continue;
        ++info.NumObjectivesThatContributeToProgress;
        info.NumCompletedObjectives += objective->IsFulfilled();
    }
    // The two calls read the current state. Comparing the list isn't enough, since an objective in
    // it may have been fulfilled in the meantime.
    if (info == MissionObjectiveCompletionInfo() && missionObjectives == MissionObjectives()) {
        return;
    }
    Change([&](State& state) {
        state.MissionObjectives = std::move(missionObjectives);
        state.MissionObjectiveCompletionInfo = info;
    });
}

// Call this on the new mission, then publish it. The completion flag and the objectives aren't
// taken over here; they come from `OnMissionStatus` and `OnObjectives`.
void MissionWithState::CarryOverFrom(const MissionWithState& previous) {
    const auto& before = previous._requirements;
    // Requirements are paired by index, so nothing is taken over if their number differs. If types
    // A, B become A, C, only A's result is kept, and the lock stays as the definition has it
    // because C has no result.
    if (before.size() == _requirements.size()) {
        for (size_t i = 0; i < before.size(); ++i) {
            if (before[i]->IsEvaluated() &&
                before[i]->RequirementType() == _requirements[i]->RequirementType()) {
                _requirements[i]->OnEvaluationResult(before[i]->EvaluationResult());
                // Marks results that were made for different requirement data. The mark is passed
                // on through further replacements until a new evaluation arrives.
                _hasOldResults |= previous._hasOldResults ||
                                  !base::Equal(before[i]->Asset, _requirements[i]->Asset);
            }
        }
        OnResults();
    }
    if (const auto& encounters = previous.CompletedEncountersAcrossAllCompletions()) {
        // Works out the progress again, as the new definition may have other encounters.
        OnCompletedEncounters(*encounters);
    }
}

}  // namespace missions::campaigns
