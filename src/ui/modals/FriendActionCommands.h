#pragma once

#include <functional>
#include <string>

#include "base/Task.h"
#include "modes/invites/IInvite.h"
#include "social/lists/ISocialServerList.h"

/// What the player does about another one. Who can't take it back is asked first. `done` may be
/// empty; it hears whether it has been done, and nothing where the player has thought better of it.
/// The tasks end with what they do, so that a button can rest so long. Main thread.
namespace ui::FriendActionCommands {

using Done = std::function<void(bool)>;

base::Task<> ShowProfile(const std::string& playerId, Done done = {});
base::Task<> Invite(const std::string& playerId, Done done = {});
/// Answers a request for friendship where it was made: in the game, outside, or both. The member is
/// null for somebody who is in no list.
base::Task<> RespondToFriendRequest(const social::MemberPtr& member, const std::string& playerId,
                                    bool accept);
/// Answers all who have asked in the game.
base::Task<> RespondToAll(bool accept, Done done = {});
/// Asks somebody for friendship outside the game.
base::Task<> InviteExternal(const social::MemberPtr& member, Done done = {});
void Remove(const std::string& playerId, Done done = {});
/// Also somebody who doesn't play the game; `name` is what the player knows him by.
void Remove(const social::MemberPtr& member, const std::string& name, Done done = {});
void Block(const std::string& playerId, Done done = {});
base::Task<> Unblock(const std::string& playerId, Done done = {});
/// For an improper name. The device remembers whom the player has reported.
void Report(const std::string& playerId, Done done = {});
bool IsPlayerReported(const std::string& playerId);

base::Task<> SendDuelInvite(const std::string& playerId);
base::Task<> ResponseToInvite(const modes::InvitePtr& invite, bool accept);

}  // namespace ui::FriendActionCommands
