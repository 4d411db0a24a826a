#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/Subscription.h"
#include "social/discord/MemberActions.h"
#include "social/lists/ISocialServerList.h"

/// Helpers for the player's relations to other players. Main thread only.
namespace ui::SocialHelpers {

/// Returns whether the player is too young for friends, chat and the like.
bool IsSocialAgeRestricted();

/// Returns what the player can do with another player, who is identified by `member` or, if that is
/// null, by `playerId`. Returns nothing if neither is given or the answer isn't known.
std::optional<social::MemberActions> GetActions(const social::MemberPtr& member,
                                                const std::string& playerId);

/// Returns the player's name, or "Player" while it isn't known.
std::string NameOf(const std::string& playerId);

void AttemptDiscordLink();
/// Asks for confirmation first.
void AttemptDiscordUnlink();
/// Calls `onLinked` with the name of the account linked to the player, now and whenever it changes.
/// The name is empty while no account is linked.
[[nodiscard]] base::Subscription SubscribeToDiscordAccountLinkage(
    std::function<void(const std::string& name)> onLinked);

}  // namespace ui::SocialHelpers
