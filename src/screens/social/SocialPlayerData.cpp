/*
 * Turns a player's profile, presence and external account into the properties that social screens
 * display. The two `PopulateFrom` overloads set different properties, so they can run in either
 * order. `UpdateComputedProperties` then derives the label and the tag's visibility, while the
 * `Presence` helpers translate a status into a group, a text and a style class.
 */
#include "screens/social/SocialPlayerData.h"

#include "pursuits/username/TrovPlayerProfile.h"
#include "social/assets/presence/common/presence.pb.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/widgets/items/Avatar.h"

namespace ui {

using namespace social::assets::presence::common;

// `inThisGame` matters only for the four active statuses: idle with true gives `Online`, idle with
// false gives `Elsewhere`, but invisible gives `Offline` even with true.
PresenceGroup Presence::GroupForStatus(OnlineStatus status, bool inThisGame) {
    switch (status) {
        case ONLINE_STATUS_ONLINE:
        case ONLINE_STATUS_IDLE:
        case ONLINE_STATUS_DND:
        case ONLINE_STATUS_STREAMING:
            return inThisGame ? PresenceGroup::Online : PresenceGroup::Elsewhere;
        default:
            return PresenceGroup::Offline;
    }
}

std::string Presence::OnlineStatusToText(OnlineStatus status) {
    switch (status) {
        case ONLINE_STATUS_ONLINE:
        case ONLINE_STATUS_STREAMING:
            return FriendsStrings::OnlineText;
        case ONLINE_STATUS_IDLE:
            return FriendsStrings::IdleText;
        case ONLINE_STATUS_DND:
            return FriendsStrings::DoNotDisturbText;
        default:
            return FriendsStrings::OfflineText;
    }
}

// Names repeat, as three statuses share "status--offline" and two share "status--online". Code
// that walks the map to remove classes meets the same name more than once.
const std::map<OnlineStatus, std::string> Presence::OnlineStatusToClass = {
    {ONLINE_STATUS_UNSPECIFIED, "status--offline"}, {ONLINE_STATUS_ONLINE, "status--online"},
    {ONLINE_STATUS_OFFLINE, "status--offline"},     {ONLINE_STATUS_IDLE, "status--idle"},
    {ONLINE_STATUS_DND, "status--do-not-disturb"},  {ONLINE_STATUS_INVISIBLE, "status--offline"},
    {ONLINE_STATUS_STREAMING, "status--online"}};

SocialPlayerData::SocialPlayerData() { SetOnlineStatus(ONLINE_STATUS_OFFLINE); }

void SocialPlayerData::PopulateFrom(const pursuits::TrovPlayerProfile& profile) {
    SetPlayerID(profile.PlayerID);
    SetName(profile.Name);
    SetTag(profile.Tag);
    SetAvatarData(ui::AvatarData::FromProfile(profile));
    SetLevel(std::string(FriendsStrings::LevelText) + " " + std::to_string(profile.Level));
}

void SocialPlayerData::PopulateFrom(const PlayerPresence& presence) {
    // `SocialPlayerListItemData::IsReadyForList` holds back a player with an ID until this is set.
    PresenceReceived = true;
    SetPresenceGroup(Presence::GroupForStatus(presence.status(), presence.in_this_game()));
    SetOnlineStatus(presence.status());
    // The players that the local server simulates have a text id instead of a text.
    const std::string& status = presence.rich_presence().status();
    SetRichPresenceDetails(Text{status});
}

void SocialPlayerData::SetExternalAccountInfo(const social::DiscordUserPtr& account) {
    // A null account also clears a type that was set earlier.
    SetExternalAccountType(account ? account->ExternalAccountType()
                                   : social::ExternalAccountType::None);
}

void SocialPlayerData::UpdateComputedProperties() {
    SetShowTag(!ShowOnlineStatus());
    // The level wins if the status is hidden, then the current activity, then the plain status. An
    // idle player without details thus gets `IdleText`.
    SetUserStatusLabel(!ShowOnlineStatus() ? Level()
                       : !RichPresenceDetails().empty()
                           ? RichPresenceDetails()
                           : Presence::OnlineStatusToText(OnlineStatus()));
    ItemVisualElementData::UpdateComputedProperties();
}

}  // namespace ui
