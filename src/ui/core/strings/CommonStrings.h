/*
 * Names the texts that many screens share, those of startup, and those of general and platform
 * errors. Each constant ties a C++ name to the id of a text, and some add a literal or a
 * conversion function. The ids are plain strings that the compiler doesn't check, so a misspelt
 * one still builds. Several ids appear under more than one name, here and in the hero texts, so a
 * change to the text behind an id shows up wherever any of those names is used.
 */
#pragma once

#include "ui/core/strings/StringUtils.h"
#include "ui/core/strings/Text.h"

namespace ui {

/// Texts that all screens share.
namespace CommonStrings {
inline constexpr Text ProcessingText{"ID_COMMON_SCREENS_BASE_PROCESSING"};
// The fight HUD has a constant of the same name with another id, so the two can be worded
// differently.
inline constexpr Text HitsText{"ID_COMMON_SCREENS_BASE_HITS"};
inline constexpr Text ResetText{"ID_COMMON_BUTTONS_BASE_RESET"};
inline constexpr Text SubmitText{"ID_COMMON_BUTTONS_BASE_SUBMIT"};
// SpecialMovesStrings::UpgradeConfirmationReject is a reference to this object, so changing it
// changes that dialog too.
inline constexpr Text CancelText{"ID_COMMON_BUTTONS_BASE_CANCEL"};
// ErrorStrings::TryAgain has an id of its own and doesn't follow this one.
inline constexpr Text TryAgainText{"ID_COMMON_BUTTONS_BASE_TRY_AGAIN"};
inline constexpr Text ViewResultsText{"ID_COMMON_BUTTONS_BASE_VIEW_RESULTS"};
inline constexpr Text FindMoreText{"ID_COMMON_BUTTONS_BASE_FIND_MORE"};
inline constexpr Text GetMoreText{"ID_COMMON_BUTTONS_BASE_GET_MORE"};
// HeroStrings::LevelUp and RuneStrings::LevelUp use this id as well.
inline constexpr Text LevelUpText{"ID_COMMON_BUTTONS_BASE_LEVEL_UP"};
// The empty second value leaves out the literal so that the conversion to upper case can be given
// third. HeroStrings::RankUp has the same id without the conversion.
inline constexpr Text RankUpText{"ID_COMMON_BUTTONS_BASE_RANK_UP", {}, StringUtils::ToUpper};
inline constexpr Text ViewProfileText{"ID_COMMON_BUTTONS_BASE_VIEW_PROFILE"};
inline constexpr Text StartText{"ID_COMMON_BUTTONS_BASE_START"};
inline constexpr Text ClearText{"ID_COMMON_BUTTONS_BASE_CLEAR"};
inline constexpr Text LeaveText{"ID_COMMON_BUTTONS_BASE_LEAVE"};
inline constexpr Text BackText{"ID_COMMON_BUTTONS_BASE_BACK"};
inline constexpr Text ClaimText{"ID_COMMON_BUTTONS_BASE_CLAIM"};
inline constexpr Text ClaimAllText{"ID_COMMON_BUTTONS_BASE_CLAIM_ALL"};
inline constexpr Text Collect{"ID_COMMON_BUTTONS_BASE_COLLECT"};
inline constexpr Text ContinueText{"ID_COMMON_BUTTONS_BASE_CONTINUE"};
inline constexpr Text GoText{"ID_COMMON_BUTTONS_BASE_GO"};
inline constexpr Text SalvageText{"ID_COMMON_BUTTONS_BASE_SALVAGE"};
inline constexpr Text EquipText{"ID_COMMON_BUTTONS_BASE_EQUIP"};
// SpecialMovesStrings::Unequip uses a different id, unlike Equip and Swap there, which share
// theirs with this namespace.
inline constexpr Text UnequipText{"ID_COMMON_BUTTONS_BASE_UNEQUIP"};
inline constexpr Text DeleteText{"ID_COMMON_BUTTONS_BASE_DELETE"};
inline constexpr Text Swap{"ID_COMMON_BUTTONS_BASE_SWAP"};
inline constexpr Text ActivateText{"ID_COMMON_BUTTONS_BASE_ACTIVATE"};
inline constexpr Text UpdateText{"ID_COMMON_BUTTONS_BASE_UPDATE"};
// Shares its id with BootStrings::Confirm, but carries a literal that the other lacks.
inline constexpr Text ConfirmText{"ID_COMMON_BOOT_BASE_CONFIRM", "CONFIRM"};
inline constexpr Text Max{"ID_COMMON_SCREENS_BASE_MAX"};
inline constexpr Text RewardsText{"ID_COMMON_SCREENS_BASE_REWARDS"};
inline constexpr Text FeatureUnlockedText{"ID_COMMON_SCREENS_BASE_FEATURE_UNLOCKED"};
inline constexpr Text CostsText{"ID_COMMON_SCREENS_BASE_COSTS"};
inline constexpr Text Locked{"ID_COMMON_SCREENS_BASE_LOCKED"};
inline constexpr Text Free{"ID_COMMON_SCREENS_BASE_FREE"};
inline constexpr Text XP{"ID_COMMON_SCREENS_BASE_XP"};
inline constexpr Text None{"ID_COMMON_SCREENS_BASE_NONE"};
/// Stands in for a missing player name.
inline constexpr Text Player{"ID_COMMON_SCREENS_BASE_PLAYER"};
inline constexpr Text Requirements{"ID_COMMON_SCREENS_BASE_REQUIREMENTS"};
// The bare abbreviation. The next constant has its own id for the abbreviation with a value, so
// the two are not interchangeable.
inline constexpr Text LVL{"ID_COMMON_SCREENS_BASE_LEVEL_ABRV"};
inline constexpr Text LVLWithValue{"ID_COMMON_SCREENS_BASE_LVL_WITH_VALUE"};
inline constexpr Text RankWithValue{"ID_COMMON_SCREENS_BASE_RANK_WITH_VALUE"};
inline constexpr Text Exclusive{"ID_COMMON_SCREENS_BASE_EXCLUSIVE"};
inline constexpr Text SocialTitle{"ID_COMMON_TITLES_BASE_SOCIAL"};
// The title differs for future, current and past, so there are three ids to keep in step.
inline constexpr Text NofMFutureTitle{"ID_SCREENS_MISSIONS_BASE_NOFM_FUTURE_TITLE"};
inline constexpr Text NofMCurrentTitle{"ID_SCREENS_MISSIONS_BASE_NOFM_CURRENT_TITLE"};
inline constexpr Text NofMPastTitle{"ID_SCREENS_MISSIONS_BASE_NOFM_PAST_TITLE"};
// Remaining and made selections are separate formats; using one for the other would turn the
// meaning of the number around.
inline constexpr Text NofMSelectionsRemainingFormat{
    "ID_SCREENS_MISSIONS_BASE_NOFM_SELECTIONS_REMAINING_FORMAT"};
inline constexpr Text NofMSelectionsMadeFormat{
    "ID_SCREENS_MISSIONS_BASE_NOFM_SELECTIONS_MADE_FORMAT"};
// SpecialMovesStrings::Upgrade has the same id without the literal.
inline constexpr Text UpgradeText{"ID_COMMON_SCREENS_BASE_UPGRADE", "Upgrade"};
// Expired and Ended are separate ids, as are the prefixes for expiring and ending below, so choose
// the pair that fits the timer.
inline constexpr Text Expired{"ID_COMMON_TIMING_BASE_EXPIRED"};
inline constexpr Text TimerExpiresPrefix{"ID_COMMON_TIMING_BASE_EXPIRES_PREFIX"};
inline constexpr Text TimeRemaining{"ID_COMMON_TIMING_BASE_TIME_REMAINING"};
inline constexpr Text StartsInPrefix{"ID_COMMON_TIMING_BASE_STARTS_IN_PREFIX"};
inline constexpr Text EndsInPrefix{"ID_COMMON_TIMING_BASE_ENDS_IN_PREFIX"};
inline constexpr Text Ended{"ID_COMMON_TIMING_BASE_ENDED"};
inline constexpr Text NotOpenYet{"ID_COMMON_TIMING_BASE_NOT_OPEN_YET"};
// The units of time run from weeks down to minutes; there is none for seconds.
inline constexpr Text Weeks{"ID_COMMON_TIMING_BASE_WEEKS_ABRV"};
inline constexpr Text Days{"ID_COMMON_TIMING_BASE_DAYS_ABRV"};
inline constexpr Text Hours{"ID_COMMON_TIMING_BASE_HOURS_ABRV"};
inline constexpr Text Minutes{"ID_COMMON_TIMING_BASE_MINUTES_ABRV"};
// GetLegendRarityStringFor returns these three for the rarities 5, 3 and 1. A new tier needs a
// constant here and a case there.
inline constexpr Text LegendRarityT5{"ID_COMMON_HEROES_BASE_RANK_T5"};
inline constexpr Text LegendRarityT3{"ID_COMMON_HEROES_BASE_RANK_T3"};
inline constexpr Text LegendRarityT1{"ID_COMMON_HEROES_BASE_RANK_T1"};
// GetClassStringFor keeps pointers to the four class texts in a constexpr table, which works
// because these are inline constexpr objects with static storage. HeroStrings repeats the names
// and ids as separate objects, so code that opens both namespaces with using directives gets an
// ambiguous name.
inline constexpr Text ResilienceText{"ID_COMMON_HEROES_BASE_RESILIENCE"};
inline constexpr Text AgileText{"ID_COMMON_HEROES_BASE_AGILE"};
inline constexpr Text TacticsText{"ID_COMMON_HEROES_BASE_TACTICS"};
inline constexpr Text MightText{"ID_COMMON_HEROES_BASE_MIGHT"};
inline constexpr Text NisHoldToSkip{"ID_COMMON_NIS_BASE_HOLD_TO_SKIP"};

/// Joins a screen's title and subtitle. Either may be the id of a text.
std::string ScreenTitle(const std::string& title, const std::string& subtitle);
/// Returns an empty string for a rarity without a name.
std::string GetLegendRarityStringFor(int rarity);
/// Returns the name of the class "might", "agility", "tactics" or "resilience", or an empty string
/// for any other.
std::string GetClassStringFor(std::string_view heroClass);
}  // namespace CommonStrings

/// Startup, language selection and age verification.
namespace BootStrings {
// Unlike CommonStrings::ConfirmText, which has the same id, this one carries no literal.
inline constexpr Text Confirm{"ID_COMMON_BOOT_BASE_CONFIRM"};
inline constexpr Text AgeVerification{"ID_LOGIN_BOOT_BASE_AGE_VERIFICATION"};
inline constexpr Text SelectAge{"ID_LOGIN_BOOT_BASE_SELECT_AGE"};
// Separate from the names of the two documents below, so the sentence is put together from several
// texts.
inline constexpr Text IAgreeText{"ID_LOGIN_BOOT_BASE_AGREE_TO"};
inline constexpr Text TermsOfUse{"ID_LOGIN_BOOT_BASE_TERMS"};
inline constexpr Text PrivacyPolicy{"ID_LOGIN_BOOT_BASE_PRIVACY_POLICY"};
inline constexpr Text Until{"ID_COMMON_BOOT_BASE_UNTIL"};
inline constexpr Text OK{"ID_COMMON_BOOT_BASE_OK"};
inline constexpr Text Version{"ID_LOGIN_BOOT_BASE_VERSION"};
inline constexpr Text Downloading{"ID_DOWNLOAD_BOOT_BASE_DOWNLOADING"};
inline constexpr Text DownloadedOf{"ID_DOWNLOAD_BOOT_BASE_DOWNLOADED_OF"};
}  // namespace BootStrings

/// General errors.
namespace ErrorStrings {
// Title, description and button of one message, which belong together.
inline constexpr Text LoggedOutTitle{"ID_ERRORS_COMMON_BASE_LOGGED_OUT_TITLE"};
inline constexpr Text LoggedOutDescription{"ID_ERRORS_COMMON_BASE_LOGGED_OUT_DESCRIPTION"};
inline constexpr Text LoggedOutLogin{"ID_ERRORS_COMMON_BASE_LOGGED_OUT_LOGIN"};
inline constexpr Text ContentFailed{"ID_ERRORS_COMMON_BASE_CONTENT_FAILED"};
// Being out of sync and having to log in again are separate messages, each with a title and a
// description.
inline constexpr Text OutOfSyncTitle{"ID_ERRORS_COMMON_BASE_OUT_OF_SYNC_TITLE"};
inline constexpr Text OutOfSyncDescription{"ID_ERRORS_COMMON_BASE_OUT_OF_SYNC_DESCRIPTION"};
inline constexpr Text ReloginTitle{"ID_ERRORS_COMMON_BASE_RELOGIN_TITLE"};
inline constexpr Text ReloginDescription{"ID_ERRORS_COMMON_BASE_RELOGIN_DESCRIPTION"};
inline constexpr Text TryAgain{"ID_ERRORS_COMMON_BASE_TRY_AGAIN"};
// ZEKErrorStrings::RpcErrorTitle shares this id but has no literal, so the two constants are not
// identical.
inline constexpr Text UnexpectedErrorTitle{"ID_ERRORS_COMMON_BASE_UNEXPECTED_TITLE",
                                           "UNEXPECTED ERROR"};
// Here it is the other way round: RpcErrorDescription shares the id and is the one with a literal.
inline constexpr Text UnexpectedErrorDescription{"ID_ERRORS_COMMON_BASE_UNEXPECTED_DESCRIPTION"};
}  // namespace ErrorStrings

/// Errors of the platform.
namespace ZEKErrorStrings {
// The ids are those of the general unexpected error, so a new wording there changes this message
// too.
inline constexpr Text RpcErrorTitle{"ID_ERRORS_COMMON_BASE_UNEXPECTED_TITLE"};
inline constexpr Text RpcErrorDescription{"ID_ERRORS_COMMON_BASE_UNEXPECTED_DESCRIPTION",
                                          "We couldn't proceed with your request. Please make sure "
                                          "you're on a stable connection and try again."};
// These two ids start with ID_COMMON_ERRORS_ZEK, whereas the others in this namespace start with
// ID_ERRORS_COMMON_BASE.
inline constexpr Text AlreadyLinkedTitle{"ID_COMMON_ERRORS_ZEK_ALREADY_LINKED_TITLE"};
inline constexpr Text AlreadyLinkedDescription{"ID_COMMON_ERRORS_ZEK_ALREADY_LINKED_DESCRIPTION"};
inline constexpr Text RateLimitedTitle{"ID_ERRORS_COMMON_BASE_RATE_LIMIT_TITLE"};
inline constexpr Text RateLimitedDescription{"ID_ERRORS_COMMON_BASE_RATE_LIMIT_DESC"};
}  // namespace ZEKErrorStrings

}  // namespace ui
