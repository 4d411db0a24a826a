/*
 * Puts the stored sound and haptics settings into effect. The two volumes and then the mute state
 * go out as UI messages, while the haptics switch is set directly in the engine.
 */
#include "game/scenes/SettingsStartup.h"

#include "engine/device/Preferences.h"
#include "engine/services/Haptics.h"
#include "game/operators/UIMessageOperator.h"
#include "ui/core/messages/SettingsMessages.h"
#include "ui/core/utils/SettingsPrefStoreKeys.h"

namespace game {

void SettingsStartup::OnStart() {
    using namespace ui::SettingsPrefStoreKeys;
    UIMessageOperator::Instance();  // creates the operator, which handles the following messages
    // A volume that was never stored is sent as DEFAULT_VOLUME_LEVEL.
    for (const std::string_view key : {VOLUME_MUSIC_FLOAT, VOLUME_SFX_FLOAT}) {
        ui::GameUIManager::SendUIMessage(ui::TrovVolumeMessage(
            std::string(key), engine::Preferences::GetFloat(key, DEFAULT_VOLUME_LEVEL)));
    }
    ui::GameUIManager::SendUIMessage(ui::TrovVolumeMessage(IsMuted()));
    engine::Preferences::Save();
    engine::Haptics::SetEnabled(GetIsIntTrue(HAPTICS_ON_INT));
}

}  // namespace game
