#pragma once

#include <string>
#include <vector>

#include "social/assets/lists/common/lists.fwd.h"

namespace localserver {

class Error;
class Player;
class ProfileService;
class Server;

/// Why the player can't stand to the other one as he wants.
Error ListRefusal(social::assets::lists::common::ListsErrorType type, const std::string& whoId,
                  const std::string& message);

/// Friends, invites and the like without Discord. Each change reaches the clients of both players.
class ListsService {
public:
    using ListType = social::assets::lists::common::ListType;
    static constexpr int MaxFriends = 50;
    static constexpr int MaxRecentPlayers = 20;

    explicit ListsService(Server& server);

    // Within a step of the player's.

    std::vector<std::string> Members(Player& player, ListType type) const;
    /// At the end, where a recent player comes again and drives out the oldest.
    void Add(Player& player, ListType type, const std::string& id);
    void Remove(Player& player, ListType type, const std::string& id);

private:
    void Invite(Player& player, Player& other);
    void Accept(Player& player, Player& other);
    void Reject(Player& player, Player& other);
    void Unfriend(Player& player, Player& other);
    void Block(Player& player, Player& other);
    bool Has(Player& player, ListType type, const Player& other) const;
    void CheckRoom(Player& player, const Player& other) const;

    ProfileService& _profiles;
};

}  // namespace localserver
