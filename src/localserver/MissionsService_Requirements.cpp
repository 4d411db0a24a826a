/*
 * Decides whether a player meets the requirements of missions. A mission's result combines those
 * of its single requirements, and all of them must be satisfied. The three requests ask about one
 * mission, one requirement or a list of missions; for the list, the details go out as pushed
 * events and the reply only has the summary. An entitlement can override the outcome, but the
 * details are still filled in for the client.
 */
#include <algorithm>

#include "localserver/AssetsService.h"
#include "localserver/EntitlementsService.h"
#include "localserver/MissionMessages.h"
#include "localserver/MissionsService.h"
#include "localserver/Server.h"
#include "missions/assets/campaigns/client/campaigns.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/assets/missions/common/requirements/requirements.pb.h"
#include "missions/services/missions/game/v1/events.pb.h"
#include "missions/services/missions/game/v1/mission.methods.h"

namespace localserver {

using missions::assets::campaigns::client::Book;
using missions::assets::missions::common::MissionRequirements;
using namespace missions::assets::missions::common::requirements;
using namespace missions::services::missions::game::v1;
using zek::assets::providers::common::ProviderData;

void MissionsService::HandleRequirements(Server& server) {
    server.Handle(MissionServiceMethods::EvaluateMissionRequirements,
                  [this](const MissionRequirementsEvaluationRequest& request, Player& player) {
                      return Evaluate(player, request.mission_i_d());
                  });
    server.Handle(MissionServiceMethods::EvaluateMissionRequirement,
                  [this](const MissionRequirementEvaluationRequest& request, Player& player) {
                      MissionRequirementEvaluationResponse reply;
                      *reply.mutable_result() = Evaluate(player, "", request.requirement_data());
                      return reply;
                  });
    server.Handle(MissionServiceMethods::EvaluateMissionsRequirements,
                  [this](const MissionsRequirementsEvaluationRequest& request, Player& player) {
                      MissionsRequirementsEvaluationResponse reply;
                      // Stays true for an empty list. One unsatisfied mission makes it false, but
                      // the loop goes on, because the client gets an event for each requested ID.
                      reply.set_all_satisfied(true);
                      for (const std::string& id : request.mission_i_d_s()) {
                          MissionRequirementEvaluationEvent event;
                          event.set_mission_id(id);
                          *event.mutable_result() = Evaluate(player, id);
                          if (!event.result().satisfied()) reply.set_all_satisfied(false);
                          player.Push(event);
                      }
                      return reply;
                  });
}

/// If a book contains the mission, the requirements in the book replace those in the mission's
/// definition.
MissionRequirementsEvaluationResponse MissionsService::Evaluate(Player& player,
                                                                const std::string& missionID) {
    const auto mission = Find(missionID);
    // A copy, since a book may replace it below.
    MissionRequirements requirements = mission->requirements();
    // The book's requirements replace the others as a whole, even if the book lists none. If
    // several books contain the mission, the last one visited counts.
    for (const auto& [id, book] : _assets.All<Book>()) {
        for (const auto& details : book->missions()) {
            if (details.mission_i_d() == missionID) requirements = details.requirements();
        }
    }
    MissionRequirementsEvaluationResponse response;
    response.set_mission_i_d(missionID);
    // A mission without requirements is therefore satisfied.
    response.set_satisfied(true);
    for (const ProviderData& requirement : requirements.requirement_data()) {
        // Results are added in the order of the requirements, including those after the first
        // unsatisfied one, so the client can show everything that is still lacking.
        auto& result = *response.add_results();
        result = Evaluate(player, missionID, requirement);
        if (!result.satisfied()) response.set_satisfied(false);
    }
    return response;
}

// Tries the known kinds of requirement one after another. A kind that isn't handled here stays
// unsatisfied, as that is the default of the field, unless the entitlement overrides it.
MissionRequirementEvaluationResult MissionsService::Evaluate(Player& player,
                                                             const std::string& missionID,
                                                             const ProviderData& requirement) {
    MissionRequirementEvaluationResult result;
    result.set_requirement_type(requirement.type());
    const bool isOpen = _entitlements.Has(player, "missions-requirements-override");
    const auto& data = requirement.type_data().data();
    if (const auto constant = UnpackAny<ConstantRequirement>(data)) {
        result.set_satisfied(constant->value());
    } else if (UnpackAny<MissionActivatedRequirement>(data)) {
        result.set_satisfied(Of(player).activations().contains(missionID));
    } else if (const auto progress = UnpackAny<MissionProgressRequirement>(data)) {
        MissionPrerequisiteEvaluationDetails details;
        result.set_satisfied(true);
        // All listed missions must have been completed at least once. With 2 completions of the
        // first and 0 of the second, the result is unsatisfied and the details show 2 and 0. With
        // the override they show 2 and 1.
        for (const std::string& id : progress->completed_mission_ids()) {
            auto& mission = (*details.mutable_prerequisite_mission_progress())[id];
            // The client keeps a mission closed while a required one was never completed.
            mission.set_completion_count(std::max(Completions(player, id), isOpen ? 1u : 0u));
            // This is only information for the client. A required mission that is merely in
            // progress doesn't satisfy anything. Without a saved state the field remains unset.
            const auto state = Of(player).states().find(id);
            if (state != Of(player).states().end()) {
                mission.set_current_progress_state(state->second.progress_state());
            }
            if (mission.completion_count() == 0) result.set_satisfied(false);
        }
        *result.mutable_result_data() = PackAny(details);
    }
    // Comes last so that it also covers constants that are false and kinds that aren't handled
    // above.
    if (isOpen) result.set_satisfied(true);
    return result;
}

}  // namespace localserver
