/*
 * Names the texts for heroes, special moves and gear, plus the errors when equipping gear. The
 * constants follow the internal terms, while players read Legends, Super Moves and Runes, so names
 * and ids often differ in wording. Many ids repeat ones from the common texts or from another
 * namespace here, mostly as separate Text objects and once as a reference. Search by id rather
 * than by name before changing a text, because one id can serve several screens.
 */
#pragma once

#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/Text.h"

namespace ui {

/// Heroes, which players know as Legends.
namespace HeroStrings {
inline constexpr Text LegendsText{"ID_COMMON_HEROES_BASE_LEGENDS"};
// The code speaks of a class, but the id ends in ROLE.
inline constexpr Text ClassText{"ID_COMMON_HEROES_BASE_ROLE"};
inline constexpr Text RankText{"ID_COMMON_HEROES_BASE_RANK"};
inline constexpr Text PowerText{"ID_COMMON_HEROES_BASE_POWER"};
inline constexpr Text LevelText{"ID_COMMON_HEROES_BASE_LEVEL"};
// The four class texts have the same ids as those in CommonStrings, but GetClassStringFor reads
// the objects there, not these.
inline constexpr Text ResilienceText{"ID_COMMON_HEROES_BASE_RESILIENCE"};
inline constexpr Text AgileText{"ID_COMMON_HEROES_BASE_AGILE"};
inline constexpr Text TacticsText{"ID_COMMON_HEROES_BASE_TACTICS"};
inline constexpr Text MightText{"ID_COMMON_HEROES_BASE_MIGHT"};
inline constexpr Text MaxStatsText{"ID_COMMON_HEROES_BASE_MAX_STATS"};
// The id ends in POTENTIAL_MOVES, so search for that instead of the constant's name.
inline constexpr Text PotentialRewardsText{"ID_COMMON_HEROES_BASE_POTENTIAL_MOVES"};
inline constexpr Text DamageText{"ID_COMMON_HEROES_BASE_DAMAGE"};
inline constexpr Text HealthText{"ID_COMMON_HEROES_BASE_HEALTH"};
inline constexpr Text PowerRatingText{"ID_COMMON_HEROES_BASE_POWER_RATING"};
inline constexpr Text Attributes{"ID_SCREENS_HERO_DETAILS_ATTRIBUTES"};
inline constexpr Text Overview{"ID_SCREENS_HERO_DETAILS_OVERVIEW"};
// This id comes from the inventory group, unlike those of the neighbouring sections, which belong
// to the hero details.
inline constexpr Text Runes{"ID_SCREENS_INVENTORY_GEAR_RUNES"};
inline constexpr Text Costumes{"ID_SCREENS_HERO_DETAILS_COSTUMES"};
inline constexpr Text Bio{"ID_SCREENS_HERO_DETAILS_BIO"};
inline constexpr Text Specials{"ID_SCREENS_HERO_DETAILS_SPECIALS"};
inline constexpr Text Abilities{"ID_SCREENS_HERO_DETAILS_ABILITIES"};
// The id says gear where the constant says runes.
inline constexpr Text EquipRunes{"ID_COMMON_TITLES_BASE_EQUIP_GEAR"};
inline constexpr Text RankAndLevelUp{"ID_COMMON_TITLES_BASE_RANK_LEVEL"};
inline constexpr Text IncreaseLevelCap{"ID_SCREENS_HERO_DETAILS_INCREASE_LEVEL_CAP"};
// Has the same id as RuneStrings::ChooseMaterialsForRune, which lacks the literal. The {0} marks
// the place of an argument, so the text has to be formatted before it is shown.
inline constexpr Text ChooseMaterialsToLevelUp{"ID_SCREENS_RUNES_BASE_MATERIALS_FOR_RUNE",
                                               "Choose Materials to Level Up {0}"};
// Separate from IncreaseLevelCap above and MaxLevelReached below, which have ids of their own.
inline constexpr Text MaxLevelIncreaseTo{"ID_SCREENS_HERO_DETAILS_MAX_LEVEL_INCREASE_TO"};
// Description and title of ranking up. The button text RankUp has a different id.
inline constexpr Text RankUpDescription{"ID_SCREENS_HERO_DETAILS_RANKUP_DESCRIPTION"};
inline constexpr Text RankUpTitle{"ID_SCREENS_HERO_DETAILS_RANKUP_TITLE"};
inline constexpr Text MaxLevelReached{"ID_SCREENS_HERO_DETAILS_MAX_LEVEL_REACHED"};
inline constexpr Text PreviewScreenTitle{"ID_SCREENS_HERO_PREVIEW_BASE_SCREEN_TITLE"};
inline constexpr Text Alignment{"ID_COMMON_HEROES_BASE_ALIGNMENT"};
inline constexpr Text Species{"ID_COMMON_HEROES_BASE_SPECIES"};
inline constexpr Text Properties{"ID_COMMON_HEROES_BASE_PROPERTIES"};
inline constexpr Text Teams{"ID_COMMON_HEROES_BASE_TEAMS"};
// The id belongs to the tooltips, so this is an explanation rather than a label.
inline constexpr Text UpgradeBlocked{"ID_TOOLTIPS_DEFAULT_HERO_UPGRADE_BLOCKED_DESC"};
// Has the same id as CommonStrings::RankUpText, which converts its text to upper case. Use this
// one where the case should stay as written.
inline constexpr Text RankUp{"ID_COMMON_BUTTONS_BASE_RANK_UP", "Rank Up"};
inline constexpr Text LevelUp{"ID_COMMON_BUTTONS_BASE_LEVEL_UP"};
// Special and core abilities each have a tooltip below; oversurge abilities have none here.
inline constexpr Text SpecialAbilities{"ID_COMMON_HEROES_BASE_SPECIAL_ABILITIES"};
inline constexpr Text CoreAbilities{"ID_COMMON_HEROES_BASE_CORE_ABILITIES"};
inline constexpr Text OversurgeAbilities{"ID_COMMON_HEROES_BASE_OVERSURGE_ABILITIES"};
inline constexpr Text CoreAbilitiesTooltip{"ID_COMMON_HEROES_BASE_CORE_ABILITIES_TOOLTIP"};
inline constexpr Text SpecialAbilitiesTooltip{"ID_COMMON_HEROES_BASE_SPECIAL_ABILITIES_TOOLTIP"};
// The errors from here on come in pairs of title and description. Keep the two of a pair together,
// since nothing in the types links them.
inline constexpr Text ErrorLegendInMissionTitle{"ID_ERRORS_HERO_BASE_LEGEND_IN_MISSION_TITLE"};
inline constexpr Text ErrorLegendInMissionDesc{"ID_ERRORS_HERO_BASE_LEGEND_IN_MISSION_DESC"};
inline constexpr Text ErrorSameSpecialMovesEquippedTitle{
    "ID_ERRORS_HERO_BASE_SAME_SPECIAL_MOVES_EQUIPPED_TITLE"};
inline constexpr Text ErrorSameSpecialMovesEquippedDesc{
    "ID_ERRORS_HERO_BASE_SAME_SPECIAL_MOVES_EQUIPPED_DESC"};
// Being locked and being equipped twice are separate errors, although both concern special moves.
inline constexpr Text ErrorSpecialMoveLockedTitle{"ID_ERRORS_HERO_BASE_SPECIAL_MOVE_LOCKED_TITLE"};
inline constexpr Text ErrorSpecialMoveLockedDesc{"ID_ERRORS_HERO_BASE_SPECIAL_MOVE_LOCKED_DESC"};
// The id leaves out the word CHARACTER that the constant has.
inline constexpr Text ErrorCharacterKillswitchedTitle{"ID_ERRORS_HERO_BASE_KILLSWITCHED_TITLE"};
inline constexpr Text ErrorCharacterKillswitchedDesc{"ID_ERRORS_HERO_BASE_KILLSWITCHED_DESC"};
inline constexpr Text ErrorDuplicateLegendTitle{"ID_ERRORS_HERO_BASE_DUPLICATE_LEGEND_TITLE"};
inline constexpr Text ErrorDuplicateLegendDesc{"ID_ERRORS_HERO_BASE_DUPLICATE_LEGEND_DESC"};
}  // namespace HeroStrings

/// Special moves, which players know as Super Moves.
namespace SpecialMovesStrings {
// The screen and the banner of an upgrade have separate titles.
inline constexpr Text UpgradeScreenTitle{"ID_SCREENS_SPECIALMOVE_UPGRADE_SCREEN_TITLE"};
inline constexpr Text UpgradeBannerTitle{"ID_SCREENS_SPECIALMOVE_UPGRADE_BANNER_TITLE"};
// RuneStrings::LevelWithValue uses this id too, so a change to the text for special moves also
// reaches runes.
inline constexpr Text LevelWithValue{"ID_SCREENS_SPECIALMOVE_BASE_LEVEL"};
// Title, description and accept button of the upgrade dialog. Its reject button is
// UpgradeConfirmationReject at the end of the namespace.
inline constexpr Text UpgradeConfirmationTitle{"ID_SCREENS_SPECIALMOVE_UPGRADE_CONFIRMATION_TITLE"};
inline constexpr Text UpgradeConfirmationDescription{
    "ID_SCREENS_SPECIALMOVE_UPGRADE_CONFIRMATION_DESCRIPTION"};
inline constexpr Text UpgradeConfirmationAccept{
    "ID_SCREENS_SPECIALMOVE_UPGRADE_CONFIRMATION_ACCEPT"};
// CommonStrings::UpgradeText has the same id together with a literal.
inline constexpr Text Upgrade{"ID_COMMON_SCREENS_BASE_UPGRADE"};
inline constexpr Text Unlock{"ID_COMMON_SCREENS_BASE_UNLOCK"};
inline constexpr Text Cancel{"ID_COMMON_BUTTONS_BASE_CANCEL"};
inline constexpr Text Equip{"ID_COMMON_BUTTONS_BASE_EQUIP"};
inline constexpr Text Swap{"ID_COMMON_BUTTONS_BASE_SWAP"};
// The id comes from the sorting of skins and differs from that of CommonStrings::UnequipText, so
// the two can read differently.
inline constexpr Text Unequip{"ID_SCREENS_HERODETAILS_HERODETAILS_SKINS_SORT_UNEQUIP"};
// The ids show that this tooltip and the next are about a mission: one for swapping, one for
// equipping.
inline constexpr Text CannotSwapTooltip{"ID_SCREENS_SPECIALMOVE_TOOLTIPS_SWAP_IN_MISSION_TOOLTIP"};
inline constexpr Text CannotEquipTooltip{
    "ID_SCREENS_SPECIALMOVE_TOOLTIPS_EQUIP_IN_MISSION_TOOLTIP"};
// Equipping and rebinding each have their own title and description, so a dialog must not mix
// them.
inline constexpr Text EquipModalTitle{"ID_SCREENS_SPECIALMOVE_BASE_EQUIP_CONFIRM_TITLE"};
inline constexpr Text EquipModalDescription{
    "ID_SCREENS_SPECIALMOVE_BASE_EQUIP_CONFIRM_DESCRIPTION"};
inline constexpr Text RebindModalTitle{"ID_SCREENS_SPECIALMOVE_BASE_REBIND_CONFIRM_TITLE"};
inline constexpr Text RebindModalDescription{
    "ID_SCREENS_SPECIALMOVE_BASE_REBIND_CONFIRM_DESCRIPTION"};
inline constexpr Text EquippedBy{"ID_SCREENS_INVENTORY_BASE_EQUIPPED_BY"};
// The tooltip and the plain label BoundTo below are separate texts.
inline constexpr Text BoundToTooltip{"ID_SCREENS_SPECIALMOVE_TOOLTIPS_BOUND_TO_TOOLTIP"};
inline constexpr Text EquipTooltip{"ID_SCREENS_SPECIALMOVE_TOOLTIPS_EQUIP_TOOLTIP"};
inline constexpr Text InOtherSlotTooltip{"ID_SCREENS_SPECIALMOVE_TOOLTIPS_IN_OTHER_SLOT"};
inline constexpr Text TagsHeader{"ID_SCREENS_SPECIALMOVE_BASE_TAGS"};
inline constexpr Text BoundTo{"ID_SCREENS_SPECIALMOVE_BASE_BOUND_TO"};
inline constexpr Text SpecialPreviewDrawerInfo{"ID_SCREENS_SPECIALMOVE_PREVIEW_DRAWER_INFO"};
// The title and tooltip for an exclusive move; the one after them concerns an alternate legend.
inline constexpr Text SpecialPreviewDrawerExclusiveTitle{
    "ID_SCREENS_SPECIALMOVE_PREVIEW_DRAWER_EXCLUSIVE_TITLE"};
inline constexpr Text SpecialPreviewDrawerExclusiveTooltip{
    "ID_SCREENS_SPECIALMOVE_PREVIEW_DRAWER_EXCLUSIVE_TOOLTIP"};
inline constexpr Text SpecialPreviewDrawerAlternateLegendTooltip{
    "ID_SCREENS_SPECIALMOVE_PREVIEW_DRAWER_ALTERNATE_LEGEND_TOOLTIP"};
// A reference to the common object, not a copy, and the reason why this header needs
// CommonStrings.h. Cancel above has the same id but is an object of its own.
inline constexpr const Text& UpgradeConfirmationReject = CommonStrings::CancelText;
}  // namespace SpecialMovesStrings

/// Gear, which players know as Runes.
namespace RuneStrings {
inline constexpr Text SetBonus{"ID_SCREENS_RUNES_BASE_SET_BONUS"};
inline constexpr Text RuneSetPiece{"ID_SCREENS_RUNES_BASE_PIECE"};
inline constexpr Text Active{"ID_SCREENS_RUNES_BASE_ACTIVE"};
// The headers for active and inactive bonuses each have a counterpart for an empty list just
// below.
inline constexpr Text ActiveBonusHeader{"ID_SCREENS_RUNES_BASE_ACTIVE_BONUS_HEADER"};
inline constexpr Text InactiveBonusHeader{"ID_SCREENS_RUNES_BASE_INACTIVE_BONUS_HEADER"};
inline constexpr Text NoActiveBonuses{"ID_SCREENS_RUNES_BASE_NO_ACTIVE_BONUSES"};
inline constexpr Text NoInactiveBonuses{"ID_SCREENS_RUNES_BASE_NO_INACTIVE_BONUSES"};
// Not the same text as SetBonus at the top; the ids differ.
inline constexpr Text RuneSetBonus{"ID_SCREENS_RUNES_BASE_RUNE_SET_BONUS"};
inline constexpr Text RuneSet{"ID_SCREENS_RUNES_BASE_RUNE_SET"};
// Shares its id with CommonStrings::LVL.
inline constexpr Text LevelAbbrv{"ID_COMMON_SCREENS_BASE_LEVEL_ABRV"};
inline constexpr Text NoAdditionalEffects{"ID_SCREENS_RUNES_BASE_NO_EFFECTS"};
inline constexpr Text ChooseMaterialsForRune{"ID_SCREENS_RUNES_BASE_MATERIALS_FOR_RUNE"};
inline constexpr Text NoMaterials{"ID_SCREENS_RUNES_BASE_NO_MATERIALS"};
// HeroStrings::MaxLevelReached is the hero's counterpart, with a different id.
inline constexpr Text IsAtMaxLevel{"ID_SCREENS_RUNES_BASE_MAX_LEVEL"};
inline constexpr Text LevelUp{"ID_COMMON_BUTTONS_BASE_LEVEL_UP"};
inline constexpr Text Salvage{"ID_COMMON_BUTTONS_BASE_SALVAGE"};
inline constexpr Text SalvageDescription{"ID_SCREENS_INVENTORY_BASE_SALVAGE_DESCRIPTION"};
inline constexpr Text Unlocked{"ID_SCREENS_RUNES_BASE_UNLOCKED"};
inline constexpr Text ReachLvlUnlock{"ID_SCREENS_RUNES_BASE_REACH_LVL_UNLOCK"};
// This id and those of the two slot texts below belong to the hero details.
inline constexpr Text SubStats{"ID_SCREENS_HERO_DETAILS_SUBSTATS"};
// Two reasons with separate texts: the legend is in a mission, or the rune is.
inline constexpr Text LegendInMissionTooltip{"ID_SCREENS_RUNES_TOOLTIPS_LEGEND_IN_MISSION_TT"};
inline constexpr Text RuneInMissionTooltip{"ID_SCREENS_RUNES_TOOLTIPS_RUNE_IN_MISSION_TT"};
inline constexpr Text Slot{"ID_SCREENS_HERO_DETAILS_SLOT"};
inline constexpr Text SlotOf{"ID_SCREENS_HERO_DETAILS_SLOT_OF"};
inline constexpr Text UpgradeRunes{"ID_COMMON_TITLES_BASE_UPGRADE_GEAR"};
inline constexpr Text NoSetBonus{"ID_SCREENS_RUNES_BASE_NO_SET_BONUS"};
inline constexpr Text LevelWithValue{"ID_SCREENS_SPECIALMOVE_BASE_LEVEL"};
inline constexpr Text RuneSets{"ID_SCREENS_RUNES_BASE_RUNE_SETS"};
}  // namespace RuneStrings

/// Errors when equipping gear.
namespace GearStrings {
// One title serves the three descriptions below. The last is the general one, for failures that
// are neither a tag requirement nor a duplicate.
inline constexpr Text EquipFailedTitle{"ID_ERRORS_GEARS_BASE_EQUIP_FAILED_TITLE"};
inline constexpr Text EquipFailedTagRequirement{
    "ID_ERRORS_GEARS_BASE_EQUIP_FAILED_TAG_REQUIREMENT"};
inline constexpr Text EquipFailedDuplicate{"ID_ERRORS_GEARS_BASE_EQUIP_FAILED_DUPLICATE"};
inline constexpr Text EquipFailedDefault{"ID_ERRORS_GEARS_BASE_EQUIP_FAILED_DEFAULT"};
}  // namespace GearStrings

}  // namespace ui
