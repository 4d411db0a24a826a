#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "heroes/roster/ICharacter.h"
#include "ui/foundation/screens/IUIMessage.h"
#include "ui/foundation/screens/ScreenData.h"

namespace missions {
class MissionWithState;
namespace campaigns {
class MissionWithState;
}
}  // namespace missions

namespace ui {

/// Opens the map of a mission. With a location the trail of screens is cleared back to it, or to
/// the home menu where it isn't on the trail.
struct TrovGoToMissionMessage : IUIMessage {
    explicit TrovGoToMissionMessage(std::string missionId, bool viewMapOnly = false,
                                    std::string stackClearLocation = {})
        : MissionID(std::move(missionId)),
          ViewMapOnly(viewMapOnly),
          StackClearLocation(std::move(stackClearLocation)) {}
    std::string MissionID;
    bool ViewMapOnly;
    std::string StackClearLocation;
};

/// Lets the player choose his team for a mission.
struct TrovTeamSelectMessage : IUIMessage {
    TrovTeamSelectMessage(std::shared_ptr<const missions::MissionWithState> mission,
                          std::shared_ptr<const missions::campaigns::MissionWithState> details)
        : Mission(std::move(mission)), MissionDetails(std::move(details)) {}
    std::shared_ptr<const missions::MissionWithState> Mission;
    /// Null where no campaign has it.
    std::shared_ptr<const missions::campaigns::MissionWithState> MissionDetails;
};

/// Starts the mission with that team and opens its map, as above.
struct TrovStartFightMissionMessage : IUIMessage {
    TrovStartFightMissionMessage(std::string missionId,
                                 std::vector<heroes::ICharacterPtr> characters,
                                 std::string clearToScreen = {})
        : MissionID(std::move(missionId)),
          Characters(std::move(characters)),
          ClearToScreen(std::move(clearToScreen)) {}
    std::string MissionID;
    std::vector<heroes::ICharacterPtr> Characters;
    std::string ClearToScreen;
};

struct TrovEvaluateMissionRequirementsMessage : IUIMessage {
    TrovEvaluateMissionRequirementsMessage(std::vector<std::string> missionIds,
                                           std::function<void()> onComplete)
        : MissionIDs(std::move(missionIds)), OnComplete(std::move(onComplete)) {}
    std::vector<std::string> MissionIDs;
    std::function<void()> OnComplete;
};

/// `Callback` runs before the player is led back to the choice of missions.
struct TrovAbandonMissionMessage : IUIMessage {
    explicit TrovAbandonMissionMessage(std::string missionId, std::string missionType = {},
                                       bool returnToMissionSelect = true,
                                       std::function<void()> callback = {})
        : MissionID(std::move(missionId)),
          MissionType(std::move(missionType)),
          ReturnToMissionSelect(returnToMissionSelect),
          Callback(std::move(callback)) {}
    std::string MissionID;
    std::string MissionType;
    bool ReturnToMissionSelect;
    std::function<void()> Callback;
};

struct TrovCompleteMissionMessage : IUIMessage {
    TrovCompleteMissionMessage(std::string missionId, bool claimRewards)
        : MissionID(std::move(missionId)), ClaimRewards(claimRewards) {}
    std::string MissionID;
    bool ClaimRewards;
};

/// Goes to the place of an encounter.
struct TrovMoveToEncounter : IUIMessage {
    TrovMoveToEncounter(std::string missionId, std::string encounterId)
        : MissionID(std::move(missionId)), EncounterID(std::move(encounterId)) {}
    std::string MissionID;
    std::string EncounterID;
};

// These begin it there too.
struct TrovMoveToAndStartEncounter : TrovMoveToEncounter {
    using TrovMoveToEncounter::TrovMoveToEncounter;
};
struct TrovMoveToAndChooseEncounter : TrovMoveToEncounter {
    using TrovMoveToEncounter::TrovMoveToEncounter;
};
struct TrovMoveToAndStartPickNofMEncounter : TrovMoveToEncounter {
    TrovMoveToAndStartPickNofMEncounter(std::string missionId, std::string encounterId,
                                        std::vector<int> selectedIndices)
        : TrovMoveToEncounter(std::move(missionId), std::move(encounterId)),
          SelectedIndices(std::move(selectedIndices)) {}
    std::vector<int> SelectedIndices;  ///< what the player picks of all that is on offer
};

/// Leads to the screen of a campaign's volumes.
struct TrovOpenVolumeScreenMessage : ScreenMessage {
    explicit TrovOpenVolumeScreenMessage(std::string volumeId) : VolumeID(std::move(volumeId)) {}
    std::string VolumeID;
};

/// Fills a team with heroes.
struct TrovAutoFillScreenMessage : ScreenMessage {};

}  // namespace ui
