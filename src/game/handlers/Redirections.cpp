#include "game/handlers/Redirections.h"

#include "engine/device/Device.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "platform/assets/Any.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"

namespace game {

using missions::services::missions::game::v1::MoveRedirected;

bool TellOfRedirection(const missions::services::missions::game::v1::EncounterOpResponse& reply,
                       bool follows) {
    const auto redirected =
        zek::assets::proto2any::common::TryUnpack<MoveRedirected>(reply.move_executor_data());
    if (!redirected) return false;
    ui::GameUIManager::Instance().Store.Dispatch(
        ui::SetMissionMoveRedirected(std::make_shared<const MoveRedirected>(*redirected)));
    if (follows) {
        ui::GameUIManager::SendUIMessage(ui::TrovLinkMessage(
            engine::Device::Current().AppId + "://mission?missionID=" + redirected->mission_i_d()));
    }
    return true;
}

}  // namespace game
