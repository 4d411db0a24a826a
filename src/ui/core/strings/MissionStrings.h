/*
 * Names the text IDs for missions, objectives, the battle pass and the inbox as compile-time
 * constants. Most entries hold just an ID. The inbox also builds on CommonStrings in two ways: it
 * refers to a shared text as it stands, or takes only its ID and adds title case from StringUtils.
 * Because of this, the two includes are needed even though the other namespaces use nothing but
 * Text.
 */
#pragma once

#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/strings/Text.h"

namespace ui {

/// Missions.
namespace MissionStrings {
inline constexpr Text MissionSelect{"ID_COMMON_TITLES_BASE_MISSION_SELECT"};
inline constexpr Text MissionComplete{"ID_SCREENS_MISSIONS_BASE_MISSION_COMPLETE"};
inline constexpr Text MissionFailed{"ID_SCREENS_MISSIONS_BASE_MISSION_FAILED"};
// MissionRewards and CompletionRewards are similar but have IDs of their own. Check the ID, not
// just the name, before replacing one by another.
inline constexpr Text MissionCompletionRewards{
    "ID_SCREENS_MISSIONS_BASE_MISSION_COMPLETION_REWARDS"};
inline constexpr Text MissionRewards{"ID_SCREENS_MISSIONS_BASE_MISSION_REWARDS"};
inline constexpr Text ClaimRewards{"ID_SCREENS_MISSIONS_BASE_CLAIM_REWARDS"};
inline constexpr Text FightRewards{"ID_SCREENS_MISSIONS_BASE_FIGHT_REWARDS"};
inline constexpr Text Ambush{"ID_SCREENS_MISSIONS_BASE_AMBUSH"};
// ClaimDesc and InsufficientClaimDesc are alternatives for the same spot in the claim flow: one
// explains the price, the other that the player has too little. InsufficientCurrencyToClaim below
// is a third text with its own ID.
inline constexpr Text ClaimDesc{"ID_SCREENS_MISSIONS_BASE_USE_TO_CLAIM"};
inline constexpr Text InsufficientClaimDesc{"ID_SCREENS_MISSIONS_BASE_INSUFFICIENT_TO_CLAIM"};
inline constexpr Text SelectTeam{"ID_SCREENS_MISSIONS_BASE_SELECT_TEAM"};
// Leaving and abandoning are distinct actions, each with its own title and description. The ID of
// the description for abandoning says QUIT, so a search for ABANDON does not find it.
inline constexpr Text LeaveMission{"ID_SCREENS_MISSIONS_BASE_LEAVE_MISSION"};
inline constexpr Text LeaveMissionDesc{"ID_SCREENS_MISSIONS_BASE_LEAVE_REWARDS_DESCRIPTION"};
inline constexpr Text Abandon{"ID_COMMON_BUTTONS_BASE_ABANDON"};
inline constexpr Text AbandonMission{"ID_SCREENS_MISSIONS_BASE_ABANDON_MISSION"};
inline constexpr Text AbandonMissionDesc{"ID_SCREENS_MISSIONS_BASE_QUIT_REWARDS_DESCRIPTION"};
inline constexpr Text RewardCollectionCost{"ID_SCREENS_MISSIONS_BASE_REWARD_COST"};
inline constexpr Text CompletionRewards{"ID_SCREENS_MISSIONS_BASE_COMPLETION_REWARDS"};
inline constexpr Text KnockedOut{"ID_SCREENS_MISSIONS_BASE_KNOCKED_OUT"};
inline constexpr Text KnockedOutDesc{"ID_SCREENS_MISSIONS_BASE_KNOCKED_OUT_DESCRIPTION"};
// Shares its ID with ConsumableStrings::Revive, so the word is the same on a consumable and in a
// mission.
inline constexpr Text Revive{"ID_SCREENS_MISSIONS_BASE_REVIVE"};
inline constexpr Text Fight{"ID_SCREENS_MISSIONS_BASE_FIGHT"};
inline constexpr Text Reward{"ID_SCREENS_MISSIONS_BASE_REWARD"};
// Modifiers exist as a general word, for a mission and for a single fight. These are whole texts
// and are not put together from parts, since word order differs between languages.
inline constexpr Text MissionModifiers{"ID_SCREENS_MISSIONS_BASE_MISSION_MODIFIERS"};
inline constexpr Text ModifiersDesc{"ID_SCREENS_MISSIONS_BASE_MODIFIERS_DESCRIPTION"};
inline constexpr Text Modifiers{"ID_SCREENS_MISSIONS_BASE_MODIFIERS"};
inline constexpr Text FightModifiers{"ID_SCREENS_MISSIONS_BASE_FIGHT_MODIFIERS"};
inline constexpr Text Mission{"ID_SCREENS_MISSIONS_BASE_MISSION"};
inline constexpr Text PlayAgain{"ID_SCREENS_MISSIONS_BASE_PLAY_AGAIN"};
inline constexpr Text SelectLegends{"ID_COMMON_TITLES_BASE_SELECT_LEGENDS"};
// Three different conditions for unlocking follow. The ID of this one does not mention a fight, so
// the constant's name is the only hint to its use.
inline constexpr Text CompleteFightUnlock{"ID_SCREENS_MISSIONS_BASE_COMPLETE_TO_UNLOCK"};
inline constexpr Text CompletePreviousUnlock{"ID_SCREENS_MISSIONS_BASE_COMPLETE_PREVIOUS"};
inline constexpr Text CompleteMissionUnlock{"ID_SCREENS_MISSIONS_BASE_COMPLETE_MISSION_UNLOCK"};
inline constexpr Text SelectRewardOptions{"ID_SCREENS_MISSIONS_BASE_SELECT_REWARD_OPTIONS"};
inline constexpr Text TopCharactersUsed{"ID_SCREENS_MISSIONS_BASE_TOP_CHARACTERS_USED"};
inline constexpr Text KeepPlayingRewards{"ID_SCREENS_MISSIONS_BASE_KEEP_PLAYING_REWARDS"};
inline constexpr Text CompleteRewards{"ID_SCREENS_MISSIONS_BASE_COMPLETE_FOR_REWARDS"};
inline constexpr Text PossibleRewards{"ID_SCREENS_MISSIONS_BASE_POSSIBLE_REWARDS"};
inline constexpr Text MissionRequirements{"ID_SCREENS_MISSIONS_BASE_MISSION_REQUIREMENTS"};
inline constexpr Text MissionGateNodeRequirements{
    "ID_SCREENS_MISSIONS_BASE_GATE_NODE_REQUIREMENTS"};
inline constexpr Text ViewMap{"ID_SCREENS_MISSIONS_BASE_VIEW_MAP"};
inline constexpr Text Prepare{"ID_SCREENS_MISSIONS_BASE_PREPARE"};
// This notice and the dialog entries after it concern a mission that is already running. StartNew
// and GoToMission are the two ways on from there.
inline constexpr Text AnotherMissionInProgress{"ID_SCREENS_MISSIONS_BASE_IN_PROGRESS"};
inline constexpr Text MissionInProgressTitle{"ID_SCREENS_MISSIONS_BASE_PROGRESS_MODAL_TITLE"};
inline constexpr Text MissionInProgressDesc{"ID_SCREENS_MISSIONS_BASE_PROGRESS_MODAL_DESCRIPTION"};
inline constexpr Text StartNew{"ID_SCREENS_MISSIONS_BASE_START_NEW"};
inline constexpr Text GoToMission{"ID_SCREENS_MISSIONS_BASE_GO_TO"};
inline constexpr Text MissionTypeStory{"ID_SCREENS_MISSIONS_BASE_STORY"};
// The ID says SEASONAL where the name says event. BattlePassStrings::SeasonalText is a different
// text from the battle pass group.
inline constexpr Text MissionTypeEvent{"ID_SCREENS_MISSIONS_BASE_SEASONAL"};
inline constexpr Text DailyRifts{"ID_FTE_COMMON_BASE_RIFTS_DAILY"};
inline constexpr Text WeeklyRifts{"ID_FTE_COMMON_BASE_RIFTS_WEEKLY"};
inline constexpr Text KnockedOutLegendWarning{"ID_SCREENS_MISSIONS_BASE_KNOCKED_OUT_WARNING"};
inline constexpr Text InsufficientCurrencyToClaim{"ID_SCREENS_MISSIONS_BASE_STILL_PLAY"};
// A duration of one fight has its own text, because a plural pattern would read wrongly with 1.
// The caller must check for 1 and use DurationInOneFight then; other numbers go with this entry.
inline constexpr Text DurationInFights{"ID_SCREENS_MISSIONS_BASE_DURATION_IN_FIGHTS"};
inline constexpr Text DurationInOneFight{"ID_SCREENS_MISSIONS_BASE_DURATION_IN_ONE_FIGHT"};
}  // namespace MissionStrings

/// Objectives.
namespace ObjectivesStrings {
// Two IDs for achievements: this one belongs to the objectives screen, and AchievementsTitle to
// the common screen titles. They may be worded differently.
inline constexpr Text Achievements{"ID_SCREENS_OBJECTIVES_BASE_ACHIEVEMENTS"};
inline constexpr Text AchievementsTitle{"ID_COMMON_TITLES_BASE_ACHIEVEMENTS"};
// The plain word, while ObjectivesCompleted below has a separate ID and speaks of objectives.
inline constexpr Text Completed{"ID_SCREENS_OBJECTIVES_BASE_COMPLETED"};
inline constexpr Text Daily{"ID_SCREENS_OBJECTIVES_BASE_DAILY"};
inline constexpr Text DailyTimerFormat{"ID_SCREENS_OBJECTIVES_BASE_DAILY_TIMER_FORMAT"};
inline constexpr Text ObjectivesCompleted{"ID_SCREENS_OBJECTIVES_BASE_COMPLETED_OBJECTIVES"};
inline constexpr Text Objectives{"ID_COMMON_TITLES_BASE_OBJECTIVES"};
inline constexpr Text ObjectivesUnclaimed{"ID_SCREENS_OBJECTIVES_BASE_OBJECTIVES_UNCLAIMED"};
// Comes from the boot texts, so changing this pattern affects more than objectives.
inline constexpr Text ProgressFormat{"ID_COMMON_BOOT_BASE_PROGRESS_FORMAT"};
inline constexpr Text Tasks{"ID_SCREENS_OBJECTIVES_BASE_TASKS"};
}  // namespace ObjectivesStrings

/// The battle pass, whose premium track players know as Heroic.
namespace BattlePassStrings {
inline constexpr Text BattlePassText{"ID_COMMON_TITLES_BASE_BATTLE_PASS"};
inline constexpr Text BattlePassObjectivesText{"ID_COMMON_TITLES_BASE_BATTLE_PASS_OBJECTIVES"};
// The same ID as ObjectivesStrings::Objectives, so the battle pass and the objectives screen share
// one translation.
inline constexpr Text ObjectivesText{"ID_COMMON_TITLES_BASE_OBJECTIVES"};
// The constants say premium throughout, also where an ID says HEROIC, as in PremiumUnlocked below.
// A search for one word alone misses entries.
inline constexpr Text UnlockPremiumText{"ID_SCREENS_BATTLEPASS_BASE_UNLOCK_PREMIUM"};
inline constexpr Text PremiumText{"ID_SCREENS_BATTLEPASS_BASE_PREMIUM"};
inline constexpr Text FreeText{"ID_COMMON_SCREENS_BASE_FREE"};
inline constexpr Text AvailableInText{"ID_SCREENS_BATTLEPASS_BASE_AVAILABLE_TIME"};
inline constexpr Text PremiumTooltipText{"ID_SCREENS_BATTLEPASS_BASE_PREMIUM_TOOLTIP"};
inline constexpr Text CompleteText{"ID_SCREENS_BATTLEPASS_BASE_COMPLETE"};
inline constexpr Text SeasonEndTitleText{"ID_SCREENS_BATTLEPASS_BASE_SEASON_END_TITLE"};
inline constexpr Text SeasonEndDescText{"ID_SCREENS_BATTLEPASS_BASE_SEASON_END_DESCRIPTION"};
inline constexpr Text UnlockLevelsTitleText{"ID_SCREENS_BATTLEPASS_BASE_UNLOCK_LEVELS_TITLE"};
inline constexpr Text UnlockLevelsDescText{"ID_SCREENS_BATTLEPASS_BASE_UNLOCK_LEVELS_DESCRIPTION"};
inline constexpr Text UnlockLevelsAdvanceText{"ID_SCREENS_BATTLEPASS_BASE_UNLOCK_LEVELS_ADVANCE"};
inline constexpr Text PurchaseBonusText{"ID_SCREENS_BATTLEPASS_BASE_PURCHASE_BONUS"};
inline constexpr Text NewObjectivesInText{"ID_SCREENS_BATTLEPASS_BASE_NEW_OBJECTIVES_IN"};
inline constexpr Text WeeklyText{"ID_SCREENS_BATTLEPASS_BASE_WEEKLY"};
inline constexpr Text SeasonalText{"ID_SCREENS_BATTLEPASS_BASE_SEASONAL"};
// The entries from here to LvlText use common IDs, which are not specific to the battle pass. Give
// the battle pass an ID of its own if its wording has to differ.
inline constexpr Text ComingSoonText{"ID_COMMON_SCREENS_BASE_COMING_SOON"};
inline constexpr Text MaxText{"ID_COMMON_SCREENS_BASE_MAX"};
inline constexpr Text LvlText{"ID_COMMON_SCREENS_BASE_LEVEL_ABRV"};
inline constexpr Text BuyText{"ID_SCREENS_STORE_BASE_BUY"};
inline constexpr Text Legend{"ID_COMMON_HEROES_BASE_LEGEND"};
inline constexpr Text PremiumUnlocked{"ID_SCREENS_BANNERS_BASE_HEROIC_UNLOCKED"};
inline constexpr Text ClaimNLevels{"ID_SCREENS_BATTLEPASS_BASE_CLAIM_N_LEVELS"};
}  // namespace BattlePassStrings

/// The inbox.
namespace InboxStrings {
// The filters and actions up to LinkFallback are worded for the inbox alone. Claiming and reading
// everything in one step has its own text, apart from ActionReadAll and from ActionClaimAll below.
inline constexpr Text FilterAllMail{"ID_SCREENS_INBOX_FILTER_ALL_MAIL"};
inline constexpr Text FilterNotices{"ID_SCREENS_INBOX_FILTER_NOTICES"};
inline constexpr Text ActionClaimReadAll{"ID_SCREENS_INBOX_ACTION_CLAIM_READ_ALL"};
inline constexpr Text ActionReadAll{"ID_SCREENS_INBOX_ACTION_READ_ALL"};
inline constexpr Text ActionDeleteRead{"ID_SCREENS_INBOX_ACTION_DELETE_READ"};
inline constexpr Text LinkFallback{"ID_SCREENS_INBOX_LINK_FALLBACK"};
// The five references name the objects in CommonStrings themselves, so these labels follow any
// change made there. To reword one for the inbox only, replace the reference with a Text that has
// its own ID.
inline constexpr const Text& FilterRewards = CommonStrings::RewardsText;
inline constexpr const Text& ActionClaimAll = CommonStrings::ClaimAllText;
inline constexpr const Text& ActionClaim = CommonStrings::ClaimText;
inline constexpr const Text& ActionDelete = CommonStrings::DeleteText;
inline constexpr const Text& ActionCta = CommonStrings::GoText;
// A new Text and not a reference, because the inbox wants title case. Only the ID is taken over:
// the second argument is left empty, and any wording or formatter set on the common entry does not
// carry across.
inline constexpr Text TimerPrefix{
    CommonStrings::TimerExpiresPrefix.Id, {}, StringUtils::FormatTitleCase};
// Built like TimerPrefix, so that both timer texts have the same capitalisation.
inline constexpr Text TimerExpired{CommonStrings::Expired.Id, {}, StringUtils::FormatTitleCase};
}  // namespace InboxStrings

}  // namespace ui
