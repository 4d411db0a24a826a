/*
 * Names the texts for friends, chat, profiles, duels, multiplayer errors and presence as
 * compile-time constants that hold ids, in one namespace for each area. Converting a constant to
 * `std::string` looks up the player's language through `StringsBase::GetString`. Without a
 * translation it gives the English text set here or, if there is none, the compiled-in one for the
 * id. A string kept from an earlier conversion keeps its old language, so convert when the text is
 * shown. The one function builds its id from a name at run time.
 */
#pragma once

#include "ui/core/strings/Text.h"

namespace ui {

/// Friends and chat.
namespace FriendsStrings {
// The compiler can't check the ids. A misspelt one still builds, finds neither a translation nor
// an English text, and appears as "MISSING: ID_...", or as the bare id while there is no strings
// manager.
inline constexpr Text FriendsTab{"ID_SCREENS_FRIENDS_BASE_FRIENDS"};
inline constexpr Text PlayersTab{"ID_SCREENS_FRIENDS_BASE_PLAYERS"};
// `OnlineTab`, `OnlineText` and `OnlineSectionHeader` have separate ids, so each can be translated
// on its own. Don't merge them, even if their English texts match.
inline constexpr Text OnlineTab{"ID_SCREENS_FRIENDS_BASE_ONLINE_TAB"};
inline constexpr Text OfflineTab{"ID_SCREENS_FRIENDS_BASE_OFFLINE_TAB"};
inline constexpr Text OnlineText{"ID_SCREENS_FRIENDS_BASE_ONLINE"};
inline constexpr Text OfflineText{"ID_SCREENS_FRIENDS_BASE_OFFLINE"};
inline constexpr Text IdleText{"ID_SCREENS_FRIENDS_BASE_IDLE"};
inline constexpr Text DoNotDisturbText{"ID_SCREENS_FRIENDS_BASE_DO_NOT_DISTURB"};
inline constexpr Text OnlineElsewhereText{"ID_SCREENS_FRIENDS_BASE_ONLINE_ELSEWHERE"};
// Headings exist for online, online elsewhere and offline. Idle and do-not-disturb have a status
// text but no heading here, so a list that groups by status has to put those friends under another
// one.
inline constexpr Text OnlineSectionHeader{"ID_SCREENS_FRIENDS_BASE_SECTION_ONLINE"};
inline constexpr Text OnlineElsewhereSectionHeader{
    "ID_SCREENS_FRIENDS_BASE_SECTION_ONLINE_ELSEWHERE"};
inline constexpr Text OfflineSectionHeader{"ID_SCREENS_FRIENDS_BASE_SECTION_OFFLINE"};
inline constexpr Text InviteToPlayText{"ID_SCREENS_FRIENDS_BASE_INVITE_TO_PLAY"};
inline constexpr Text DetailsText{"ID_SCREENS_FRIENDS_BASE_DETAILS"};
inline constexpr Text AddText{"ID_SCREENS_FRIENDS_BASE_ADD"};
inline constexpr Text PendingText{"ID_SCREENS_FRIENDS_BASE_PENDING"};
inline constexpr Text BlockText{"ID_SCREENS_FRIENDS_BASE_BLOCK"};
inline constexpr Text UnblockText{"ID_SCREENS_FRIENDS_BASE_UNBLOCK"};
// The id belongs to the common texts, so a new translation can affect other screens, too.
inline constexpr Text LevelText{"ID_COMMON_SCREENS_BASE_LEVEL_ABRV"};
// The name says invite, but the id says request. Search for the id to find the translation.
inline constexpr Text IncomingInviteText{"ID_SCREENS_FRIENDS_BASE_INCOMING_REQUEST"};
// `BlockedTitle` has a different id, so a change to one leaves the other as it was.
inline constexpr Text BlockListText{"ID_SCREENS_FRIENDS_BASE_BLOCK_LIST"};
// Each kind of empty list has its own text: see also `NoFriendsText`, `NoRecentText`,
// `BlockedEmptyDesc` and `NoSearchResultsErrorText`.
inline constexpr Text NoRequestsText{"ID_SCREENS_FRIENDS_BASE_NO_REQUESTS"};
inline constexpr Text AcceptAllText{"ID_SCREENS_FRIENDS_BASE_ACCEPT_ALL"};
inline constexpr Text DeclineAllText{"ID_SCREENS_FRIENDS_BASE_DECLINE_ALL"};
// Differs from `AddFriendText` by one letter, as do the ids. Both compile and both are valid, so a
// mix-up shows only in the wording.
inline constexpr Text AddFriendsText{"ID_SCREENS_FRIENDS_BASE_ADD_FRIENDS"};
inline constexpr Text FriendsListText{"ID_SCREENS_FRIENDS_BASE_FRIENDS_LIST"};
// Easily confused with `RequestsText` and `FriendInvitesText`. The id of the latter is this one
// with _TEXT added.
inline constexpr Text FriendRequestsText{"ID_SCREENS_FRIENDS_BASE_FRIEND_REQUESTS"};
inline constexpr Text RecentHeaderText{"ID_SCREENS_FRIENDS_BASE_RECENT_HEADER"};
inline constexpr Text NoFriendsText{"ID_SCREENS_FRIENDS_BASE_EMPTY_FRIENDS_DESCRIPTION"};
inline constexpr Text SearchFriendsText{"ID_SCREENS_FRIENDS_BASE_SEARCH_DESCRIPTION"};
inline constexpr Text SearchText{"ID_COMMON_SCREENS_BASE_SEARCH"};
inline constexpr Text AddFriendText{"ID_SCREENS_FRIENDS_BASE_ADD_FRIEND"};
inline constexpr Text RequestsText{"ID_SCREENS_FRIENDS_BASE_REQUESTS"};
inline constexpr Text RecentText{"ID_SCREENS_FRIENDS_BASE_RECENT"};
// The id ends in FRIEND, that of `FriendsTab` in FRIENDS. Both are in use, so a wrong S doesn't
// show up as a missing text.
inline constexpr Text ContextFriendText{"ID_SCREENS_FRIENDS_BASE_FRIEND"};
inline constexpr Text ContextUnfriendText{"ID_SCREENS_FRIENDS_BASE_UNFRIEND"};
inline constexpr Text ContextReportText{"ID_SCREENS_FRIENDS_BASE_REPORT"};
inline constexpr Text ContextDuelText{"ID_SCREENS_FRIENDS_BASE_DUEL"};
inline constexpr Text ContextAddDiscordFriendText{"ID_SCREENS_FRIENDS_BASE_ADD_DISCORD_FRIEND"};
inline constexpr Text ContextSendMessageText{"ID_SCREENS_FRIENDS_BASE_SEND_MESSAGE"};
inline constexpr Text NoSearchResultsErrorText{"ID_SCREENS_FRIENDS_BASE_NO_SEARCH_RESULTS"};
inline constexpr Text DuelInviteMessageText{"ID_SCREENS_FRIENDS_BASE_DUEL_INVITE"};
// Comes from the common titles, whereas `FriendsTab` has an id of the friends screens. Translating
// one doesn't change the other.
inline constexpr Text FriendsText{"ID_COMMON_TITLES_BASE_FRIENDS"};
inline constexpr Text BlockedTitle{"ID_SCREENS_FRIENDS_BASE_BLOCKED_PLAYERS"};
inline constexpr Text BlockedEmptyDesc{"ID_SCREENS_FRIENDS_BASE_NONE_BLOCKED"};
inline constexpr Text SearchDefault{"ID_SCREENS_FRIENDS_BASE_SEARCH_DEFAULT"};
inline constexpr Text Paste{"ID_SCREENS_FRIENDS_BASE_PASTE"};
inline constexpr Text NoRecentText{"ID_SCREENS_FRIENDS_BASE_NO_RECENT"};
inline constexpr Text FriendInvitesText{"ID_SCREENS_FRIENDS_BASE_FRIEND_REQUESTS_TEXT"};
inline constexpr Text FriendCapacity{"ID_SCREENS_FRIENDS_BASE_FRIEND_CAPACITY"};
inline constexpr Text LinkDiscordText{"ID_SCREENS_FRIENDS_BASE_LINK_DISCORD"};
// This and the next two have ids of the duel screens, although they stand with the texts for
// friends. When changing the wording of duels, look here as well as in `DuelsStrings`.
inline constexpr Text DuelRequestSentText{"ID_SCREENS_DUEL_BASE_DUEL_SENT"};
inline constexpr Text DuelReceivedTitle{"ID_SCREENS_DUEL_BASE_DUEL_RECEIVED_TITLE"};
inline constexpr Text DuelReceivedText{"ID_SCREENS_DUEL_BASE_DUEL_RECEIVED_TEXT"};
inline constexpr Text RequestSentMessage{"ID_SCREENS_FRIENDS_BASE_REQUEST_SENT_MESSAGE"};
inline constexpr Text ChatUnlinkedFriendOfflineText{
    "ID_SCREENS_FRIENDS_BASE_CHAT_UNLINKED_FRIEND_OFFLINE"};
inline constexpr Text ChatNotFriendsText{"ID_SCREENS_FRIENDS_BASE_CHAT_NOT_FRIENDS"};
inline constexpr Text ChatYouText{"ID_SCREENS_FRIENDS_BASE_CHAT_YOU"};
inline constexpr Text ChatSendText{"ID_SCREENS_FRIENDS_BASE_CHAT_SEND"};
// A format has to go through a formatter such as `StringUtils::Format`, or its placeholders stay
// visible. Arguments are matched by number, so a translation may reorder {0} and {1} but must not
// renumber them.
inline constexpr Text ChatMessageFormat{"ID_SCREENS_FRIENDS_BASE_CHAT_MESSAGE"};
inline constexpr Text ChatNewMessageText{"ID_SCREENS_FRIENDS_BASE_CHAT_NEW_MESSAGE"};
inline constexpr Text ChatFailedText{"ID_SCREENS_FRIENDS_BASE_CHAT_FAILED"};
inline constexpr Text ChatImageText{"ID_SCREENS_FRIENDS_BASE_CHAT_IMAGE"};
// Dates, short dates and times have separate ids, so a language can arrange each in its own way.
inline constexpr Text ChatDateFormat{"ID_SCREENS_FRIENDS_BASE_CHAT_DATE"};
inline constexpr Text ChatShortDateFormat{"ID_SCREENS_FRIENDS_BASE_CHAT_DATE_SHORT"};
inline constexpr Text ChatTimeFormat{"ID_SCREENS_FRIENDS_BASE_CHAT_TIME"};
inline constexpr Text ChatTodayText{"ID_SCREENS_FRIENDS_BASE_CHAT_TODAY"};
// `ChatLastYesterdayText` has an id of its own, so the two can be worded differently.
inline constexpr Text ChatYesterdayText{"ID_SCREENS_FRIENDS_BASE_CHAT_YESTERDAY"};
inline constexpr Text ChatLastYesterdayText{"ID_SCREENS_FRIENDS_BASE_CHAT_LAST_YESTERDAY"};
inline constexpr Text ChatEditedText{"ID_SCREENS_FRIENDS_BASE_CHAT_EDITED"};
// Singular here, plural in the next one. The lookup knows nothing of counts, so the calling code
// has to choose between them.
inline constexpr Text ChatMediaAttachmentText{"ID_SCREENS_FRIENDS_BASE_CHAT_MEDIA_ATTACHMENT"};
inline constexpr Text ChatMediaAttachmentsText{"ID_SCREENS_FRIENDS_BASE_CHAT_MEDIA_ATTACHMENTS"};
inline constexpr Text ChatMediaPollText{"ID_SCREENS_FRIENDS_BASE_CHAT_MEDIA_POLL"};
inline constexpr Text ChatMediaVoiceMessageText{"ID_SCREENS_FRIENDS_BASE_CHAT_MEDIA_VOICE_MESSAGE"};
inline constexpr Text ChatMediaThreadText{"ID_SCREENS_FRIENDS_BASE_CHAT_MEDIA_THREAD"};
inline constexpr Text ChatMediaEmbedText{"ID_SCREENS_FRIENDS_BASE_CHAT_MEDIA_EMBED"};
inline constexpr Text ChatMediaStickerText{"ID_SCREENS_FRIENDS_BASE_CHAT_MEDIA_STICKER"};
inline constexpr Text ChatMediaTitledText{"ID_SCREENS_FRIENDS_BASE_CHAT_MEDIA_TITLED"};
// Uses the id for an account that is already linked, but with its own English text. That text
// replaces the usual English for the id, while a translation still takes precedence over both.
inline constexpr Text AccountLinkingFailedTitle{"ID_COMMON_ERRORS_ZEK_ALREADY_LINKED_TITLE",
                                                "ACCOUNT LINKING FAILED!"};
inline constexpr Text AccountLinkingFailedDescription{
    "ID_ERRORS_FRIENDS_BASE_ACCOUNT_LINKING_FAILED_DESCRIPTION"};
// Shares its id with `MaxFriendsReachedTitle`, which sets no English text. With a translation both
// read the same. Without one, this gives the text below and the other gives the compiled-in
// English.
inline constexpr Text MaxFriendListReachedTitle{"ID_ERRORS_FRIENDS_BASE_MAX_LIST_REACHED_TITLE",
                                                "MAXIMUM FRIEND LIST REACHED!"};
inline constexpr Text MaxFriendListReachedDescription{
    "ID_ERRORS_FRIENDS_BASE_MAX_LIST_REACHED_DESCRIPTION"};
// Once the shared id is translated, only the descriptions tell this error from
// `MaxFriendListReachedTitle`. Keep each title with the description of the same name.
inline constexpr Text MaxFriendsReachedTitle{"ID_ERRORS_FRIENDS_BASE_MAX_LIST_REACHED_TITLE"};
inline constexpr Text MaxFriendsReachedDescription{
    "ID_ERRORS_FRIENDS_BASE_MAX_FRIENDS_REACHED_DESCRIPTION"};
inline constexpr Text ProfileUnavailableTitle{"ID_ERRORS_FRIENDS_BASE_PROFILE_UNAVAILABLE_TITLE"};
// This id ends in DESC, as does the one for age restrictions, while those above end in
// DESCRIPTION. Copy the ending exactly, since the other form is a different id.
inline constexpr Text ProfileUnavailableDescription{
    "ID_ERRORS_FRIENDS_BASE_PROFILE_UNAVAILABLE_DESC"};
inline constexpr Text AgeRestrictedTitle{"ID_ERRORS_FRIENDS_BASE_AGE_RESTRICTED_TITLE"};
inline constexpr Text AgeRestrictedDescription{"ID_ERRORS_FRIENDS_BASE_AGE_RESTRICTED_DESC"};
inline constexpr Text ReportTitle{"ID_SCREENS_FRIENDS_BASE_REPORT_TITLE"};
inline constexpr Text ReportDescriptionFormat{"ID_SCREENS_FRIENDS_BASE_REPORT_DESCRIPTION_FORMAT"};
// Named a format, though its id ends in COMPLETE_DESCRIPTION. A search of the ids for FORMAT
// misses it.
inline constexpr Text ReportCompleteFormat{"ID_SCREENS_FRIENDS_BASE_REPORT_COMPLETE_DESCRIPTION"};
// Blocking has texts for the question and for its completion. Unfriending has only those for the
// question.
inline constexpr Text BlockConfirmTitle{"ID_SCREENS_FRIENDS_BASE_BLOCK_CONFIRM_TITLE"};
inline constexpr Text BlockConfirmDescription{"ID_SCREENS_FRIENDS_BASE_BLOCK_CONFIRM_DESCRIPTION"};
inline constexpr Text BlockCompletedDescription{
    "ID_SCREENS_FRIENDS_BASE_BLOCK_COMPLETE_DESCRIPTION"};
inline constexpr Text UnfriendConfirmTitle{"ID_SCREENS_FRIENDS_BASE_UNFRIEND_CONFIRM_TITLE"};
inline constexpr Text UnfriendConfirmDescription{
    "ID_SCREENS_FRIENDS_BASE_UNFRIEND_CONFIRM_DESCRIPTION"};
}  // namespace FriendsStrings

/// The player's profile.
namespace PlayerProfileStrings {
// The name and the id disagree: the id ends in TOP_FOUR. Search for the id to find the
// translation.
inline constexpr Text TeamPower{"ID_SCREENS_PLAYERPROFILE_BASE_TOP_FOUR"};
// The capitals apply to the English text only. No `Change` is set, so a translation appears just
// as it was written.
inline constexpr Text Legends{"ID_COMMON_HEROES_BASE_LEGENDS", "LEGENDS"};
inline constexpr Text Wins{"ID_SCREENS_PLAYERPROFILE_BASE_WINS"};
inline constexpr Text ViewStats{"ID_COMMON_TITLES_BASE_VIEW_STATS"};
inline constexpr Text ProfileTitle{"ID_COMMON_TITLES_BASE_PROFILE"};
inline constexpr Text EditProfileTitle{"ID_COMMON_TITLES_BASE_EDIT_PROFILE"};
// Stats, a friend's stats and a friend's profile have separate errors, so a message can say which
// one is concerned.
inline constexpr Text StatsError{"ID_ERRORS_PROFILE_BASE_STATS"};
inline constexpr Text FriendStatsError{"ID_ERRORS_PROFILE_BASE_FRIEND_STATS"};
inline constexpr Text FriendProfileError{"ID_ERRORS_PROFILE_BASE_FRIEND_PROFILE"};
inline constexpr Text IDCopied{"ID_SCREENS_PLAYERPROFILE_BASE_ID_COPIED"};
// The constants ending in TT take their ids from the TOOLTIPS group. `Wins` and `WinsTT` are
// therefore translated independently, and a new wording for one needs a look at the other.
inline constexpr Text PowerTT{"ID_SCREENS_PLAYERPROFILE_TOOLTIPS_TOTAL_POWER"};
inline constexpr Text WinsTT{"ID_SCREENS_PLAYERPROFILE_TOOLTIPS_TOTAL_WINS"};
inline constexpr Text LegendsTT{"ID_SCREENS_PLAYERPROFILE_TOOLTIPS_TOTAL_LEGENDS"};
inline constexpr Text LegendDisplayTT{"ID_SCREENS_PLAYERPROFILE_TOOLTIPS_LEGEND_DISPLAY"};
inline constexpr Text Avatars{"ID_SCREENS_PLAYERPROFILE_BASE_AVATARS"};
inline constexpr Text Frames{"ID_SCREENS_PLAYERPROFILE_BASE_FRAMES"};
inline constexpr Text AvatarsCollected{"ID_SCREENS_PLAYERPROFILE_BASE_AVATARS_COLLECTED"};
inline constexpr Text FramesCollected{"ID_SCREENS_PLAYERPROFILE_BASE_FRAMES_COLLECTED"};
inline constexpr Text ChangeName{"ID_SCREENS_PLAYERPROFILE_BASE_CHANGE_NAME"};
inline constexpr Text ChangeAvatar{"ID_SCREENS_PLAYERPROFILE_BASE_CHANGE_AVATAR"};
inline constexpr Text NameRequirements{"ID_SCREENS_PLAYERPROFILE_BASE_NAME_REQUIREMENTS"};
// The id ends in NAME_INFO, not in a word for warning.
inline constexpr Text NameWarning{"ID_SCREENS_PLAYERPROFILE_BASE_NAME_INFO"};
inline constexpr Text NotEnoughVouchers{"ID_SCREENS_PLAYERPROFILE_BASE_NOT_ENOUGH_VOUCHERS"};
// Each way in which a change of name can fail has its own id, so the player can be told what went
// wrong. A new kind of failure needs a constant here and an English text for its id, or it is
// shown as missing.
inline constexpr Text NameErrorTooShort{"ID_SCREENS_PLAYERPROFILE_BASE_NAME_ERROR_SHORT"};
inline constexpr Text NameErrorTooLong{"ID_SCREENS_PLAYERPROFILE_BASE_NAME_ERROR_LONG"};
inline constexpr Text NameErrorRestricted{"ID_SCREENS_PLAYERPROFILE_BASE_NAME_ERROR_RESTRICTED"};
inline constexpr Text NameErrorInvalidChars{
    "ID_SCREENS_PLAYERPROFILE_BASE_NAME_ERROR_INVALID_CHARS"};
inline constexpr Text NameErrorTaken{"ID_SCREENS_PLAYERPROFILE_BASE_NAME_ERROR_TAKEN"};
inline constexpr Text NameErrorTimeout{"ID_SCREENS_PLAYERPROFILE_BASE_NAME_ERROR_TIMEOUT"};
inline constexpr Text NameErrorNoChange{"ID_SCREENS_PLAYERPROFILE_BASE_NAME_ERROR_NO_CHANGE"};
// This and the next three repeat ids from `FriendsStrings`. If an id is changed in one place only,
// the same action can read differently on the two screens.
inline constexpr Text Unfriend{"ID_SCREENS_FRIENDS_BASE_UNFRIEND"};
inline constexpr Text Unblock{"ID_SCREENS_FRIENDS_BASE_UNBLOCK"};
inline constexpr Text Block{"ID_SCREENS_FRIENDS_BASE_BLOCK"};
inline constexpr Text Report{"ID_SCREENS_FRIENDS_BASE_REPORT"};
inline constexpr Text Change{"ID_COMMON_BUTTONS_BASE_CHANGE"};
// Borrowed from the inventory's texts, so a new wording there appears here, too.
inline constexpr Text Owned{"ID_SCREENS_INVENTORY_ITEMS_OWNED"};
inline constexpr Text BuyVouchers{"ID_COMMON_BUTTONS_BASE_BUY_VOUCHERS"};
inline constexpr Text Reset{"ID_COMMON_BUTTONS_BASE_RESET"};
inline constexpr Text Save{"ID_COMMON_BUTTONS_BASE_SAVE"};
inline constexpr Text UsersProfile{"ID_SCREENS_PLAYERPROFILE_BASE_USERS_PROFILE"};
}  // namespace PlayerProfileStrings

/// Duels and matches against other players.
namespace DuelsStrings {
// Titles and descriptions come in pairs, but nothing in their types ties them together. Take both
// from the same pair.
inline constexpr Text AbandonDuelTitle{"ID_SCREENS_DUEL_ABANDON_TITLE"};
inline constexpr Text AbandonDuelDescription{"ID_SCREENS_DUEL_ABANDON_DESCRIPTION"};
inline constexpr Text ChallengeDeclinedTitle{"ID_SCREENS_DUEL_DECLINED_TITLE"};
inline constexpr Text ChallengeDeclinedDescription{"ID_SCREENS_DUEL_DECLINED_DESCRIPTION"};
inline constexpr Text LeftMatchTitle{"ID_SCREENS_DUEL_LEFT_MATCH_TITLE"};
inline constexpr Text LeftMatchDescription{"ID_SCREENS_DUEL_LEFT_MATCH_DESCRIPTION"};
inline constexpr Text OpponentNameFallback{"ID_SCREENS_DUEL_BASE_NAME_FALLBACK"};
inline constexpr Text DuelsTitle{"ID_SCREENS_PVP_BASE_DUELS_TITLE"};
inline constexpr Text DuelsDescription{"ID_SCREENS_PVP_BASE_DUELS_DESCRIPTION"};
inline constexpr Text ViewFriends{"ID_SCREENS_PVP_BASE_VIEW_FRIENDS"};
// The sections' own titles aren't listed as constants, since `PvPHubSubStateTitle` builds their
// ids. A search for a whole id such as ID_PVP_HUB_SCREEN_SUBTITLE_RANKED finds nothing here.
inline constexpr Text PvPHubScreenTitle{"ID_PVP_HUB_SCREEN_TITLE"};
inline constexpr Text SearchingTitle{"ID_SCREENS_DUEL_BASE_SEARCHING_MODAL_TITLE"};
inline constexpr Text SearchingDescription{"ID_SCREENS_DUEL_BASE_SEARCHING_MODAL_DESC"};
// Not to be mixed up with `StatusOpponentSelectionPending`: here the opponent is pending, there
// the opponent's selection.
inline constexpr Text StatusOpponentPending{"ID_SCREENS_DUEL_STATUS_OPPONENT_PENDING"};
inline constexpr Text StatusYourSelectionPending{"ID_SCREENS_DUEL_STATUS_YOUR_SELECTION_PENDING"};
inline constexpr Text StatusOpponentSelectionPending{
    "ID_SCREENS_DUEL_STATUS_OPPONENT_SELECTION_PENDING"};
inline constexpr Text StatusPostSetupCountdown{"ID_SCREENS_DUEL_STATUS_POST_SETUP_COUNTDOWN"};
inline constexpr Text StatusWaiting{"ID_SCREENS_DUEL_STATUS_WAITING"};
inline constexpr Text StatusConnecting{"ID_SCREENS_DUEL_STATUS_CONNECTING"};
inline constexpr Text NoResponse{"ID_SCREENS_DUEL_NO_RESPONSE"};
inline constexpr Text ConnectionFailedTitle{"ID_SCREENS_DUEL_CONNECTION_FAILED_TITLE"};
inline constexpr Text ConnectionFailedDescription{"ID_SCREENS_DUEL_CONNECTION_FAILED_DESCRIPTION"};
// One title serves two descriptions, one for a timeout and a general one. The code that shows the
// message has to choose by the cause. A connection that failed has a pair of its own above.
inline constexpr Text ConnectionLostTitle{"ID_SCREENS_DUEL_CONNECTION_LOST_TITLE"};
inline constexpr Text ConnectionLostTimeoutDescription{
    "ID_SCREENS_DUEL_CONNECTION_LOST_TIMEOUT_DESCRIPTION"};
inline constexpr Text ConnectionLostDescription{"ID_SCREENS_DUEL_CONNECTION_LOST_DESCRIPTION"};

/// Returns the title of a section of the hub by its name.
std::string PvPHubSubStateTitle(const std::string& name);
}  // namespace DuelsStrings

/// Multiplayer errors.
namespace MultiplayerStrings {
// The descriptions below have no titles of their own, except for the expired invite, so this title
// has to suit all the others.
inline constexpr Text MultiplayerErrorTitle{"ID_ERRORS_PVP_BASE_TITLE"};
inline constexpr Text LobbyFullDescription{"ID_ERRORS_PVP_BASE_LOBBY_FULL"};
inline constexpr Text NotMember{"ID_ERRORS_PVP_BASE_NOT_MEMBER"};
inline constexpr Text NotFoundDescription{"ID_ERRORS_PVP_BASE_NOT_FOUND"};
inline constexpr Text AppVersionMismatch{"ID_ERRORS_PVP_BASE_APP_VERSION_MISMATCH"};
inline constexpr Text GenericMultiplayerErrorDescription{"ID_ERRORS_PVP_BASE_GENERIC"};
// The id ends in PING_FAILED, which the name doesn't suggest.
inline constexpr Text ConnectionMeasureFailed{"ID_ERRORS_PVP_BASE_PING_FAILED"};
inline constexpr Text DuelInviteExpiredTitle{"ID_ERRORS_PVP_BASE_INVITE_EXPIRED_TITLE"};
inline constexpr Text DuelInviteExpiredDescription{"ID_ERRORS_PVP_BASE_INVITE_EXPIRED_DESC"};
}  // namespace MultiplayerStrings

/// The player's activity, as friends see it.
namespace PresenceStrings {
inline constexpr Text HomePresenceText{"ID_PRESENCE_HOME"};
// The name says duel, but the id says LOBBY, as does that of `DuelActivityStateText`. The two ids
// differ only by the ending _STATE.
inline constexpr Text DuelPresenceText{"ID_PRESENCE_LOBBY"};
// Named a format, unlike its neighbours, so it needs its arguments filled in before it is shown.
inline constexpr Text InMissionPresenceFormat{"ID_PRESENCE_MISSION"};
inline constexpr Text DuelActivityStateText{"ID_PRESENCE_LOBBY_STATE"};
}  // namespace PresenceStrings

}  // namespace ui
