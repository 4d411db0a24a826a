#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "economy/brokerage/BrokerageEntry.h"
#include "economy/inventory/InventoryState.h"

namespace modes {

class CharacterWithHealth;

/// Items that restore the health that heroes have between fights: they heal, or they revive those
/// who are knocked out.
namespace FightingUseUtils {

using Item = economy::InventoryItemState;

// The types of entries: a share of the hero's health, by two names, and hit points.
inline constexpr const char* FightingMissionHealBrokerType = "fmh";
inline constexpr const char* FightingCharacterHealBrokerType = "fch";
inline constexpr const char* FightingCharacterHealHPBrokerType = "fcha";
inline constexpr const char* FightingCharacterReviveHPBrokerType = "fcra";

bool IsHealBrokerageEntry(const economy::IBrokerageEntry& entry);
bool IsReviveBrokerageEntry(const economy::IBrokerageEntry& entry);
bool IsHealOrReviveBrokerageEntry(const economy::IBrokerageEntry& entry);

// Items and heroes may be null.
bool IsHealItem(const Item* item);
bool IsReviveItem(const Item* item);
bool IsHealOrReviveItem(const Item* item);

/// The entry that heals, null for none, with the hit points that it gives. A share is 0 without a
/// hero.
std::pair<economy::BrokerageEntryPtr, int32_t> GetHealAmountFromItem(
    const Item* item, const CharacterWithHealth* character);
/// What the item does, as the player reads it; may be empty.
std::string GetItemUseDescription(const Item* item, const CharacterWithHealth* character);

}  // namespace FightingUseUtils
}  // namespace modes
