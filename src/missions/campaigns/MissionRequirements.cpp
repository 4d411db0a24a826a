/*
 * Turns the server's evaluation results into answers about whether requirements are met and which
 * missions are still to be completed. A factory picks the class of a requirement by its type code.
 * Results then arrive through `OnEvaluationResult`, which drops those that change nothing and
 * stages the others until `Publish`. Before its first result a requirement counts as met when
 * asked directly, while its observables stay silent.
 */
#include "missions/campaigns/MissionRequirements.h"

#include <algorithm>
#include <set>

#include "base/ObservableExtensions.h"
#include "missions/services/missions/game/v1/mission.pb.h"

namespace missions::campaigns {

bool MissionRequirementWithState::IsSatisfied() const {
    return !IsEvaluated() || EvaluationResult()->satisfied();
}

base::Observable<MissionRequirementWithState::ResultPtr>
MissionRequirementWithState::EvaluationResultAsObservable() const {
    // Drops the null that stands for a missing result, so that subscribers can dereference what
    // they get.
    return _result.Observe(std::identity()).WhereNotNull();
}

base::Observable<bool> MissionRequirementWithState::IsSatisfiedAsObservable() const {
    return EvaluationResultAsObservable().Select(
        [](const ResultPtr& result) { return result->satisfied(); });
}

base::Observable<std::shared_ptr<const MissionRequirementWithState>>
MissionRequirementWithState::Changed() const {
    return base::ObserveChanges(shared_from_this(), EvaluationResultAsObservable());
}

// `result` must not be null. The comparison is virtual, so a subclass decides which differences
// matter.
void MissionRequirementWithState::OnEvaluationResult(ResultPtr result) {
    if (IsEvaluated() && IsEquivalentResult(*EvaluationResult(), *result)) return;
    _result.Set(std::move(result));
}

bool MissionRequirementWithState::IsEquivalentResult(const Result& current,
                                                     const Result& incoming) const {
    return base::Equal(current, incoming);
}

// The root is unused, but `MissionRequirementKinds` constructs every registered kind from a root
// and the data.
MissionProgressRequirement::MissionProgressRequirement(platform::Root&, DataPtr data)
    : WrappedMissionRequirement(std::move(data)) {}

MissionProgressRequirement::DetailsPtr MissionProgressRequirement::ResultDetails(
    const Result& result) {
    auto details = zek::assets::proto2any::common::TryUnpack<Details>(result.result_data());
    return details ? std::make_shared<const Details>(*std::move(details)) : nullptr;
}

std::vector<std::string> MissionProgressRequirement::PrerequisiteMissions() const {
    if (!MissionRequirementAsset) return {};
    const auto& ids = MissionRequirementAsset->completed_mission_ids();
    return {ids.begin(), ids.end()};
}

// With the definition's ids b, a and the progress a: 0, b: 2, c: 0, the candidates are b, a, c and
// the result is a, c.
std::vector<std::string> MissionProgressRequirement::MissingMissions() const {
    if (!_details) return {};
    const auto& progress = _details->prerequisite_mission_progress();
    // Use the definition's order first, since the order of the message's map is arbitrary.
    std::vector<std::string> ids = PrerequisiteMissions();
    std::set<std::string> others;
    for (const auto& [id, mission] : progress) others.insert(id);
    for (const auto& id : ids) others.erase(id);
    ids.insert(ids.end(), others.begin(), others.end());
    // A mission without a progress entry is left out as well, since nothing is known about it.
    std::erase_if(ids, [&progress](const std::string& id) {
        const auto mission = progress.find(id);
        return mission == progress.end() || mission->second.completion_count() > 0;
    });
    return ids;
}

void MissionProgressRequirement::OnEvaluationResult(ResultPtr result) {
    MissionRequirementWithState::OnEvaluationResult(std::move(result));
    // Reads the stored result because `result` has been moved from, and the base class may have
    // kept the previous one. A result without details leaves the old details in place.
    if (const DetailsPtr details = ResultDetails(*EvaluationResult())) _details = details;
}

// A completion count that goes from 1 to 2 makes no difference, but one that goes from 0 to 1
// does.
bool MissionProgressRequirement::IsEquivalentResult(const Result& current,
                                                    const Result& incoming) const {
    if (current.satisfied() != incoming.satisfied()) return false;
    const DetailsPtr before = ResultDetails(current), after = ResultDetails(incoming);
    // Without details on both sides there is nothing to compare selectively, so any difference
    // counts.
    if (!before || !after) return base::Equal(current, incoming);
    const auto& was = before->prerequisite_mission_progress();
    const auto& is = after->prerequisite_mission_progress();
    // The keys are unique, so equal sizes and finding each old id among the new ones prove that
    // both maps have the same missions.
    return was.size() == is.size() && std::ranges::all_of(was, [&is](const auto& mission) {
               const auto same = is.find(mission.first);
               return same != is.end() &&
                      (same->second.completion_count() == 0) ==
                          (mission.second.completion_count() == 0) &&
                      same->second.current_progress_state() ==
                          mission.second.current_progress_state();
           });
}

bool MissionRequirementsWithState::IsSatisfied() const {
    const auto isSatisfied = [](const Requirement& each) { return each->IsSatisfied(); };
    // The empty list needs its own test, as `any_of` returns false for it. With or logic, a single
    // requirement without a result is enough to satisfy the set.
    return Requirements.empty() || (_useOrLogic ? std::ranges::any_of(Requirements, isSatisfied)
                                                : std::ranges::all_of(Requirements, isSatisfied));
}

base::Observable<bool> MissionRequirementsWithState::IsSatisfiedAsObservable() const {
    // Agrees with `IsSatisfied`; with or logic, the count below would give false here (0 > 0).
    if (Requirements.empty()) return base::Return(true);
    std::vector<base::Observable<bool>> each;
    for (const auto& requirement : Requirements) {
        each.push_back(requirement->IsSatisfiedAsObservable());
    }
    return base::CombineLatest(each).Select([useOrLogic = _useOrLogic](const auto& satisfied) {
        const auto count = std::ranges::count(satisfied, true);
        return useOrLogic ? count > 0 : count == std::ssize(satisfied);
    });
}

// The registered factories capture `this`, so this object must stay in place for as long as they
// are used.
MissionRequirementKinds::MissionRequirementKinds(platform::Root& root) : _root(root) {
    AddSpecificMissionRequirementProvider<MissionProgressRequirement>(
        MissionProgressRequirement::TypeName);
}

MissionRequirementKinds::RequirementPtr MissionRequirementKinds::CreateSpecificMissionRequirement(
    DataPtr data) const {
    const auto kind = _kinds.find(data->type());
    if (kind != _kinds.end()) return kind->second(std::move(data));
    // The fallback keeps one requirement per definition entry, which matters because a mission
    // matches results to its requirements by index.
    return std::make_shared<MissionRequirementWithState>(std::move(data));
}

}  // namespace missions::campaigns
