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

/// Opens the map of a mission. If `StackClearLocation` is set, the history is cut back to that
/// screen, or to the home screen if it isn't in the history.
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

/// Lets the player select a team for a mission.
struct TrovTeamSelectMessage : IUIMessage {
    TrovTeamSelectMessage(std::shared_ptr<const missions::MissionWithState> mission,
                          std::shared_ptr<const missions::campaigns::MissionWithState> details)
        : Mission(std::move(mission)), MissionDetails(std::move(details)) {}
    std::shared_ptr<const missions::MissionWithState> Mission;
    /// Null if the mission isn't part of a campaign.
    std::shared_ptr<const missions::campaigns::MissionWithState> MissionDetails;
};

/// Starts a mission with the given team and opens its map, see `TrovGoToMissionMessage`.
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

/// `Callback` is called before the player returns to the mission selection.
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

/// Moves to an encounter on the mission's map.
struct TrovMoveToEncounter : IUIMessage {
    TrovMoveToEncounter(std::string missionId, std::string encounterId)
        : MissionID(std::move(missionId)), EncounterID(std::move(encounterId)) {}
    std::string MissionID;
    std::string EncounterID;
};

// These also start the encounter.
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
    std::vector<int> SelectedIndices;  ///< the options that the player has picked
};

/// Tells the screen with a campaign's volumes to open one of them.
struct TrovOpenVolumeScreenMessage : ScreenMessage {
    explicit TrovOpenVolumeScreenMessage(std::string volumeId) : VolumeID(std::move(volumeId)) {}
    std::string VolumeID;
};

/// Tells the team selection to fill the team automatically.
struct TrovAutoFillScreenMessage : ScreenMessage {};

}  // namespace ui
