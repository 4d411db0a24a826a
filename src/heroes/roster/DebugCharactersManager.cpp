/*
 * Sends developer requests about heroes to the diagnostic character service and awaits each reply.
 * The two calls that create heroes finish by reloading gears and then characters, so the game's
 * own managers catch up before the caller continues. The two level calls only hand back a number
 * from the reply and reload nothing. Separately, `Init` registers the class as a presentation
 * provider, through which it describes entries that stand for a group of heroes.
 */
#include "heroes/roster/DebugCharactersManager.h"

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersManager.h"
#include "platform/core/Root.h"
#include "trov/services/characters/diagnostic/characters.pb.h"

namespace heroes {

using namespace trov::services::characters::diagnostic;

DebugCharactersManager::DebugCharactersManager(platform::Root& root)
    : Manager(root, "debugcharacters"), _client{root.CallInvoker()} {}

void DebugCharactersManager::Init() {
    // Without a presentation manager the registration is skipped, and the debug calls work all the
    // same.
    if (auto* const presentation =
            Root().GetManagerOfType<economy::BrokeragePresentationManager>()) {
        presentation->RegisterBrokeragePresentationProvider(DebugGrantAllCharactersBrokerType,
                                                            *this);
    }
}

base::Task<int32_t> DebugCharactersManager::Debug_GetPowerLevel(std::string characterID) {
    DebugGetPowerLevelRequest request;
    request.set_character_i_d(std::move(characterID));
    co_return (co_await _client.DebugGetPowerLevel(std::move(request))).power_level();
}

// The ids are taken by value because the coroutine can be suspended while it still needs them; a
// reference could outlive the caller's vector.
base::Task<> DebugCharactersManager::Debug_CreateCharactersAsync(
    std::vector<std::string> templateIDs) {
    // An empty list ends here, before any request or reload.
    if (templateIDs.empty()) co_return;
    // Lives in the coroutine's frame, so it spans both the request and the reload after it.
    const auto hold = Hold();
    DebugCreateCharactersRequest request;
    request.mutable_template_i_ds()->Assign(templateIDs.begin(), templateIDs.end());
    co_await _client.DebugCreateCharacters(std::move(request));
    co_await RefreshCharacters();
}

base::Task<> DebugCharactersManager::Debug_GrantAllCharactersAsync(std::string group) {
    constexpr int MostRequests = 20;
    const auto hold = Hold();
    DebugGrantAllCharactersRequest request;
    request.set_group(std::move(group));
    // The server can ask for the same request again through `repeat`. Replies of true, true, false
    // lead to three requests. After 20 the loop ends even if the last reply still asks for more,
    // and the reload picks up what was granted so far. The request is passed without a move
    // because each round needs it intact.
    for (int sent = 0; sent < MostRequests; ++sent) {
        if (!(co_await _client.DebugGrantAllCharacters(request)).repeat()) break;
    }
    co_await RefreshCharacters();
}

base::Task<int32_t> DebugCharactersManager::Debug_AddSigAbilityLevels(std::string characterID,
                                                                      int32_t levels) {
    DebugAddSigAbilityLevelsRequest request;
    request.set_character_i_d(std::move(characterID));
    request.set_levels(levels);
    // Heroes that are already loaded are not refreshed here; the caller gets the new level only
    // from the return value.
    co_return (co_await _client.DebugAddSigAbilityLevels(std::move(request)))
        .new_sig_ability_level();
}

base::Task<> DebugCharactersManager::RefreshCharacters() {
    // One after the other, not in parallel: characters are reloaded only once the gears, which
    // hero values point to, have finished.
    co_await Root().MustGetManagerOfType<GearsManager>().OnLogin();
    co_await Root().MustGetManagerOfType<CharactersManager>().OnLogin();
}

base::Task<std::optional<economy::PresentationEntries>>
DebugCharactersManager::TryGetPresentationEntry(economy::BrokerageEntryPtr entry, double quantity) {
    // Entries of other types get no presentation from this provider.
    if (entry->Type() != DebugGrantAllCharactersBrokerType) co_return std::nullopt;
    co_return economy::PresentationEntries{std::make_shared<economy::StandardPresentationEntry>(
        entry, "inventory_misc", quantity, "Debug Grouping of Characters")};
}

}  // namespace heroes
