/*
 * Decides when a row has enough data for a list and which of its parts are shown.
 * `UpdateComputedProperties` first sorts the row into heading, friend, contact or other, then
 * derives the visibility flags from that and the player's relations. `MakeReady` fills the gaps
 * that `IsReadyForList` would otherwise wait for.
 */
#include "screens/social/SocialPlayerListItemData.h"

#include <algorithm>

#include "pursuits/username/TrovPlayerProfile.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/widgets/items/Avatar.h"

namespace ui {

PlayerRow SocialPlayerListItemData::Heading(std::string text) {
    auto heading = std::make_shared<SocialPlayerListItemData>();
    heading->SetHeaderText(std::move(text));
    return heading;
}

void SocialPlayerListItemData::PopulateFrom(const pursuits::TrovPlayerProfile& profile) {
    SocialPlayerData::PopulateFrom(profile);
    SetIsBlockingFriendRequests(profile.BlocksIncomingRequests);
}

bool SocialPlayerListItemData::IsReadyForList() const {
    // Headings are ready at once and people without a player ID need only a name. The rest also
    // need an avatar and presence.
    return IsDivider() ||
           (!Name().empty() && (!HasValidPlayerId() || (AvatarData() && PresenceReceived)));
}

void SocialPlayerListItemData::MakeReady() {
    if (Name().empty()) SetName(CommonStrings::Player);
    if (!AvatarData()) SetAvatarData(ui::AvatarData::FromProfile({}));
    PresenceReceived = true;
}

void SocialPlayerListItemData::UpdateTimeoutMeter(base::UtcTime now) {
    float left = 0;
    if (const modes::InvitePtr& invite = Relations().IncomingDuelInvite) {
        const base::UtcTime begin = invite->CreatedAt().value_or(base::UtcTime());
        const base::UtcTime end = invite->ExpiresAt().value_or(base::UtcTime());
        // Keeps the division below from a zero or negative span. If both times are missing, they
        // are equal and the meter stays at 0.
        if (end > begin) {
            // For an invite that runs from second 0 to 60, second 45 gives 15 / 60 = 0.25, so the
            // meter is 25% full. After the end the value is negative and gets clamped to 0.
            left =
                static_cast<float>((end - now).count()) / static_cast<float>((end - begin).count());
        }
    }
    SetTimeoutMeterFillValue(std::to_string(100 * std::clamp(left, 0.f, 1.f)) + "%");
}

void SocialPlayerListItemData::UpdateComputedProperties() {
    const PlayerRelations& relations = Relations();
    const bool hasAsked = relations.HasSentFriendRequestToLocalUser;
    const bool isInvited = relations.OutgoingDuelInvite != nullptr;
    const bool invites = relations.IncomingDuelInvite != nullptr;

    // Comes first because the lines below read `IsDivider`.
    SetIsDivider(!HeaderText().empty());
    SetShowFriendContent(!IsDivider());
    SetIsItemDisabled(IsDivider());

    // A row that is neither a heading nor in `PvPListMode` is exactly one of friend, contact and
    // other.
    const bool isPlayer = !IsDivider() && UIMode() == SocialListItemUIMode::SocialListMode;
    const bool isFriend = isPlayer && (relations.IsFriend || relations.IsExternalFriend);
    // Someone without a player ID who has sent a request counts as other, since the response
    // buttons are shown only there.
    const bool isContact = isPlayer && !isFriend && !HasValidPlayerId() && !hasAsked;
    const bool isOther = isPlayer && !isFriend && !isContact;

    SetShowFriendRequestButton(isOther && !relations.HasLocalUserSentFriendRequest && !hasAsked &&
                               !IsBlockingFriendRequests() && !relations.IsBlocked);
    SetShowFriendRequestResponseButtons(isOther && hasAsked && !relations.IsBlocked);
    SetShowFriendRequestPending(isOther && relations.HasLocalUserSentFriendRequest);
    // An invite in either direction hides the challenge button. An incoming one brings up the
    // response buttons instead, as long as the friend is in this game.
    SetShowInviteToDuelButton(isFriend && IsOnline() && !isInvited && !invites);
    SetShowDuelInviteResponseButtons(isFriend && IsOnline() && invites);
    SetShowOnlineStatus(!isOther);
    SetShowDetailsButton(isOther);
    SetShowUnblockButton((isFriend || isOther) && relations.IsBlocked);
    SetHasContextMenu(isFriend || isOther);
    SetShowDiscordLogo(DisplayNameIsExternal() ||
                       ((isFriend || isOther) &&
                        ExternalAccountType() == social::ExternalAccountType::FullAccount &&
                        PresenceGroup() == ui::PresenceGroup::Elsewhere));
    // Has to run last: the base class reads `ShowOnlineStatus` to choose the label and the tag's
    // visibility.
    SocialPlayerData::UpdateComputedProperties();
}

}  // namespace ui
