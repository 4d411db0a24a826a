/*
 * Decides what the player sees on the way to a mission: its story, its start or its map.
 * GoToMission refreshes the mission, waits for its assets and takes the first case that fits, so
 * the order of its checks matters. BuildMissionScreenData equips the map's screen with a header
 * and with callbacks for the ambience and the UI store.
 */
#include "game/handlers/MissionMaps.h"

#include "base/Operators.h"
#include "engine/audio/AudioEngine.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/handlers/Interludes.h"
#include "missions/state/MissionManager.h"
#include "screens/missions/map/MissionGridScreen.h"
#include "screens/missions/select/MissionStart.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {

namespace AudioEngine = engine::AudioEngine;

std::shared_ptr<ui::MissionGridScreenData> BuildMissionScreenData(
    const missions::MissionPtr& mission, bool viewMapOnly) {
    static constexpr const char* ambience = "event:/Amb/Ambiance_HomeMenu";
    auto data = std::make_shared<ui::MissionGridScreenData>(mission, viewMapOnly);
    data->IgnoreDuplicates = false;  // the screen may already be open for another mission
    data->HeaderTitle = mission->Title();
    data->HeaderState = viewMapOnly ? ui::TrovHeaderState::SHOW_BACK : ui::TrovHeaderState::HIDDEN;
    // The pending request ends when the map is shown, not already when it is asked for.
    data->ShowCallback = [] {
        AudioEngine::StopAudioEvent(ambience);
        ui::GameUIManager::Instance().Store.Dispatch(
            ui::CompletePendingRequest("show_mission_map"));
    };
    data->HideCallback = [] { AudioEngine::PlayAudioEvent(ambience); };
    return data;
}

base::Task<> GoToMission(ui::TrovGoToMissionMessage message) {
    const auto root = ZEK::CurrentRoot();  // keeps the client alive until the end of the coroutine
    const missions::MissionPtr mission =
        co_await ManagerOf<missions::MissionManager>().RefreshMission(message.MissionID);
    // The root's closing also ends the wait, so the coroutine doesn't hang on assets while the
    // client shuts down.
    co_await base::FirstAsync(mission->AssetObservable(), root->Closing());
    if (!mission->Map()) {
        engine::Log::Error("Home - could not find mission " + message.MissionID);
        co_return;
    }
    if (mission->MissionType() == "interlude") co_return co_await TellStory(mission->ID());
    // With ViewMapOnly, a mission that hasn't started falls through to its map.
    if (!mission->IsStarted() && !message.ViewMapOnly) {
        co_return ui::MissionStartHelper::CheckPlayerCurrencyForMissionStart(mission);
    }
    auto* const screens = ui::ScreenManager::Instance();
    if (!screens) co_return;
    const std::string id = screens->IdOf<ui::MissionGridScreen>();
    const auto data = BuildMissionScreenData(mission, message.ViewMapOnly);
    const std::string& from = message.StackClearLocation;
    // Without a location the map goes on top of the stack. Otherwise the stack is cleared down to
    // that location, or to the home menu if the location isn't on it.
    if (from.empty()) {
        screens->ShowScreen(id, data);
    } else {
        screens->ClearToScreenWith(screens->StackContains(from) ? from : "HomeMenuScreen", id,
                                   data);
    }
}

}  // namespace game
