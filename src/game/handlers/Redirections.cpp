/*
 * Acts on the reply to a move that led into another mission. TellOfRedirection unpacks the
 * redirection, stores it for the interface and, if asked to follow, opens the new mission through
 * a link message. For a mission not yet started it also launches AnnounceAmbush, which waits for
 * the assets and shows an overlay if there are opponents.
 */
#include "game/handlers/Redirections.h"

#include "base/Operators.h"
#include "engine/device/Device.h"
#include "game/client/ZEK.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/FightingManager.h"
#include "platform/assets/Any.h"
#include "screens/missions/map/AmbushScreen.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {

using missions::services::missions::game::v1::MoveRedirected;

/// Announces an ambush if the mission contains a fight.
static base::Task<> AnnounceAmbush(std::string missionId) {
    const auto root = ZEK::CurrentRoot();  // keeps the client alive until the end of the coroutine
    const missions::MissionPtr mission =
        ManagerOf<missions::MissionManager>().GetMission(missionId);
    // The opponents are read only after this wait, which also ends when the root closes.
    co_await base::FirstAsync(mission->AssetObservable(), root->Closing());
    auto* const screens = ui::ScreenManager::Instance();
    if (!screens || ManagerOf<modes::FightingManager>().GetAllOpponents(mission, true).empty()) {
        co_return;
    }
    screens->ShowOverlay<ui::AmbushScreen>(
        std::make_shared<ui::AmbushScreenData>(ui::MissionStrings::Ambush));
}

bool TellOfRedirection(const missions::services::missions::game::v1::EncounterOpResponse& reply,
                       bool follows) {
    const auto redirected =
        zek::assets::proto2any::common::TryUnpack<MoveRedirected>(reply.move_executor_data());
    if (!redirected) return false;
    ui::GameUIManager::Instance().Store.Dispatch(
        ui::SetMissionMoveRedirected(std::make_shared<const MoveRedirected>(*redirected)));
    if (follows) {
        // Announce the ambush only the first time, not when the player returns to the mission.
        const bool isNew = !ManagerOf<missions::MissionManager>()
                                .GetMission(redirected->mission_i_d())
                                ->IsStarted();
        // Sent after isNew has been read, so nothing the message sets off can alter that answer.
        ui::GameUIManager::SendUIMessage(ui::TrovLinkMessage(
            engine::Device::Current().AppId + "://mission?missionID=" + redirected->mission_i_d()));
        // Not awaited: true is returned while the announcement may still be waiting. The coroutine
        // takes the ID by value, since redirected is gone by then.
        if (isNew) base::FireAndForget(AnnounceAmbush(redirected->mission_i_d()));
    }
    return true;
}

}  // namespace game
