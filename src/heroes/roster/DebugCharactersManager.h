#pragma once

#include <string>
#include <vector>

#include "economy/brokerage/BrokeragePresentation.h"
#include "platform/core/Manager.h"
#include "trov/services/characters/diagnostic/characters.client.h"

namespace heroes {

/// Lets developers create heroes for the player on the server and raise their levels. New heroes
/// are fetched before the task completes.
class DebugCharactersManager : public platform::Manager,
                               public economy::IBrokeragePresentationProvider {
public:
    /// The type of entries that stand for a group of heroes.
    static constexpr const char* DebugGrantAllCharactersBrokerType = "dgac";

    explicit DebugCharactersManager(platform::Root& root);
    void Init() override;

    base::Task<int32_t> Debug_GetPowerLevel(std::string characterID);
    base::Task<> Debug_CreateCharactersAsync(std::vector<std::string> templateIDs);
    base::Task<> Debug_GrantAllCharactersAsync(std::string group);
    /// Returns the new Oversurge level.
    base::Task<int32_t> Debug_AddSigAbilityLevels(std::string characterID, int32_t levels);

    base::Task<std::optional<economy::PresentationEntries>> TryGetPresentationEntry(
        economy::BrokerageEntryPtr entry, double quantity) override;

private:
    base::Task<> RefreshCharacters();

    const trov::services::characters::diagnostic::DebugCharactersServiceClient _client;
};

}  // namespace heroes
