/*
 * Creates a hero from its template ID alone, through the roster manager.
 */
#include "ui/core/utils/HeroUtils.h"

#include "heroes/roster/CharactersManager.h"
#include "platform/core/Root.h"
#include "ui/core/store/GameUIManager.h"

namespace ui {

heroes::ICharacterPtr HeroUtils::GetCharacterFromTemplateID(
    const std::string& characterTemplateId) {
    const auto* const roster = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    // A missing roster throws instead of returning null, so callers can tell it from an unknown
    // template.
    if (!roster)
        throw base::InvalidOperationError("The roster isn't available without the platform client");
    return roster->CreateCharacterProxy(characterTemplateId, "",
                                        heroes::CharacterProxyData(1, 1, 0));
}

}  // namespace ui
