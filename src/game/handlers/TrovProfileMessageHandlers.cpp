/*
 * Saves the player's avatar and name through UsernameManager and answers through the callbacks in
 * the message. A refused name is caught and reported with its own reason, while other errors leave
 * the handler and reach OnFailed through the OnError option of the registration.
 */
#include "base/Operators.h"
#include "game/client/ZEK.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "platform/core/Root.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "pursuits/username/UsernameManager.h"
#include "ui/core/messages/SocialMessages.h"

namespace game {
namespace {

/// Saves the player's picture and frame if they have changed.
base::Task<> OnSetAvatar(ui::TrovAvatarMessage message) {
    // Held until the coroutine ends, because `names` refers to a manager that belongs to this
    // root.
    const auto root = ZEK::Instance().Root();
    auto& names = root->MustGetManagerOfType<pursuits::UsernameManager>();
    auto profile =
        co_await base::FirstAsync(root->MustGetManagerOfType<platform::PlayerProfileManager>()
                                      .GetLocalTypedPlayer<pursuits::TrovPlayerProfile>());
    if (profile.ProfileImage != message.AvatarID) co_await names.SetProfileImage(message.AvatarID);
    if (profile.Frame() != message.FrameID) {
        // This changes the local profile only. The frame is then saved along with the other
        // decorations, which keep their values.
        profile.SetFrame(message.FrameID);
        co_await names.SetDecorations(profile.Decorations);
    }
    if (message.OnComplete) message.OnComplete();
}

/// Validates or changes the player's name. A rejected name isn't handled as an error but reported
/// to the sender.
base::Task<> OnSetUsername(ui::SetUsernameMessage message) {
    try {
        auto& names = ManagerOf<pursuits::UsernameManager>();
        co_await (message.Validate ? names.ValidateUsername(message.Username)
                                   : names.SetUsernameWithItem(message.Username));
    } catch (const pursuits::UsernameException& refusal) {
        // Leaves by co_return, so OnSuccess below isn't called as well.
        if (message.OnFailed) message.OnFailed(refusal.Error);
        co_return;
    }
    // After a mere validation this means that the name is acceptable, not that it has been
    // changed.
    if (message.OnSuccess) message.OnSuccess();
}

}  // namespace

void TrovProfileMessageHandlers(Operator& registry) {
    registry.On<ui::TrovAvatarMessage>(OnSetAvatar);
    // OnError receives the message but not the exception, so the sender gets a default
    // UsernameError.
    registry.On<ui::SetUsernameMessage>(
        OnSetUsername, {.OnError = [](const ui::SetUsernameMessage& message) {
            if (message.OnFailed) message.OnFailed(ui::SetUsernameMessage::UsernameError());
        }});
}

}  // namespace game
