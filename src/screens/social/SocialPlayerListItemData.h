#pragma once

#include "base/UtcTime.h"
#include "modes/invites/IInvite.h"
#include "screens/social/SocialPlayerData.h"

namespace ui {

/// The relations between another player and the local one.
struct PlayerRelations {
    bool IsFriend = false;
    bool IsExternalFriend = false;  ///< outside the game
    bool IsBlocked = false;
    bool IsIgnored = false;
    bool IsRecentPlayer = false;
    bool HasLocalUserSentFriendRequest = false;
    bool HasSentFriendRequestToLocalUser = false;  ///< in the game or outside
    // Invites that are waiting for an answer, or null.
    modes::InvitePtr IncomingDuelInvite, OutgoingDuelInvite;

    bool operator==(const PlayerRelations&) const = default;
};

enum class SocialListItemUIMode : int32_t {
    SocialListMode,  ///< with buttons for all actions
    PvPListMode,     ///< only to select a player
};

/// A row in a list of players, or the heading of a group. The available actions depend on the
/// player's relations to the local one and on their presence.
class SocialPlayerListItemData : public SocialPlayerData {
public:
    static std::shared_ptr<SocialPlayerListItemData> Heading(std::string text);

    /// Null if the player isn't in any list.
    social::MemberPtr SocialListMember;

    void PopulateFrom(const pursuits::TrovPlayerProfile& profile);
    using SocialPlayerData::PopulateFrom;

    /// Returns whether enough is known about the player to show the row.
    bool IsReadyForList() const;
    /// Fills in a generic name and avatar if nothing is known about the player.
    void MakeReady();

    /// Updates the bar that shows how much time is left to answer the incoming duel invite.
    void UpdateTimeoutMeter(base::UtcTime now);

    void UpdateComputedProperties() override;

    UI_PROP(SocialListItemUIMode, UIMode, SocialListItemUIMode::SocialListMode)
    UI_PROP(PlayerRelations, Relations)
    UI_PROP(bool, IsBlockingFriendRequests, false)  ///< the player accepts no friend requests
    UI_PROP(std::string, HeaderText)                ///< only for headings

    // Computed from the properties above.
    UI_PROP(bool, IsDivider, false)
    UI_PROP(bool, ShowFriendContent, true)
    UI_PROP(bool, ShowFriendRequestButton, false)
    UI_PROP(bool, ShowFriendRequestPending, false)
    UI_PROP(bool, ShowFriendRequestResponseButtons, false)
    UI_PROP(bool, ShowInviteToDuelButton, false)
    UI_PROP(bool, ShowDuelInviteResponseButtons, false)
    UI_PROP(bool, ShowDetailsButton, false)
    UI_PROP(bool, ShowUnblockButton, false)
    UI_PROP(bool, HasContextMenu, false)
    UI_PROP(std::string, TimeoutMeterFillValue, "0%")
};
using PlayerRow = std::shared_ptr<SocialPlayerListItemData>;
using PlayerRows = std::vector<PlayerRow>;

}  // namespace ui
