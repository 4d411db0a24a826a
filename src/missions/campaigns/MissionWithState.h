#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "economy/objectives/ObjectiveWithState.h"
#include "missions/assets/campaigns/client/campaigns.fwd.h"
#include "missions/campaigns/MissionRequirements.h"
#include "missions/services/campaigns/game/v1/campaigns.fwd.h"
#include "missions/services/missions/game/v1/events.fwd.h"
#include "presentation/assets/images/client/parallax.fwd.h"

namespace missions::campaigns {

enum class MissionType : int32_t { Campaign, Character, Grindable, Event, Interlude };

/// How many objectives are complete, of those that count as progress.
struct MissionObjectiveCompletionInfo {
    int32_t NumCompletedObjectives = 0;
    int32_t NumObjectivesThatContributeToProgress = 0;

    bool operator==(const MissionObjectiveCompletionInfo&) const = default;
};

/// A mission as an entry of a book: how it is presented, whether the player can play it, and the
/// progress over all attempts. The current attempt is in `missions::MissionWithState`. A new
/// definition of the book creates new objects. Main thread.
class MissionWithState : public platform::IWithChanges<MissionWithState>,
                         public std::enable_shared_from_this<MissionWithState> {
public:
    using MissionDetails = assets::campaigns::client::MissionDetails;
    using ImagePtr = std::shared_ptr<const presentation::assets::images::client::ParallaxImage>;
    using Ids = std::vector<std::string>;
    using ObjectiveList = std::vector<economy::objectives::ObjectivePtr>;
    using RequirementPtr = std::shared_ptr<MissionRequirementWithState>;
    using RequirementsPtr = std::shared_ptr<const MissionRequirementsWithState>;

    MissionWithState(const MissionRequirementKinds& kinds,
                     std::shared_ptr<const MissionDetails> asset);

    const std::string& MissionID() const;
    // Empty if the text is missing.
    std::string Title() const;
    std::string Subtitle() const;
    std::string Description() const;
    std::string Info() const;
    std::optional<campaigns::MissionType> MissionType() const;
    std::string MissionDifficultyID() const;
    std::string Icon() const;
    ImagePtr Image() const;  ///< null if there is none
    // Links.
    std::string MapCallToAction() const;
    std::string TeamSelectCallToAction() const;
    /// A style class. Currently empty for all missions.
    std::string Badge() const { return ""; }

    /// True if the definition locks the mission or, once all requirements have a result, if any of
    /// them isn't met.
    bool IsLocked() const { return _state->IsLocked; }
    base::Observable<bool> IsLockedAsObservable() const { return Observe(&State::IsLocked); }
    /// The missions that the player must complete first.
    const Ids& PrereqMissions() const { return _state->PrereqMissions; }
    base::Observable<Ids> PrereqMissionsAsObservable() const {
        return Observe(&State::PrereqMissions);
    }
    /// The fraction of the mission's encounters that the player has ever completed, from 0 to 1.
    float Progress() const { return _state->Progress; }
    base::Observable<float> ProgressAsObservable() const { return Observe(&State::Progress); }
    bool HasEverBeenCompleted() const { return _state->HasEverBeenCompleted; }
    base::Observable<bool> HasEverBeenCompletedAsObservable() const {
        return Observe(&State::HasEverBeenCompleted);
    }
    /// Ids of encounters. Not set until the server has sent them.
    const std::optional<Ids>& CompletedEncountersAcrossAllCompletions() const {
        return _state->CompletedEncounters;
    }
    base::Observable<std::optional<Ids>> CompletedEncountersAcrossAllCompletionsAsObservable()
        const {
        return Observe(&State::CompletedEncounters);
    }
    /// The mission's objectives that the player sees.
    const ObjectiveList& MissionObjectives() const { return _state->MissionObjectives; }
    const campaigns::MissionObjectiveCompletionInfo& MissionObjectiveCompletionInfo() const {
        return _state->MissionObjectiveCompletionInfo;
    }
    base::Observable<campaigns::MissionObjectiveCompletionInfo>
    MissionObjectiveCompletionInfoAsObservable() const {
        return Observe(&State::MissionObjectiveCompletionInfo);
    }
    const RequirementsPtr& MissionRequirements() const { return _requirementSet; }
    base::Observable<RequirementsPtr> MissionRequirementsAsObservable() const {
        return base::Constant(_requirementSet);
    }
    base::Observable<std::shared_ptr<const MissionWithState>> Changed() const override;

    /// The number of requirements, and how many of them have a result and are met.
    struct RequirementCounts {
        int All = 0, Evaluated = 0, Satisfied = 0;
    };
    const RequirementCounts& Counts() const { return _counts; }
    /// True if a requirement has no result, or if its result is for an older definition.
    bool NeedsEvaluation() const { return _hasOldResults || _counts.Evaluated < _counts.All; }

    // Used by the book and the manager. Data of another mission is rejected with an
    // `InvalidOperationError`.
    void OnMissionStatus(const services::campaigns::game::v1::MissionStatus& status);
    void OnMissionCompletionHistorical(
        const services::missions::game::v1::MissionCompletionHistoricalEvent& notification);
    void OnMissionRequirementEvaluation(
        const services::missions::game::v1::MissionRequirementsEvaluationResponse& response);
    void OnObjectives(ObjectiveList missionObjectives);
    /// Takes over the data of the object that this one replaces.
    void CarryOverFrom(const MissionWithState& previous);
    void Publish() const;

    const std::shared_ptr<const MissionDetails> Asset;

private:
    struct State {
        bool IsLocked = false;
        bool HasEverBeenCompleted = false;
        float Progress = 0;
        Ids PrereqMissions;
        std::optional<Ids> CompletedEncounters;
        ObjectiveList MissionObjectives;
        campaigns::MissionObjectiveCompletionInfo MissionObjectiveCompletionInfo;
    };
    template <class T>
    base::Observable<T> Observe(T State::*value) const {
        return _state.Observe(value).DistinctUntilChanged();
    }
    template <class F>
    void Change(F change);
    void OnCompletedEncounters(Ids encounters);
    void OnResults();

    std::vector<RequirementPtr> _requirements;
    RequirementsPtr _requirementSet;
    RequirementCounts _counts;
    bool _hasOldResults = false;
    platform::Staged<State> _state;
};

using MissionPtr = std::shared_ptr<const MissionWithState>;

}  // namespace missions::campaigns
