#pragma once

#include <map>

#include "social/lists/ISocialServerList.h"
#include "ui/foundation/items/ItemVisualElementData.h"

namespace pursuits {
struct TrovPlayerProfile;
}

namespace ui {

class AvatarData;

/// Where a player is: in this game, elsewhere (in another game or on Discord), or offline.
enum class PresenceGroup : int32_t { Online, Elsewhere, Offline };

namespace Presence {

using social::assets::presence::common::OnlineStatus;

PresenceGroup GroupForStatus(OnlineStatus status, bool inThisGame);
/// Returns the name of the status in the player's language.
std::string OnlineStatusToText(OnlineStatus status);
/// The style class of each status.
extern const std::map<OnlineStatus, std::string> OnlineStatusToClass;

}  // namespace Presence

/// A player as shown on all social screens: identity and presence.
class SocialPlayerData : public ItemVisualElementData {
public:
    SocialPlayerData();

    void PopulateFrom(const pursuits::TrovPlayerProfile& profile);
    void PopulateFrom(const social::assets::presence::common::PlayerPresence& presence);
    /// `account` may be null.
    void SetExternalAccountInfo(const social::DiscordUserPtr& account);

    bool HasValidPlayerId() const { return !PlayerID().empty(); }
    bool IsOnline() const { return PresenceGroup() == ui::PresenceGroup::Online; }

    void UpdateComputedProperties() override;

    /// True once any presence data has arrived.
    bool PresenceReceived = false;

    UI_PROP(std::string, PlayerID)  ///< empty for people who don't play the game
    UI_PROP(std::string, Name)
    UI_PROP(std::string, Tag)  ///< distinguishes players with the same name
    UI_PROP(std::shared_ptr<ui::AvatarData>, AvatarData)
    UI_PROP(std::string, Level)
    UI_PROP(ui::PresenceGroup, PresenceGroup, ui::PresenceGroup::Offline)
    UI_PROP(Presence::OnlineStatus, OnlineStatus)
    UI_PROP(std::string, RichPresenceDetails)  ///< the player's current activity
    UI_PROP(bool, DisplayNameIsExternal, false)
    UI_PROP(social::ExternalAccountType, ExternalAccountType, social::ExternalAccountType::None)

    // Computed from the properties above.
    UI_PROP(bool, ShowOnlineStatus, true)
    UI_PROP(bool, ShowTag, false)
    UI_PROP(std::string, UserStatusLabel)  ///< the status, or the level if the status isn't shown
    UI_PROP(bool, ShowDiscordLogo, false)
};

}  // namespace ui
