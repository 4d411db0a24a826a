/*
 * Names the texts for trials as compile-time constants that hold ids. Each is looked up in the
 * player's language when it is converted to `std::string`, and again at the next conversion.
 * `TrialsFormat` fills in the formats for runs left, tier and rank. The other formats are left to
 * their callers, whose arguments must match the numbered placeholders.
 */
#pragma once

#include "ui/core/strings/Text.h"

namespace ui {

/// Trials. To players, points are "cinders", and cashing them out is "offering" them. "Embers" undo
/// a loss.
namespace TrialsStrings {
// `TrialsFormat` has functions called `Title` and `Points`. Code with `using namespace` for both
// namespaces finds these names ambiguous and has to qualify them.
inline constexpr Text Title{"ID_COMMON_TITLES_BASE_TRIALS"};
inline constexpr Text EnterTrial{"ID_SCREENS_TRIALS_BASE_ENTER_TRIAL"};
// The id of a common button, so its translation isn't specific to trials.
inline constexpr Text ContinueTrial{"ID_COMMON_BUTTONS_BASE_CONTINUE"};
inline constexpr Text CashOut{"ID_SCREENS_TRIALS_BASE_CASH_OUT"};
inline constexpr Text Recover{"ID_SCREENS_TRIALS_BASE_RECOVER"};
inline constexpr Text Streak{"ID_SCREENS_TRIALS_BASE_STREAK"};
inline constexpr Text Points{"ID_SCREENS_TRIALS_BASE_POINTS"};
inline constexpr Text NextMilestone{"ID_SCREENS_TRIALS_BASE_NEXT_MILESTONE"};
inline constexpr Text Challenge{"ID_SCREENS_TRIALS_BASE_CHALLENGE"};
inline constexpr Text LossPending{"ID_SCREENS_TRIALS_BASE_STATUS_LOSS_PENDING"};
// Borrowed from the screen for selecting fighters, so a new wording there appears here, too.
inline constexpr Text Heals{"ID_SCREENS_FIGHTERSELECT_BASE_HEAL"};
inline constexpr Text WorthOnAWin{"ID_SCREENS_TRIALS_BASE_WORTH_ON_A_WIN"};
inline constexpr Text TierValue{"ID_SCREENS_TRIALS_BASE_TIER_VALUE"};
inline constexpr Text TeamEnergy{"ID_SCREENS_TRIALS_BASE_TEAM_ENERGY"};
inline constexpr Text TierClearBonus{"ID_SCREENS_TRIALS_BASE_TIER_CLEAR_BONUS"};
inline constexpr Text TierReward{"ID_SCREENS_TRIALS_BASE_TIER_REWARD"};
/// Its arguments are the cost in embers, the cinders and the streak.
inline constexpr Text RecoverModalTextFormat{"ID_SCREENS_TRIALS_BASE_RECOVERY_MODAL_TEXT_FORMAT"};
inline constexpr Text PointsOnWin{"ID_SCREENS_TRIALS_BASE_POINTS_ON_WIN"};
inline constexpr Text ConfirmCashoutTitle{"ID_SCREENS_TRIALS_BASE_CONFIRM_CASHOUT_TITLE"};
inline constexpr Text ConfirmCashoutBody{"ID_SCREENS_TRIALS_BASE_CONFIRM_CASHOUT_BODY"};
/// Its arguments are the points of this run and of the best run.
inline constexpr Text ConfirmCashoutBestRunFormat{
    "ID_SCREENS_TRIALS_BASE_CONFIRM_CASHOUT_BEST_RUN_FORMAT"};
// The last run has a separate text, `ConfirmCashoutLastRun`, so a translation of this format need
// not cover that case.
inline constexpr Text ConfirmCashoutRunsLeftFormat{
    "ID_SCREENS_TRIALS_BASE_CONFIRM_CASHOUT_RUNS_LEFT_FORMAT"};
inline constexpr Text ConfirmCashoutLastRun{"ID_SCREENS_TRIALS_BASE_CONFIRM_CASHOUT_LAST_RUN"};
inline constexpr Text LockedFightTitle{"ID_SCREENS_TRIALS_BASE_LOCKED_FIGHT_TITLE"};
inline constexpr Text LockedFightBody{"ID_SCREENS_TRIALS_BASE_LOCKED_FIGHT_BODY"};
inline constexpr Text LockedFightAbandon{"ID_SCREENS_TRIALS_BASE_LOCKED_FIGHT_ABANDON"};
inline constexpr Text FightInProgressTitle{"ID_SCREENS_TRIALS_BASE_FIGHT_IN_PROGRESS_TITLE"};
inline constexpr Text FightInProgressBody{"ID_SCREENS_TRIALS_BASE_FIGHT_IN_PROGRESS_BODY"};
/// Formatted by `TrialsFormat`, as are the last three.
inline constexpr Text RunsLeftFormat{"ID_SCREENS_TRIALS_BASE_RUNS_LEFT_FORMAT"};
// `TrialsFormat::RunsLeftText` doesn't switch to this text at zero but gives "RUNS LEFT: 0/3". A
// screen that wants this one has to check `RunsLeft` itself.
inline constexpr Text NoRunsLeft{"ID_SCREENS_TRIALS_BASE_NO_RUNS_LEFT"};
inline constexpr Text OutOfRunsBody{"ID_SCREENS_TRIALS_BASE_OUT_OF_RUNS_BODY"};
inline constexpr Text BestRunScoring{"ID_SCREENS_TRIALS_BASE_SCORING_BEST_RUN"};
inline constexpr Text MilestoneCompleteTitle{"ID_SCREENS_TRIALS_BASE_MILESTONE_COMPLETE_TITLE"};
inline constexpr Text MilestoneCompleteSubTitle{
    "ID_SCREENS_TRIALS_BASE_MILESTONE_COMPLETE_SUBTITLE"};
inline constexpr Text ModeDescriptionHint{"ID_SCREENS_TRIALS_BASE_MODE_DESCRIPTION_HINT"};
// The argument is the tier's index plus 1, so the index 0 gives "TIER 1".
inline constexpr Text TierFormat{"ID_SCREENS_TRIALS_BASE_TIER_FORMAT"};
// The argument is a text that already has its separators: 1234 gives "RANK #1,234".
inline constexpr Text RankFormat{"ID_SCREENS_TRIALS_BASE_RANK_FORMAT"};
// Shown as it is, without arguments, for ranks below 1.
inline constexpr Text RankUnranked{"ID_SCREENS_TRIALS_BASE_RANK_UNRANKED"};
}  // namespace TrialsStrings

}  // namespace ui
