#pragma once

#include <string>

namespace localserver {

class Player;
class Server;

/// Which activities the players have begun and not ended. Entries of the type "pab" begin and end
/// them too; their extra "cat" is the category.
class ActivitiesService {
public:
    explicit ActivitiesService(Server& server);

    // Within a step of the player's. What is so already stays.

    void Start(Player& player, const std::string& category, const std::string& id);
    void End(Player& player, const std::string& category, const std::string& id);
    /// Ends the activity of that id, whatever its category.
    void End(Player& player, const std::string& id);
};

}  // namespace localserver
