#include "base/Operators.h"
#include "game/operators/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "game/platform/ZEK.h"
#include "platform/core/Root.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "pursuits/username/UsernameManager.h"
#include "ui/core/messages/SocialMessages.h"

namespace game {
namespace {

/// Sends only what has changed.
base::Task<> OnSetAvatar(ui::TrovAvatarMessage message) {
    const auto root = ZEK::Instance().Root();
    auto& names = root->MustGetManagerOfType<pursuits::UsernameManager>();
    auto profile =
        co_await base::FirstAsync(root->MustGetManagerOfType<platform::PlayerProfileManager>()
                                      .GetLocalTypedPlayer<pursuits::TrovPlayerProfile>());
    if (profile.ProfileImage != message.AvatarID) co_await names.SetProfileImage(message.AvatarID);
    if (profile.Frame() != message.FrameID) {
        profile.SetFrame(message.FrameID);
        co_await names.SetDecorations(profile.Decorations);
    }
    if (message.OnComplete) message.OnComplete();
}

}  // namespace

void TrovProfileMessageHandlers(Operator& registry) {
    registry.On<ui::TrovAvatarMessage>(OnSetAvatar);
}

}  // namespace game
