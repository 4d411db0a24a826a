#pragma once

#include <string>

namespace localserver {

class Player;
class Server;

/// Tracks the activities that players have started and not yet ended. Brokerage entries of the type
/// "pab" start and end activities, too; their extra "cat" holds the category.
class ActivitiesService {
public:
    explicit ActivitiesService(Server& server);

    // Call these within a step of the player. Starting an activity that is running or ending one
    // that isn't does nothing.

    void Start(Player& player, const std::string& category, const std::string& id);
    void End(Player& player, const std::string& category, const std::string& id);
    /// Ends the activity with this id in every category.
    void End(Player& player, const std::string& id);
};

}  // namespace localserver
