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

/// For tests: a server with a Discord of its own, and players who meet there.
class TestDiscord : public platform::TestPlatform {
public:
    using Network = localserver::DiscordNetwork;

    struct Person : platform::TestPlayer {
        Person(localserver::Server& server, const std::string& id);

        DiscordManager& Discord = Get<DiscordManager>();
    };

    TestDiscord();

    /// A player of that name and id, not yet logged in.
    Person& Add(const std::string& id);

    /// The same once he is on Discord and his lists are there.
    Person& LogIn(const std::string& id);
    void LogIn(Person& person);
    void LogOut(Person& person);

    /// Runs all clients.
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
