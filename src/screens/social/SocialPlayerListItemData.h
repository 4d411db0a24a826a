#pragma once

#include "base/UtcTime.h"
#include "modes/invites/IInvite.h"
#include "screens/social/SocialPlayerData.h"

namespace ui {

/// How another player stands to the local one.
struct PlayerRelations {
    bool IsFriend = false;
    bool IsExternalFriend = false;  ///< outside the game
    bool IsBlocked = false;
    bool IsIgnored = false;
    bool IsRecentPlayer = false;
    bool HasLocalUserSentFriendRequest = false;
    bool HasSentFriendRequestToLocalUser = false;  ///< in the game or outside
    // Null unless they wait for an answer.
    modes::InvitePtr IncomingDuelInvite, OutgoingDuelInvite;

    bool operator==(const PlayerRelations&) const = default;
};

enum class SocialListItemUIMode : int32_t {
    SocialListMode,  ///< with all that can be done with the player
    PvPListMode,     ///< to be chosen
};

/// A row in a list of players, or the heading of a group. What can be done there follows from how
/// the player stands to the local one, and from where he is.
class SocialPlayerListItemData : public SocialPlayerData {
public:
    static std::shared_ptr<SocialPlayerListItemData> Heading(std::string text);

    /// Null where the player is in no list.
    social::MemberPtr SocialListMember;

    void PopulateFrom(const pursuits::TrovPlayerProfile& profile);
    using SocialPlayerData::PopulateFrom;

    /// Whether enough is known of the player to show him.
    bool IsReadyForList() const;
    /// Shows somebody of whom nothing is heard under a name that anybody could have.
    void MakeReady();

    /// How long the player may still answer the invite, as a part of the row's width.
    void UpdateTimeoutMeter(base::UtcTime now);

    void UpdateComputedProperties() override;

    UI_PROP(SocialListItemUIMode, UIMode, SocialListItemUIMode::SocialListMode)
    UI_PROP(PlayerRelations, Relations)
    UI_PROP(bool, IsBlockingFriendRequests, false)  ///< from everybody
    UI_PROP(std::string, HeaderText)                ///< of a heading

    // What follows from these.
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
