/*
 * Names the text IDs for the settings: sound, language, notifications, the account, Discord,
 * support tickets and the pause menu. The entries are compile-time constants without any wording
 * of their own, so what the player reads depends entirely on the translation behind the ID. Two
 * plain format strings at the end join a label to its value. Several buttons use common IDs, which
 * other screens use too.
 */
#pragma once

#include "ui/core/strings/Text.h"

namespace ui {

/// The settings.
namespace SettingsStrings {
inline constexpr Text ScreenTitle{"ID_SCREENS_SETTINGS_BASE_SETTINGS"};
inline constexpr Text TabOptionText{"ID_SCREENS_SETTINGS_BASE_OPTIONS"};
inline constexpr Text TabAccountText{"ID_SCREENS_SETTINGS_BASE_ACCOUNT"};
// Takes the common screen title, while the other two tabs have IDs of the settings group.
inline constexpr Text TabSocialText{"ID_COMMON_TITLES_BASE_SOCIAL"};
// Muted and MuteLabelText are different texts: this one names a state, the other the switch that
// mutes all sounds.
inline constexpr Text Muted{"ID_SCREENS_SETTINGS_BASE_MUTED"};
inline constexpr Text MusicLabelText{"ID_SCREENS_SETTINGS_BASE_MUSIC"};
inline constexpr Text SfxLabelText{"ID_SCREENS_SETTINGS_BASE_SOUND_EFFECTS"};
inline constexpr Text MuteLabelText{"ID_SCREENS_SETTINGS_BASE_MUTE_ALL_SOUNDS"};
inline constexpr Text LanguageLabelText{"ID_SCREENS_SETTINGS_BASE_LANGUAGE"};
// Choosing a language involves several texts: the label, this prompt, and the title and
// description of ChangeLanguage further down.
inline constexpr Text SelectLanguage{"ID_SCREENS_SETTINGS_BASE_SELECT_LANGUAGE"};
inline constexpr Text NotificationsLabelText{"ID_SCREENS_SETTINGS_BASE_NOTIFICATIONS"};
inline constexpr Text DeviceSettingsLabelText{"ID_SCREENS_SETTINGS_BASE_DEVICE_SETTINGS"};
inline constexpr Text NotificationCategoriesLabelText{
    "ID_SCREENS_SETTINGS_BASE_NOTIFICATION_CATEGORIES"};
inline constexpr Text SupportLabelText{"ID_SCREENS_SETTINGS_BASE_SUPPORT"};
// Not the same ID as SupportModalTitle, although both end in SUBMIT_TICKET. This one is in the
// settings group, the other in the support group, so a rewording must be made in both.
inline constexpr Text SupportTicketCreateText{"ID_SCREENS_SETTINGS_BASE_SUBMIT_TICKET"};
inline constexpr Text PromoCodeLabelText{"ID_SCREENS_SETTINGS_BASE_PROMO_CODE_LABEL"};
inline constexpr Text PromoCodeText{"ID_SCREENS_SETTINGS_BASE_PROMO_CODE"};
inline constexpr Text HapticsText{"ID_SCREENS_SETTINGS_BASE_HAPTICS"};
inline constexpr Text BatterySaverText{"ID_SCREENS_SETTINGS_BASE_BATTERY_SAVER"};
inline constexpr Text BatterySaverTooltipText{"ID_SCREENS_SETTINGS_BASE_BATTERY_SAVER_TOOLTIP"};
inline constexpr Text SigninHeaderText{"ID_SCREENS_SETTINGS_BASE_SIGN_IN"};
inline constexpr Text SignoutHeaderText{"ID_SCREENS_SETTINGS_BASE_SIGN_OUT"};
inline constexpr Text LinkAccountDescriptionText{
    "ID_SCREENS_SETTINGS_BASE_LINK_ACCOUNT_DESCRIPTION"};
inline constexpr Text XJAccountText{"ID_SCREENS_SETTINGS_BASE_XJ_LINKED_ACCOUNT"};
inline constexpr Text XJAccountSettingsText{"ID_SCREENS_SETTINGS_BASE_ACCOUNT_SETTINGS"};
inline constexpr Text XJAccountDeleteText{"ID_SCREENS_SETTINGS_BASE_DELETE_ACCOUNT"};
// Deletion has texts for a pending and for a running state. The pending state also has a separate
// prefix, so do not cut one out of the full text.
inline constexpr Text CancelDeletionText{"ID_SCREENS_SETTINGS_BASE_CANCEL_DELETION"};
inline constexpr Text DeletionPendingText{"ID_SCREENS_SETTINGS_BASE_DELETION_PENDING"};
inline constexpr Text DeletionPendingPrefix{"ID_SCREENS_SETTINGS_BASE_DELETION_PENDING_PREFIX"};
inline constexpr Text DeletionInProgressText{"ID_SCREENS_SETTINGS_BASE_DELETION_IN_PROGRESS"};
// Title, description and button of the confirmation belong together and should be changed as a
// set.
inline constexpr Text DeleteAccountConfirmTitle{
    "ID_SCREENS_SETTINGS_BASE_DELETE_ACCOUNT_CONFIRM_TITLE"};
inline constexpr Text DeleteAccountConfirmDescription{
    "ID_SCREENS_SETTINGS_BASE_DELETE_ACCOUNT_CONFIRM_DESCRIPTION"};
inline constexpr Text DeleteAccountConfirmButton{
    "ID_SCREENS_SETTINGS_BASE_DELETE_ACCOUNT_CONFIRM_BUTTON"};
inline constexpr Text LogInGameCenter{"ID_SCREENS_SETTINGS_BASE_LOGIN_GAME_CENTER"};
inline constexpr Text MarketingConsentText{"ID_SCREENS_SETTINGS_BASE_MARKETING_CONSENT"};
inline constexpr Text MarketingConsentToggle{"ID_SCREENS_SETTINGS_BASE_MARKETING_TOGGLE"};
// The IDs speak of photosensitivity, not of seizures, so search for that word in the translations.
inline constexpr Text SeizureAlertHeaderText{
    "ID_SCREENS_SETTINGS_BASE_PHOTOSENSITIVITY_WARNING_HEADER"};
inline constexpr Text SeizureAlertText{
    "ID_SCREENS_SETTINGS_BASE_PHOTOSENSITIVITY_WARNING_DESCRIPTION"};
inline constexpr Text DiscordHeaderText{"ID_SCREENS_SETTINGS_BASE_DISCORD_LINK_HEADER"};
inline constexpr Text DiscordLinkText{"ID_SCREENS_SETTINGS_BASE_DISCORD_LINK_DESCRIPTION"};
inline constexpr Text DiscordLinkedText{"ID_SCREENS_SETTINGS_BASE_DISCORD_LINKED_ACCT"};
// The ID is a general UNLINK without mention of Discord, whereas DiscordLinkActionText has a
// Discord ID. A new wording here must therefore still make sense without the name.
inline constexpr Text DiscordUnlinkActionText{"ID_SCREENS_SETTINGS_BASE_UNLINK"};
inline constexpr Text DiscordUnlinkConfirmTitle{
    "ID_SCREENS_SETTINGS_BASE_DISCORD_UNLINK_CONFIRM_TITLE"};
inline constexpr Text DiscordUnlinkConfirmDescription{
    "ID_SCREENS_SETTINGS_BASE_DISCORD_UNLINK_CONFIRM_DESCRIPTION"};
inline constexpr Text DiscordLinkActionText{"ID_SCREENS_SETTINGS_BASE_DISCORD_LINK_ACTION"};
inline constexpr Text LockInvitesText{"ID_SCREENS_SETTINGS_BASE_LOCK_INVITES"};
// The ID says LOCK_GAME, although the tooltip goes with LockInvitesText.
inline constexpr Text LockInvitesTooltipText{"ID_SCREENS_SETTINGS_BASE_LOCK_GAME_TOOLTIP"};
// The three legal texts use login IDs, so the settings and the login show the same wording.
inline constexpr Text LegalTermsText{"ID_LOGIN_BOOT_BASE_TERMS"};
inline constexpr Text PrivacyPolicyText{"ID_LOGIN_BOOT_BASE_PRIVACY_POLICY"};
inline constexpr Text LegalNoticesText{"ID_LOGIN_BOOT_BASE_LEGAL"};
// A label without its value. VersionFormat below joins the two: label "A" and value "7" become "A:
// 7". That colon is fixed, unlike the one from Labeled, which comes from a translation.
// CustomerServiceIDText works the same way with its own format.
inline constexpr Text VersionText{"ID_COMMON_BOOT_BASE_VERSION"};
inline constexpr Text CustomerServiceIDText{"ID_COMMON_SUPPORT_BASE_CUSTOMER_SERVICE_ID"};
inline constexpr Text SupportModalTitle{"ID_COMMON_SUPPORT_BASE_SUBMIT_TICKET"};
inline constexpr Text SupportModalDescription{"ID_COMMON_SUPPORT_BASE_SUBMIT_TICKET_DESCRIPTION"};
// Each input of the ticket form has a title and a placeholder; the dropdown for the type follows
// the same pattern.
inline constexpr Text EmailTextboxTitle{"ID_COMMON_SUPPORT_BASE_YOUR_EMAIL"};
inline constexpr Text EmailTextboxPlaceholder{"ID_COMMON_SUPPORT_BASE_ENTER_EMAIL"};
inline constexpr Text SupportTicketDescriptionTitle{"ID_COMMON_SUPPORT_BASE_DESCRIPTION"};
inline constexpr Text SupportTicketDescriptionPlaceholder{"ID_COMMON_SUPPORT_BASE_ADD_DESCRIPTION"};
inline constexpr Text TicketTypeDropdownTitle{"ID_COMMON_SUPPORT_BASE_TICKET_TYPE"};
inline constexpr Text TicketTypePlaceholder{"ID_COMMON_SUPPORT_BASE_SELECT_TICKET"};
// The five ticket types are only labels. Anything sent to support needs its own value for the
// type, as the label changes with the language.
inline constexpr Text TicketTypeAbuseOrCheating{"ID_COMMON_SUPPORT_TICKET_TYPE_ABUSE_CHEATING"};
inline constexpr Text TicketTypeFeedback{"ID_COMMON_SUPPORT_TICKET_TYPE_FEEDBACK"};
inline constexpr Text TicketTypeBug{"ID_COMMON_SUPPORT_TICKET_TYPE_BUG"};
inline constexpr Text TicketTypePaymentIssue{"ID_COMMON_SUPPORT_TICKET_TYPE_PAYMENT_ISSUE"};
inline constexpr Text TicketTypeOther{"ID_COMMON_SUPPORT_TICKET_TYPE_OTHER"};
// The same ID as InventoryStrings::Cancel.
inline constexpr Text ActionButtonCancel{"ID_COMMON_BUTTONS_BASE_CANCEL"};
inline constexpr Text SupportModalConfirm{"ID_COMMON_BUTTONS_BASE_SUBMIT"};
inline constexpr Text TicketRecievedModalTitle{"ID_COMMON_SUPPORT_BASE_TICKET_RECEIVED"};
inline constexpr Text TicketRecievedModalDescription{
    "ID_COMMON_SUPPORT_BASE_TICKET_RECEIVED_DESCRIPTION"};
// Shares its ID with ActionButtonContinue below, so the two buttons cannot be worded differently
// without a new ID.
inline constexpr Text TicketRecievedModalConfirm{"ID_COMMON_BUTTONS_BASE_CONTINUE"};
inline constexpr Text NotificationSettingsTitle{
    "ID_SCREENS_SETTINGS_BASE_NOTIFICATION_SETTINGS_TITLE"};
inline constexpr Text NotificationSettingsDescription{
    "ID_SCREENS_SETTINGS_BASE_NOTIFICATION_SETTINGS_DESCRIPTION"};
// Loading, empty and unavailable are three separate states of the notification settings. Keep them
// apart, so that a failure to load does not look like an empty list.
inline constexpr Text NotificationSettingsLoading{
    "ID_SCREENS_SETTINGS_BASE_NOTIFICATION_SETTINGS_LOADING"};
inline constexpr Text NotificationSettingsEmpty{
    "ID_SCREENS_SETTINGS_BASE_NOTIFICATION_SETTINGS_EMPTY"};
inline constexpr Text NotificationSettingsUnavailable{
    "ID_SCREENS_SETTINGS_BASE_NOTIFICATION_SETTINGS_UNAVAILABLE"};
inline constexpr Text ActionButtonSave{"ID_COMMON_BUTTONS_BASE_SAVE"};
inline constexpr Text ChangeLanguageTitle{"ID_SCREENS_SETTINGS_BASE_CHANGE_LANGUAGE_TITLE"};
inline constexpr Text ChangeLanguageDescription{
    "ID_SCREENS_SETTINGS_BASE_CHANGE_LANGUAGE_DESCRIPTION"};
// The pause menu uses only common IDs, although its constants are kept with the settings.
inline constexpr Text PauseMenuTitle{"ID_COMMON_TITLES_BASE_PAUSED"};
inline constexpr Text PauseMenuExitFight{"ID_COMMON_BUTTONS_BASE_EXIT_FIGHT"};
inline constexpr Text ActionButtonContinue{"ID_COMMON_BUTTONS_BASE_CONTINUE"};

/// The formats for a label and its value.
inline constexpr const char *VersionFormat = "{0}: {1}", *CustomerServiceIDFormat = "{0}: {1}";
}  // namespace SettingsStrings

}  // namespace ui
