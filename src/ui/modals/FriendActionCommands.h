#pragma once

#include <functional>
#include <string>

/// What the player does about another one. Who can't take it back is asked first. `done` may be
/// empty; it hears whether it has been done, and nothing where the player has thought better of it.
/// Main thread.
namespace ui::FriendActionCommands {

using Done = std::function<void(bool)>;

void Invite(const std::string& playerId, Done done = {});
void Remove(const std::string& playerId, Done done = {});
void Block(const std::string& playerId, Done done = {});
void Unblock(const std::string& playerId, Done done = {});
/// For an improper name. The device remembers whom the player has reported.
void Report(const std::string& playerId, Done done = {});
bool IsPlayerReported(const std::string& playerId);

}  // namespace ui::FriendActionCommands
