/*
 * Takes the player away from a mission's map, with the mission either left open or completed
 * first. LeaveMissionMap goes straight to the home screens, whereas CompleteAndLeaveMissionMap
 * navigates in the callback of its completion message. Without a screen manager there is no
 * navigation, and no presence is sent either.
 */
#include "screens/missions/map/LeavingMissions.h"

#include "screens/home/HomeMenuScreen.h"
#include "screens/home/HomePanelsScreen.h"
#include "screens/missions/map/MissionGridScreen.h"
#include "screens/missions/rifts/RiftSelectScreen.h"
#include "screens/missions/select/MissionSelectScreen.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

/// Tells friends that the player has left the mission.
static void ShowPresence() {
    GameUIManager::SendUIMessage(TrovSetPresenceMessage(PresenceStrings::HomePresenceText));
}

void MissionMapUtils::GoToMissionTypeSelect(const std::string& missionId,
                                            const std::string& missionType) {
    auto* const screens = ScreenManager::Instance();
    if (!screens) return;
    ShowPresence();
    // A campaign without a mission ID isn't caught here and ends at the general mode panels, as
    // does a type not named below.
    if (missionType == "campaign" && !missionId.empty()) {
        return screens->EnsureScreen<MissionSelectScreen>(
            MissionSelectScreenData::FromMission(missionId));
    }
    if (missionType == "rift" || missionType == "grindable") {
        return screens->EnsureScreen<RiftSelectScreen>(std::make_shared<RiftSelectScreenData>());
    }
    const auto modes = std::make_shared<HomePanelsScreenData>("play");
    modes->HeaderTitle = "ID_COMMON_TITLES_BASE_MODE_SELECT";
    modes->HeaderState = TrovHeaderState::SHOW_BACK;
    screens->EnsureScreen<HomePanelsScreen>(modes);
}

void LeaveMissionMap() {
    auto* const screens = ScreenManager::Instance();
    if (!screens) return;
    ShowPresence();
    screens->CloseAllOverlays();
    if (screens->StackContains<HomePanelsScreen>()) {
        screens->ClearToScreen<HomePanelsScreen>();
    } else {
        screens->ClearToScreen<HomeMenuScreen>();
    }
}

base::Task<> CompleteAndLeaveMissionMap(const missions::MissionPtr& mission, bool withRewards) {
    // The callback holds its own copy of the pointer, since the caller's may be gone by the time
    // it runs.
    return GameUIManager::Ask(TrovCompleteMissionMessage(mission->ID(), withRewards), [mission] {
        GameUIManager::SendUIMessage(TrovFteEventMessage(FteEventType::CompleteMissionComplete));
        // Return to the map of a mission that this one has interrupted.
        auto* const screens = ScreenManager::Instance();
        // The map must be in the stack but not on show; in all other cases the mission's type
        // decides where to go.
        if (screens && !screens->IsShowing<MissionGridScreen>() &&
            screens->StackContains<MissionGridScreen>()) {
            // The presence isn't reset on this path, because the player is back in a mission.
            return screens->ClearToScreen<MissionGridScreen>();
        }
        MissionMapUtils::GoToMissionTypeSelect(mission->ID(), mission->MissionType());
    });
}

}  // namespace ui
