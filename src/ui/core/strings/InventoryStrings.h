/*
 * Gives names to the text IDs used for the inventory, for sorting and filtering, and for mission
 * consumables, so that screens refer to a constant and not to a raw ID. Each entry is a
 * compile-time constant: nothing is looked up here, and the entries can be used while other
 * globals are still being initialised. Some also carry English wording as a second argument. The
 * same ID can occur under several names, in one namespace or in two, so a changed translation
 * shows wherever that ID is used. The compiler sees the IDs as plain strings and cannot notice a
 * misspelled one.
 */
#pragma once

#include "ui/core/strings/HeroStrings.h"
#include "ui/core/strings/Text.h"

namespace ui {

/// The inventory.
namespace InventoryStrings {
// The four entries from here to Materials have IDs of the inventory screen itself, whereas the
// sorting words after them mostly come from the common group.
inline constexpr Text Specials{"ID_SCREENS_INVENTORY_BASE_SPECIALS"};
inline constexpr Text Runes{"ID_SCREENS_INVENTORY_BASE_RUNE_PLURAL"};
inline constexpr Text Items{"ID_SCREENS_INVENTORY_BASE_ITEMS"};
inline constexpr Text Materials{"ID_SCREENS_INVENTORY_BASE_MATERIALS"};
inline constexpr Text Default{"ID_COMMON_SORTING_BASE_DEFAULT"};
// SortingStrings::NameText has the same ID but no English wording, so the two constants are not
// interchangeable in all respects, although they refer to one translation.
inline constexpr Text Name{"ID_COMMON_SORTING_BASE_NAME", "NAME"};
// Level and Damage take the wording of the hero texts, not of the sorting texts around them. A new
// translation for heroes therefore changes these labels too.
inline constexpr Text Level{"ID_COMMON_HEROES_BASE_LEVEL"};
inline constexpr Text Cost{"ID_COMMON_SORTING_BASE_COST"};
inline constexpr Text Damage{"ID_COMMON_HEROES_BASE_DAMAGE"};
inline constexpr Text Time{"ID_COMMON_SORTING_BASE_TIME"};
inline constexpr Text Count{"ID_COMMON_SORTING_BASE_COUNT"};
inline constexpr Text Acquired{"ID_COMMON_SORTING_BASE_ACQUIRED"};
// Shares its ID with Value below. Only this entry adds the English wording "sell value", so a
// change of the ID must be made in both places to keep them in step.
inline constexpr Text SellValue{"ID_SCREENS_INVENTORY_ITEMS_VALUE", "sell value"};
inline constexpr Text Rarity{"ID_COMMON_SORTING_BASE_RARITY", "RARITY"};
inline constexpr Text Ascending{"ID_COMMON_SORTING_BASE_ASCENDING"};
inline constexpr Text Descending{"ID_COMMON_SORTING_BASE_DESCENDING"};
inline constexpr Text SortOrder{"ID_COMMON_SORTING_BASE_SORT_ORDER"};
inline constexpr Text SortOptions{"ID_COMMON_SORTING_BASE_SORT_OPTIONS", "Sort Options"};
inline constexpr Text Status{"ID_COMMON_SORTING_BASE_STATUS"};
// Has an ID of its own and is not built from Damage, which belongs to the hero texts. The two can
// be translated independently.
inline constexpr Text DamagePercent{"ID_COMMON_SORTING_BASE_DAMAGE_PERCENT"};
inline constexpr Text LevelRange{"ID_COMMON_SORTING_BASE_LEVEL_RANGE", "Level Range"};
inline constexpr Text Misc{"ID_SCREENS_INVENTORY_BASE_MISC"};
inline constexpr Text Alphabetical{"ID_COMMON_SORTING_BASE_ALPHABETICAL"};
// The same ID as SellValue, without English wording.
inline constexpr Text Value{"ID_SCREENS_INVENTORY_ITEMS_VALUE"};
// The energy cost as a sorting word. EnergyCost further down has a different ID, from the
// inventory group, so editing one translation leaves the other as it was.
inline constexpr Text SortEnergyCost{"ID_COMMON_SORTING_BASE_ENERGY_COST"};
// Borrowed from the special move screen, so both places show the same heading.
inline constexpr Text TagsSectionHeader{"ID_SCREENS_SPECIALMOVE_BASE_TAGS"};
inline constexpr Text AttackTypes{"ID_SCREENS_INVENTORY_MOVES_ATTACK_TYPES"};
inline constexpr Text Boosts{"ID_SCREENS_INVENTORY_BASE_ITEM_BOOSTS"};
inline constexpr Text SourceClusters{"ID_SCREENS_INVENTORY_BASE_SOURCE_CLUSTERS"};
inline constexpr Text RuneDust{"ID_SCREENS_INVENTORY_BASE_RUNE_DUST"};
inline constexpr Text Essences{"ID_SCREENS_INVENTORY_BASE_ESSENCES"};
// This and Buff are filter chip texts. ConsumableStrings::Recovery has another ID, from the
// missions group, and the namespace must be given to tell the two apart.
inline constexpr Text Recovery{"ID_SCREENS_INVENTORY_FILTERCHIP_RECOVERY"};
inline constexpr Text Buff{"ID_SCREENS_INVENTORY_FILTERCHIP_BUFF"};
inline constexpr Text Upgrade{"ID_COMMON_SCREENS_BASE_UPGRADE", "Upgrade"};
inline constexpr Text RankUp{"ID_COMMON_BUTTONS_BASE_RANK_UP", "Rank Up"};
// From here to Tactical, the entries come in pairs: the first has an ID of the common hero texts,
// the second one of the rune texts. Might pairs with Mighty, for example. Both forms are
// translated in full, because an adjective cannot be derived from a noun by a rule that holds in
// all languages.
inline constexpr Text Might{"ID_COMMON_HEROES_BASE_MIGHT"};
inline constexpr Text Mighty{"ID_SCREENS_RUNES_BASE_MIGHTY"};
inline constexpr Text Resilience{"ID_COMMON_HEROES_BASE_RESILIENCE"};
inline constexpr Text Resilient{"ID_SCREENS_RUNES_BASE_RESILIENT"};
// The ID ends in AGILE although the wording is the noun. Agile, the next entry, differs from it by
// the rune group in its ID, so compare the whole ID when searching.
inline constexpr Text Agility{"ID_COMMON_HEROES_BASE_AGILE", "Agility"};
inline constexpr Text Agile{"ID_SCREENS_RUNES_BASE_AGILE"};
inline constexpr Text Tactics{"ID_COMMON_HEROES_BASE_TACTICS"};
inline constexpr Text Tactical{"ID_SCREENS_RUNES_BASE_TACTICAL"};
inline constexpr Text Equipped{"ID_SCREENS_INVENTORY_MOVES_EQUIPPED"};
inline constexpr Text Unequipped{"ID_SCREENS_INVENTORY_MOVES_UNEQUIPPED"};
inline constexpr Text Type{"ID_COMMON_SORTING_BASE_TYPE"};
// The five rarities run from the highest to the lowest. They are separate constants with no
// numeric value, so code that needs to sort by rarity must get the order from elsewhere.
inline constexpr Text Legendary{"ID_SCREENS_INVENTORY_GEAR_LEGENDARY"};
inline constexpr Text Epic{"ID_SCREENS_INVENTORY_GEAR_EPIC"};
inline constexpr Text Rare{"ID_SCREENS_INVENTORY_GEAR_RARE"};
inline constexpr Text Uncommon{"ID_SCREENS_INVENTORY_GEAR_UNCOMMON"};
inline constexpr Text Common{"ID_SCREENS_INVENTORY_GEAR_COMMON"};
// A text of its own next to Rarity, which is just the word.
inline constexpr Text RarityWithValue{"ID_SCREENS_INVENTORY_BASE_RARITY_WITH_VALUE"};
inline constexpr Text SpecialMoves{"ID_SCREENS_INVENTORY_MOVES_SPECIAL_MOVES"};
inline constexpr Text Gear{"ID_SCREENS_INVENTORY_GEAR_GEAR"};
inline constexpr Text UpgradeItems{"ID_SCREENS_INVENTORY_ITEMS_UPGRADE_ITEMS"};
inline constexpr Text Legends{"ID_COMMON_HEROES_BASE_LEGENDS"};
inline constexpr Text Sell{"ID_SCREENS_INVENTORY_BASE_SELL"};
inline constexpr Text Salvage{"ID_COMMON_BUTTONS_BASE_SALVAGE"};
inline constexpr Text Use{"ID_COMMON_BUTTONS_BASE_USE"};
inline constexpr Text Cancel{"ID_COMMON_BUTTONS_BASE_CANCEL"};
// Uses an ID of the boot texts, while Cancel, Use and Salvage use those of the common buttons.
inline constexpr Text Confirm{"ID_COMMON_BOOT_BASE_CONFIRM", "CONFIRM"};
inline constexpr Text ConfirmSellSpecial{"ID_SCREENS_INVENTORY_BASE_CONFIRM_SELL_SPECIAL"};
inline constexpr Text CurrencyAcquired{"ID_SCREENS_BANNERS_BASE_CURRENCY_ACQUIRED"};
// Effects comes from the common specials. The variant with a character has a separate ID, so a
// translation can place the character where its grammar needs it.
inline constexpr Text Effects{"ID_COMMON_DEFAULT_SPECIALS_EFFECTS"};
inline constexpr Text EffectsWithCharacter{"ID_SCREENS_INVENTORY_BASE_CHARACTER_EFFECTS"};
inline constexpr Text EquippedBy{"ID_SCREENS_INVENTORY_BASE_EQUIPPED_BY"};
inline constexpr Text SellWithItem{"ID_SCREENS_INVENTORY_BASE_SELL_WITH_ITEM"};
inline constexpr Text TotalSellValue{"ID_SCREENS_INVENTORY_BASE_TOTAL_VALUE"};
inline constexpr Text SalvageItem{"ID_SCREENS_INVENTORY_BASE_SALVAGE_ITEM"};
// The English wording contains a line break between its two sentences. Whatever shows it needs
// room for at least two lines.
inline constexpr Text SalvageDescription{
    "ID_SCREENS_INVENTORY_BASE_SALVAGE_DESCRIPTION",
    "Salvaging this rune will grant you these items.\nRunes cannot be restored after salvaging."};
inline constexpr Text CurrentlyEquipped{"ID_SCREENS_INVENTORY_BASE_CURRENTLY_EQUIPPED"};
// Selling equipped gear has its own confirmation, separate from ConfirmSellSpecial. The constants
// do not choose between them; the caller does.
inline constexpr Text ConfirmSellEquippedGear{
    "ID_SCREENS_INVENTORY_BASE_CONFIRM_SELL_EQUIPPED_GEAR"};
inline constexpr Text CurrentlyInMission{"ID_SCREENS_INVENTORY_BASE_IN_MISSION"};
inline constexpr Text UnequippedDescription{"ID_SCREENS_INVENTORY_BASE_UNEQUIPPED_DESCRIPTION"};
// Bulk selling has texts for starting, for leaving and for confirming. Leaving and confirming each
// have a title and a description that belong together.
inline constexpr Text StartBulkSell{"ID_SCREENS_INVENTORY_BULK_SELL_START"};
inline constexpr Text ExitBulkSellTitle{"ID_SCREENS_INVENTORY_BULK_SELL_EXIT_TITLE"};
inline constexpr Text ExitBulkSellDescription{"ID_SCREENS_INVENTORY_BULK_SELL_EXIT_DESCRIPTION"};
inline constexpr Text ConfirmBulkSellTitle{"ID_SCREENS_INVENTORY_BULK_SELL_CONFIRM_TITLE"};
inline constexpr Text ConfirmBulkSellDescription{
    "ID_SCREENS_INVENTORY_BULK_SELL_CONFIRM_DESCRIPTION"};
inline constexpr Text BulkSellInstructions{"ID_SCREENS_INVENTORY_BULK_SELL_SELL_INSTRUCTIONS"};
inline constexpr Text SpecialMoveDrawerTitle{"ID_SCREENS_INVENTORY_BASE_SP_MOVE_DRAWER_TITLE"};
inline constexpr Text ValuePerItem{"ID_SCREENS_INVENTORY_BASE_VALUE_PER_ITEM"};
inline constexpr Text MaterialsFor{"ID_SCREENS_INVENTORY_BASE_MATERIALS_FOR"};
inline constexpr Text MaterialType{"ID_SCREENS_INVENTORY_BASE_MATERIAL_TYPE"};
inline constexpr Text EnergyCost{"ID_SCREENS_INVENTORY_BASE_ENERGY_COST"};
inline constexpr Text CanBeEquippedBy{"ID_SCREENS_INVENTORY_GEAR_CAN_EQUIP"};
// Despite the name, the ID says ITEMS_ITEMS. It is not the ID of Items above, which ends in
// BASE_ITEMS.
inline constexpr Text PowerUps{"ID_SCREENS_INVENTORY_ITEMS_ITEMS"};
inline constexpr Text Owned{"ID_SCREENS_INVENTORY_ITEMS_OWNED"};
inline constexpr Text NotOwned{"ID_SCREENS_INVENTORY_BASE_NOT_OWNED"};
// The overflow dialog has one title but two descriptions, one of them for the case without space,
// so the caller has to pick the description that fits.
inline constexpr Text OverflowModalTitle{"ID_SCREENS_INVENTORY_BASE_OVERFLOW_TITLE"};
inline constexpr Text ViewInventory{"ID_SCREENS_INVENTORY_BASE_VIEW_INVENTORY"};
inline constexpr Text GoToInbox{"ID_SCREENS_INVENTORY_BASE_GOTO_INBOX"};
inline constexpr Text OverflowModalDescription{"ID_SCREENS_INVENTORY_BASE_OVERFLOW_DESCRIPTION"};
inline constexpr Text OverflowModalNoSpaceDescription{
    "ID_SCREENS_INVENTORY_BASE_NO_SPACE_DESCRIPTION"};
inline constexpr Text OverflowModalWarning{"ID_SCREENS_INVENTORY_BASE_OVERFLOW_MODAL_WARNING"};
// Gear and specials each have a pair of texts, a warning and a maximum. Keep the pairs parallel
// when adding another kind of item.
inline constexpr Text GearOverflowWarning{"ID_SCREENS_INVENTORY_BASE_OVERFLOW_GEAR_WARN"};
inline constexpr Text GearOverflowMax{"ID_SCREENS_INVENTORY_BASE_OVERFLOW_GEAR_MAX"};
inline constexpr Text SpecialOverflowWarning{"ID_SCREENS_INVENTORY_BASE_OVERFLOW_SPECIAL_WARN"};
inline constexpr Text SpecialOverflowMax{"ID_SCREENS_INVENTORY_BASE_OVERFLOW_SPECIAL_MAX"};
// Belongs to the error texts, unlike the overflow texts above.
inline constexpr Text InventoryFullMustDeliver{"ID_ERRORS_INVENTORY_BASE_FULL_MUST_DELIVER"};
inline constexpr Text RosterNoResultsWarning{"ID_COMMON_SORTING_BASE_FILTER_RESULT_NO_LEGENDS"};
// A reference, not a copy: it names the very object in SpecialMovesStrings, so a change there
// applies here as well. That object must remain a constant with static storage, or this line no
// longer compiles.
inline constexpr const Text& LevelWithValue = SpecialMovesStrings::LevelWithValue;
}  // namespace InventoryStrings

/// Sorting and filters.
namespace SortingStrings {
// Filter, sort by, filter rules and filter cards occur only in this namespace. The other fourteen
// entries repeat IDs that InventoryStrings also has, so an ID that is renamed must be changed in
// both.
inline constexpr Text FilterText{"ID_COMMON_SORTING_BASE_FILTER"};
inline constexpr Text SortByText{"ID_COMMON_SORTING_BASE_SORT_BY"};
inline constexpr Text SortOptionsText{"ID_COMMON_SORTING_BASE_SORT_OPTIONS"};
inline constexpr Text SortOrderText{"ID_COMMON_SORTING_BASE_SORT_ORDER"};
inline constexpr Text FilterRulesText{"ID_COMMON_SORTING_BASE_FILTER_RULES"};
inline constexpr Text NameText{"ID_COMMON_SORTING_BASE_NAME"};
// Here the English wording is on this side: InventoryStrings::Acquired has the same ID without it.
// The same goes for TypeText and InventoryStrings::Type.
inline constexpr Text AcquiredText{"ID_COMMON_SORTING_BASE_ACQUIRED", "Acquired"};
inline constexpr Text AscendingText{"ID_COMMON_SORTING_BASE_ASCENDING"};
inline constexpr Text DescendingText{"ID_COMMON_SORTING_BASE_DESCENDING"};
inline constexpr Text TypeText{"ID_COMMON_SORTING_BASE_TYPE", "type"};
inline constexpr Text RarityText{"ID_COMMON_SORTING_BASE_RARITY"};
inline constexpr Text FilterCardsText{"ID_COMMON_SORTING_BASE_FILTER_CARDS"};
inline constexpr Text LevelRangeText{"ID_COMMON_SORTING_BASE_LEVEL_RANGE"};
inline constexpr Text CostText{"ID_COMMON_SORTING_BASE_COST"};
inline constexpr Text DamagePercentText{"ID_COMMON_SORTING_BASE_DAMAGE_PERCENT"};
inline constexpr Text TimeText{"ID_COMMON_SORTING_BASE_TIME"};
inline constexpr Text StatusText{"ID_COMMON_SORTING_BASE_STATUS"};
inline constexpr Text DefaultText{"ID_COMMON_SORTING_BASE_DEFAULT"};
}  // namespace SortingStrings

/// Consumables for missions.
namespace ConsumableStrings {
inline constexpr Text UseItem{"ID_COMMON_TITLES_BASE_USE_ITEM"};
inline constexpr Text RecoveryItem{"ID_SCREENS_MISSIONS_BASE_RECOVERY_ITEM"};
inline constexpr Text BoostItem{"ID_SCREENS_MISSIONS_BASE_BOOST_ITEM"};
inline constexpr Text MaxHealth{"ID_SCREENS_MISSIONS_BASE_MAX_HEALTH"};
// One legend and several legends have separate texts. Nothing here counts, so the caller chooses
// by the number of legends.
inline constexpr Text ReviveSingle{"ID_SCREENS_MISSIONS_BASE_LEGEND_REVIVE_SINGLE"};
inline constexpr Text ReviveMulti{"ID_SCREENS_MISSIONS_BASE_LEGEND_REVIVE_MULTI"};
inline constexpr Text SelectToUse{"ID_SCREENS_MISSIONS_BASE_SELECT_TO_USE"};
// MissionStrings::Revive has the same ID.
inline constexpr Text Revive{"ID_SCREENS_MISSIONS_BASE_REVIVE"};
inline constexpr Text CombatBoosts{"ID_SCREENS_MISSIONS_BASE_COMBAT_BOOSTS"};
inline constexpr Text Recovery{"ID_SCREENS_MISSIONS_BASE_RECOVERY"};
}  // namespace ConsumableStrings

}  // namespace ui
