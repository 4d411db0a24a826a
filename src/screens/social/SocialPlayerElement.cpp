/*
 * Keeps the style classes and nested elements of a player's display in step with the data.
 * Callbacks swap the status class, and data sources travel downwards: from the chat button to the
 * player element, and from there to the avatar and the status dot.
 */
#include "screens/social/SocialPlayerElement.h"

#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/items/Avatar.h"

namespace ui {

void StatusIndicator::Bind() {
    RegisterPropertyChangeCallback("OnlineStatus", [this](SocialPlayerData& player) {
        SwapInClassList(*this, player.OnlineStatus(), Presence::OnlineStatusToClass);
    });
}

void SocialPlayerElement::Bind() {
    // Rows of strangers don't show a status, so they must not be grayed out either.
    const auto showStatus = [this](SocialPlayerData& player) {
        SwapInClassList(*this, player.OnlineStatus(), Presence::OnlineStatusToClass);
        if (player.ShowOnlineStatus()) return;
        for (const auto& [status, name] : Presence::OnlineStatusToClass) RemoveClass(name);
    };
    // Both properties decide the class, so both need the callback. Otherwise a row whose status
    // becomes hidden would keep its old class until the next status change.
    RegisterPropertyChangeCallback("OnlineStatus", showStatus);
    RegisterPropertyChangeCallback("ShowOnlineStatus", showStatus);
    RegisterPropertyChangeCallback("AvatarData", [this](SocialPlayerData& player) {
        if (auto* const avatar = Q<PlayerAvatar>()) avatar->SetDataSource(player.AvatarData());
    });
}

bool SocialPlayerElement::OnDataSourceChanged(SocialPlayerData* data) {
    if (auto* const status = Q<StatusIndicator>()) status->SetDataSource(OwnDataSource());
    return data != nullptr;
}

void FriendChatButton::Bind() {
    RegisterPropertyChangeCallback("SocialPlayerData", [this](FriendChatButtonData& button) {
        if (auto* const player = Q<SocialPlayerElement>()) {
            player->SetDataSource(button.SocialPlayerData());
        }
    });
    ButtonBase::Bind();
}

}  // namespace ui
