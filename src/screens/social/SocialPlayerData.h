#pragma once

#include <map>

#include "social/lists/ISocialServerList.h"
#include "ui/foundation/items/ItemVisualElementData.h"

namespace pursuits {
struct TrovPlayerProfile;
}

namespace ui {

class AvatarData;

/// Where a player is: in this game, in another one or on Discord, or nowhere.
enum class PresenceGroup : int32_t { Online, Elsewhere, Offline };

namespace Presence {

using social::assets::presence::common::OnlineStatus;

PresenceGroup GroupForStatus(OnlineStatus status, bool inThisGame);
/// In the player's language.
std::string OnlineStatusToText(OnlineStatus status);
/// The style class of each status.
extern const std::map<OnlineStatus, std::string> OnlineStatusToClass;

}  // namespace Presence

/// One player as all social screens show him: who he is, and what he does.
class SocialPlayerData : public ItemVisualElementData {
public:
    SocialPlayerData();

    void PopulateFrom(const pursuits::TrovPlayerProfile& profile);
    void PopulateFrom(const social::assets::presence::common::PlayerPresence& presence);
    /// Null for none.
    void SetExternalAccountInfo(const social::DiscordUserPtr& account);

    bool HasValidPlayerId() const { return !PlayerID().empty(); }
    bool IsOnline() const { return PresenceGroup() == ui::PresenceGroup::Online; }

    void UpdateComputedProperties() override;

    /// Something has been heard of his presence.
    bool PresenceReceived = false;

    UI_PROP(std::string, PlayerID)  ///< empty for somebody who doesn't play the game
    UI_PROP(std::string, Name)
    UI_PROP(std::shared_ptr<ui::AvatarData>, AvatarData)
    UI_PROP(std::string, Level)
    UI_PROP(ui::PresenceGroup, PresenceGroup, ui::PresenceGroup::Offline)
    UI_PROP(Presence::OnlineStatus, OnlineStatus)
    UI_PROP(std::string, RichPresenceDetails)  ///< what he himself tells
    UI_PROP(bool, DisplayNameIsExternal, false)
    UI_PROP(social::ExternalAccountType, ExternalAccountType, social::ExternalAccountType::None)

    // What follows from these.
    UI_PROP(bool, ShowOnlineStatus, true)
    UI_PROP(std::string, UserStatusLabel)  ///< his status, or his level where that isn't shown
    UI_PROP(bool, ShowDiscordLogo, false)
};

}  // namespace ui
