#pragma once

#include <functional>
#include <string>

#include "base/Task.h"
#include "modes/invites/IInvite.h"
#include "social/lists/ISocialServerList.h"

/// What a player can do about another player. Actions that can't be undone ask for confirmation
/// first. `done` may be empty; it is told whether the action succeeded, and isn't called if the
/// player cancels. The returned tasks end with the action, so that a button can stay disabled until
/// then. Main thread only.
namespace ui::FriendActionCommands {

using Done = std::function<void(bool)>;

base::Task<> ShowProfile(const std::string& playerId, Done done = {});
base::Task<> Invite(const std::string& playerId, Done done = {});
/// Answers a friend request where it was made: in the game, outside of it, or both. `member` is
/// null for players who aren't in any list.
base::Task<> RespondToFriendRequest(const social::MemberPtr& member, const std::string& playerId,
                                    bool accept);
/// Answers all friend requests made in the game.
base::Task<> RespondToAll(bool accept, Done done = {});
/// Sends a friend request outside the game.
base::Task<> InviteExternal(const social::MemberPtr& member, Done done = {});
void Remove(const std::string& playerId, Done done = {});
/// Also removes friends who don't play the game. `name` is the name by which the player knows them.
void Remove(const social::MemberPtr& member, const std::string& name, Done done = {});
void Block(const std::string& playerId, Done done = {});
base::Task<> Unblock(const std::string& playerId, Done done = {});
/// Reports an improper name. The device remembers which players have been reported.
void Report(const std::string& playerId, Done done = {});
bool IsPlayerReported(const std::string& playerId);

base::Task<> SendDuelInvite(const std::string& playerId);
base::Task<> ResponseToInvite(const modes::InvitePtr& invite, bool accept);

}  // namespace ui::FriendActionCommands
