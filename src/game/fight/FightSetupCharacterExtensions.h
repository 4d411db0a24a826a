#pragma once

#include <optional>
#include <string>

#include "trov/services/fighting/common/v1/fighting.fwd.h"
#include "ui/core/store/FightRecords.h"

namespace platform {
class Root;
}

/// What config says of a fighter whom the server describes.
namespace game::FightSetupCharacterExtensions {

using FightSetupCharacter = trov::services::fighting::common::v1::FightSetupCharacter;

/// The content key of the hero's figure; empty where there is none.
std::string GetGameplayObjectTemplate(platform::Root& root, const FightSetupCharacter& character);
/// None for nobody.
std::optional<ui::PresentableFighterData> GetPresentableFighterData(
    platform::Root& root, const FightSetupCharacter& character);

}  // namespace game::FightSetupCharacterExtensions
