#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/Subscription.h"
#include "social/discord/MemberActions.h"
#include "social/lists/ISocialServerList.h"

/// What screens ask of the player's relations to others. Main thread.
namespace ui::SocialHelpers {

/// Whether the player is too young for friends, chat and the like.
bool IsSocialAgeRestricted();

/// What can be done with another player: by the member, or where that is null by the id. None where
/// neither is given, or nobody knows.
std::optional<social::MemberActions> GetActions(const social::MemberPtr& member,
                                                const std::string& playerId);

/// What a player is called, or "Player" while nobody knows.
std::string NameOf(const std::string& playerId);

void AttemptDiscordLink();
/// Asks first.
void AttemptDiscordUnlink();
/// Tells the name of the player's own account, now and whenever it changes; empty while none is
/// linked.
[[nodiscard]] base::Subscription SubscribeToDiscordAccountLinkage(
    std::function<void(const std::string& name)> onLinked);

}  // namespace ui::SocialHelpers
