#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "localserver/DiscordNetwork.h"
#include "localserver/DiscordService.h"
#include "platform/testing/TestClient.h"
#include "social/discord/DiscordManager.h"

namespace social {

/// For tests: a server that simulates Discord, and players who meet there.
class TestDiscord : public platform::TestPlatform {
public:
    using Network = localserver::DiscordNetwork;

    struct Person : platform::TestPlayer {
        Person(localserver::Server& server, const std::string& id);

        DiscordManager& Discord = Get<DiscordManager>();
    };

    TestDiscord();

    /// Adds a player with that name and id, who isn't logged in yet.
    Person& Add(const std::string& id);

    /// Adds a player and logs in. Returns once the player is on Discord and the lists have been
    /// loaded.
    Person& LogIn(const std::string& id);
    void LogIn(Person& person);
    void LogOut(Person& person);

    /// Updates all clients until the condition is true.
    void RunUntil(const std::function<bool()>& condition);
    template <class T>
    T Wait(base::Task<T> task) {
        RunUntil([&] { return task.IsDone(); });
        return task.Get();
    }

    Network& Users = Server.Get<Network>();
    localserver::DiscordService& Service = Server.Get<localserver::DiscordService>();

private:
    base::Subscription _installed;
    std::vector<std::unique_ptr<Person>> _people;
};

}  // namespace social
