#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "localserver/DiscordNetwork.h"
#include "localserver/DiscordService.h"
#include "localserver/ProfileService.h"
#include "modes/relay/FerroxManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "platform/testing/TestClient.h"
#include "social/discord/DiscordDebugManager.h"
#include "social/discord/DiscordManager.h"
#include "social/discord/client/LocalDiscordClient.h"

namespace social {

/// For tests: a server with a Discord of its own, and players who meet there.
class TestDiscord : public platform::TestPlatform {
public:
    using Network = localserver::DiscordNetwork;

    struct Person : platform::TestPlayer {
        Person(localserver::Server& server, const std::string& id)
            : TestPlayer(server, id,
                         {platform::CreateManager<platform::NotificationsManager>,
                          platform::CreateManager<platform::PlayerProfileManager>,
                          platform::CreateManager<modes::FerroxManager>,
                          platform::CreateManager<DiscordManager>,
                          platform::CreateManager<DiscordDebugManager>}) {
            Get<modes::FerroxManager>().SetAppVersion("1");
        }

        DiscordManager& Discord = Get<DiscordManager>();
    };

    TestDiscord() {
        platform::Config config;
        config.URL = Server.Url();
        config.Cert = Server.Authority();
        _installed = LocalDiscordClient::Install(config);
    }

    /// A player of that name and id, not yet logged in.
    Person& Add(const std::string& id) {
        Server.Players.Run(id, [&](localserver::Player& player) {
            Server.Get<localserver::ProfileService>().Set(player, "name", id);
        });
        return *_people.emplace_back(std::make_unique<Person>(Server, id));
    }

    /// The same once he is on Discord and his lists are there.
    Person& LogIn(const std::string& id) {
        Person& person = Add(id);
        LogIn(person);
        return person;
    }
    void LogIn(Person& person) {
        std::vector<base::AnyTask> logins;
        for (auto* callbacks : person.Root->GetManagersOfType<platform::LoginCallbacks>()) {
            logins.push_back(callbacks->OnLogin());
        }
        Wait(base::WhenAll(logins));
        RunUntil([&] {
            const auto session = person.Discord.Session();
            return session && session->IsReady && person.Discord.IsIdle();
        });
    }
    void LogOut(Person& person) {
        for (auto* callbacks : person.Root->GetManagersOfType<platform::LoginCallbacks>()) {
            Wait(callbacks->OnLogout());
        }
    }

    /// Runs all clients.
    void RunUntil(const std::function<bool()>& condition) {
        platform::RunFramesUntil([&] {
            for (const auto& person : _people) person->Root->Update();
            return condition();
        });
    }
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
