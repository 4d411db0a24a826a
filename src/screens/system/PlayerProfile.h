#pragma once

#include "base/Task.h"
#include "ui/core/utils/PlayerProfileData.h"
#include "ui/core/utils/StagedScreen.h"
#include "ui/widgets/menus/ContextMenu.h"

namespace ui {

/// The profile of a player: the picture with its hero, the names and the stats. The local player
/// can edit the profile; other players can be befriended, blocked or reported.
class PlayerProfile final : public StagedScreen<PlayerProfileData> {
protected:
    void OnInit() override;
    void Bind() override;
    Parts PartsIn() override { return {Q("first"), Q("second")}; }

private:
    void ViewLocalPlayer();
    base::Task<> ViewRemotePlayer(std::string playerId);
    void FollowRelationship();
    void OfferFriendRequest();
    void SetAvatarIcon(const std::string& key);

    void OnLocalContextMenuOpened(toolkit::Vector2 position);
    void OnRemoteContextMenuOpened(toolkit::Vector2 position);

    ContextMenuPopup _menu{*this};
};

}  // namespace ui
