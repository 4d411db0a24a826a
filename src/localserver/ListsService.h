#pragma once

#include <string>
#include <vector>

#include "social/assets/lists/common/lists.fwd.h"

namespace localserver {

class Error;
class Player;
class ProfileService;
class Server;

/// Returns the error for a request, such as a friend request, that the other player's or the
/// player's own lists don't allow. `whoId` is the id of the other player.
Error ListRefusal(social::assets::lists::common::ListsErrorType type, const std::string& whoId,
                  const std::string& message);

/// Manages friends, friend requests, blocked players and the like without Discord. Changes are
/// pushed to the clients of both players.
class ListsService {
public:
    using ListType = social::assets::lists::common::ListType;
    static constexpr int MaxFriends = 50;
    static constexpr int MaxRecentPlayers = 20;

    explicit ListsService(Server& server);

    // Call the following only within a step of the player.

    std::vector<std::string> Members(Player& player, ListType type) const;
    /// Adds a player at the end of the list. In the list of recent players, a known player moves to
    /// the end, and the oldest one is removed if the list is full. Players who are too young for
    /// friends aren't added to it.
    void Add(Player& player, ListType type, const std::string& id);
    void Remove(Player& player, ListType type, const std::string& id);
    /// Ends all friendships and friend requests of the player, and removes the player from the
    /// others' lists of recent players.
    void Leave(Player& player);

private:
    void Invite(Player& player, Player& other);
    void Accept(Player& player, Player& other);
    void Reject(Player& player, Player& other);
    void Unfriend(Player& player, Player& other);
    void Block(Player& player, Player& other);
    bool Has(Player& player, ListType type, const Player& other) const;
    void CheckRoom(Player& player, const Player& other) const;

    Server& _server;
    ProfileService& _profiles;
};

}  // namespace localserver
