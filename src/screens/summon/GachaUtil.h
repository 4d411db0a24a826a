#pragma once

#include "screens/summon/GachaData.h"

/// What the screens of summons ask the platform for. Main thread.
namespace ui::GachaUtil {

/// The heroes whom a summon brought, as the player has them; one who isn't there yet as his
/// template has him. Null without a client of the platform.
GachaOpenDataPtr ExchangeResultToGachaOpenData(const economy::ExchangeResultPtr& result);

/// What comes besides the heroes at all summons that there are now.
std::set<std::string> GetAvailableSpecialMoveIdsForSummons();

/// The player's own hero of that template, or as `CreateProxy` makes him.
heroes::ICharacterPtr FindHero(const std::string& templateId);

/// A hero at his first level, whoever owns him; null for one of whom too little is known.
heroes::ICharacterPtr CreateProxy(const std::string& templateId);

/// Opens a hero's page, with the special moves that summons can bring and those that no other one
/// has.
void ShowHeroInfo(const heroes::ICharacterPtr& hero, const std::set<std::string>& specialMoveIds,
                  const std::vector<std::string>& exclusiveSpecialMoveIds);

/// Back to where a summon is chosen, even if the player hasn't come from there.
void GoToSummons();

/// For developers: writes into the log what a summon gave.
void DumpLedgerEntries(const economy::ExchangeResult& result);

/// Tells of rewards that the inventory had no room for. Whether there were any: then `onClose` is
/// called once the player has read of them.
bool TryShowOverflowModal(const GachaOpenData& heroes, std::function<void()> onClose);

/// Whether a summon's time is over. The clock is the server's.
bool HasEnded(const heroes::SummonWithState& summon);

}  // namespace ui::GachaUtil
