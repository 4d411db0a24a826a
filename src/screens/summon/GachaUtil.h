#pragma once

#include "screens/summon/GachaData.h"

/// Helpers shared by the summon screens. Main thread only.
namespace ui::GachaUtil {

/// Returns the heroes of a summon as the player owns them, or as their templates describe them if
/// they haven't joined the roster yet. Returns null if there is no platform client.
GachaOpenDataPtr ExchangeResultToGachaOpenData(const economy::ExchangeResultPtr& result);

/// Returns the special moves that the current summons can grant in addition to heroes.
std::set<std::string> GetAvailableSpecialMoveIdsForSummons();

/// Returns the player's own hero of that template, or else the result of `CreateProxy`.
heroes::ICharacterPtr FindHero(const std::string& templateId);

/// Returns a hero of that template at level 1. Returns null if the hero can't be created.
heroes::ICharacterPtr CreateProxy(const std::string& templateId);

/// Opens the page of the hero that `FindHero` returns, with the special moves that summons can
/// grant. The exclusive ones are offered by no other summon.
void ShowHeroInfo(const std::string& templateId, const std::set<std::string>& specialMoveIds,
                  const std::vector<std::string>& exclusiveSpecialMoveIds);

/// Goes back to the screen with all summons, even if the player didn't come from there.
void GoToSummons();

/// Logs everything that a summon granted. For developers.
void DumpLedgerEntries(const economy::ExchangeResult& result);

/// If some rewards didn't fit into the inventory, shows them and returns true. `onClose` is called
/// once the player has closed the modal.
bool TryShowOverflowModal(const GachaOpenData& heroes, std::function<void()> onClose);

/// Returns from the results of a summon to the stage, for another one. The results fade to the dark
/// screen with which the stage begins, after `delay` seconds of their closing animation.
void SummonAgain(ScreenBase& results, const GachaOpenData& heroes, float delay = 0);

/// Returns whether the summon has ended, by the server's clock.
bool HasEnded(const heroes::SummonWithState& summon);

}  // namespace ui::GachaUtil
