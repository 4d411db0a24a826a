#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "economy/brokerage/BrokerageEntry.h"
#include "economy/inventory/InventoryState.h"

namespace modes {

class CharacterWithHealth;

/// Items that restore health between fights: they heal heroes, or revive those who are knocked out.
namespace FightingUseUtils {

using Item = economy::InventoryItemState;

// The types of brokerage entries. The first two restore a share of the hero's health, the others a
// number of hit points.
inline constexpr const char* FightingMissionHealBrokerType = "fmh";
inline constexpr const char* FightingCharacterHealBrokerType = "fch";
inline constexpr const char* FightingCharacterHealHPBrokerType = "fcha";
inline constexpr const char* FightingCharacterReviveHPBrokerType = "fcra";

bool IsHealBrokerageEntry(const economy::IBrokerageEntry& entry);
bool IsReviveBrokerageEntry(const economy::IBrokerageEntry& entry);
bool IsHealOrReviveBrokerageEntry(const economy::IBrokerageEntry& entry);

// The item and the character may be null.
bool IsHealItem(const Item* item);
bool IsReviveItem(const Item* item);
bool IsHealOrReviveItem(const Item* item);

/// Returns the item's entry that heals or revives, or null, and the hit points that it restores. If
/// it restores a share of the health, that number is 0 without a character.
std::pair<economy::BrokerageEntryPtr, int32_t> GetHealAmountFromItem(
    const Item* item, const CharacterWithHealth* character);
/// Returns the localized description of what the item does. May be empty.
std::string GetItemUseDescription(const Item* item, const CharacterWithHealth* character);

}  // namespace FightingUseUtils
}  // namespace modes
