/*
 * Decides whether an inventory item heals or revives, how many hit points it restores and which
 * text describes it. The item checks and the amount go through FindUse, which searches the item's
 * entries with one of the predicates for entry types. GetItemUseDescription prefers the item's own
 * texts and falls back on a localized one with the amount from GetHealAmountFromItem. Nothing here
 * keeps state.
 */
#include "modes/fighting/FightingUseUtils.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "economy/assets/inventory/common/presentables/presentables.pb.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "platform/localization/LocalizationUtil.h"
#include "trov/assets/fighting/common/presentables/presentables.pb.h"

namespace modes::FightingUseUtils {

using economy::IBrokerageEntry;
using economy::assets::inventory::common::presentables::InventoryUseDescriptionPresentable;
using trov::assets::fighting::common::presentables::CharacterHealPresentable;

namespace {

constexpr const char* DefaultHealAmountDescription = "ID_COMMON_HEALING_BASE_AMOUNT";
constexpr const char* DefaultReviveDescription = "ID_COMMON_HEALING_BASE_REVIVE";

bool HealsByShare(const IBrokerageEntry& entry) {
    return entry.Type() == FightingMissionHealBrokerType ||
           entry.Type() == FightingCharacterHealBrokerType;
}

/// Returns the item's first matching entry, or null if there is none or the item isn't marked as
/// healing.
economy::BrokerageEntryPtr FindUse(const Item* item, bool (*isWanted)(const IBrokerageEntry&)) {
    // The mark is checked before the entries, so an item with a healing entry but no
    // CharacterHealPresentable doesn't count.
    if (!item || !item->TryGetPresentable<CharacterHealPresentable>()) return nullptr;
    const auto& uses = item->Use()->BrokerageEntries();
    // Entries of other types are passed over, so "rss" followed by "fcra" yields the second.
    // Further matches are ignored.
    const auto use = std::ranges::find_if(uses, [&](const auto& one) { return isWanted(*one); });
    return use == uses.end() ? nullptr : *use;
}

template <class Presentable>
std::string OwnDescription(const Item& item) {
    // A missing presentable and an empty text look the same to the caller, which then tries its
    // next source.
    const auto shown = item.TryGetPresentable<Presentable>();
    return shown ? shown->use_description().translated() : "";
}

}  // namespace

bool IsHealBrokerageEntry(const IBrokerageEntry& entry) {
    return HealsByShare(entry) || entry.Type() == FightingCharacterHealHPBrokerType;
}

bool IsReviveBrokerageEntry(const IBrokerageEntry& entry) {
    return entry.Type() == FightingCharacterReviveHPBrokerType;
}

bool IsHealOrReviveBrokerageEntry(const IBrokerageEntry& entry) {
    return IsHealBrokerageEntry(entry) || IsReviveBrokerageEntry(entry);
}

// An item with both kinds of entries is a heal item and a revive item at once, while
// GetHealAmountFromItem uses whichever entry comes first.
bool IsHealItem(const Item* item) { return FindUse(item, IsHealBrokerageEntry) != nullptr; }
bool IsReviveItem(const Item* item) { return FindUse(item, IsReviveBrokerageEntry) != nullptr; }
bool IsHealOrReviveItem(const Item* item) {
    return FindUse(item, IsHealOrReviveBrokerageEntry) != nullptr;
}

std::pair<economy::BrokerageEntryPtr, int32_t> GetHealAmountFromItem(
    const Item* item, const CharacterWithHealth* character) {
    const auto use = FindUse(item, IsHealOrReviveBrokerageEntry);
    if (!use) return {nullptr, 0};
    double amount = use->Q();
    // A quantity of 25 and one of 0.25 both mean a quarter, which is 250 of 1000 hit points.
    // Exactly 1 is the whole health, so one percent has to be given as 0.01.
    if (HealsByShare(*use)) {
        // Some shares are given as percentages.
        const double share = amount > 1 ? amount / 100 : amount;
        // The share is taken of the maximum health, whatever the hero's current health is.
        amount = character ? character->MaxHealth() * static_cast<float>(share) : 0;
    }
    return {use, economy::WholeQuantity(amount)};
}

std::string GetItemUseDescription(const Item* item, const CharacterWithHealth* character) {
    if (!item) return "";
    // The general description of the item's use wins over the one in the healing presentable.
    std::string text = OwnDescription<InventoryUseDescriptionPresentable>(*item);
    if (text.empty()) text = OwnDescription<CharacterHealPresentable>(*item);
    if (!text.empty()) return text;
    const auto [use, amount] = GetHealAmountFromItem(item, character);
    // This also covers an item without a matching entry, whose amount is 0, so use isn't null when
    // it is dereferenced below.
    if (amount <= 0) return "";
    return base::CompositeFormat(
        platform::LocalizationUtil::GetString(
            IsReviveBrokerageEntry(*use) ? DefaultReviveDescription : DefaultHealAmountDescription),
        amount);
}

}  // namespace modes::FightingUseUtils
