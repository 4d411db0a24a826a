#include "game/client/ZEK.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "platform/core/Root.h"
#include "social/discord/DiscordManager.h"
#include "ui/core/messages/SocialMessages.h"

namespace game {
namespace {

using Link = ui::TrovDiscordAccountLinkMessage;

base::Task<> OnAccountLink(Link message) {
    const auto root = ZEK::Instance().Root();
    auto& discord = root->MustGetManagerOfType<social::DiscordManager>();
    co_await (message.Op == ui::DiscordAccountLinkOp::Link ? discord.LinkAccount()
                                                           : discord.UnlinkAccount());
}

}  // namespace

void TrovDiscordHandlers(Operator& registry) {
    // The player may take a long time to link the account, or never return to the app.
    registry.On<Link>(OnAccountLink, {.BesideQueue = true,
                                      .OnComplete = TellCallback(true),
                                      .OnError = TellCallback(false),
                                      .RateLimit = RateLimit{RateLimit::Kinds::Dedupe}});
}

}  // namespace game
