#pragma once

#include <optional>
#include <string>

#include "trov/services/fighting/common/v1/fighting.fwd.h"
#include "ui/core/store/FightRecords.h"

namespace platform {
class Root;
}

/// Look up the config data of a fighter in one of the server's fight setups.
namespace game::FightSetupCharacterExtensions {

using FightSetupCharacter = trov::services::fighting::common::v1::FightSetupCharacter;

/// Returns the content key of the hero's model, or an empty string if there is none.
std::string GetGameplayObjectTemplate(platform::Root& root, const FightSetupCharacter& character);
/// Returns nothing if the setup has no fighter in this position.
std::optional<ui::PresentableFighterData> GetPresentableFighterData(
    platform::Root& root, const FightSetupCharacter& character);

}  // namespace game::FightSetupCharacterExtensions
