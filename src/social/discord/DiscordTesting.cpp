/*
 * Lets several simulated players meet on one local server. Everything advances by frames: `LogIn`,
 * `LogOut` and `Wait` start some work and then hand a condition to `RunUntil`, which updates all
 * players, not just the one concerned, until it holds. The constructor installs the local Discord
 * client first, so that it is in place for everyone added later.
 */
#include "social/discord/DiscordTesting.h"

#include "base/testing/Waiting.h"
#include "localserver/ProfileService.h"
#include "modes/matchmaking/MatchMakingManager.h"
#include "modes/relay/FerroxManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "social/discord/DiscordDebugManager.h"
#include "social/discordclient/LocalDiscordClient.h"

namespace social {

TestDiscord::Person::Person(localserver::Server& server, const std::string& id)
    : TestPlayer(
          server, id,
          {platform::CreateManager<platform::NotificationsManager>,
           platform::CreateManager<platform::PlayerProfileManager>,
           platform::CreateManager<modes::FerroxManager>, platform::CreateManager<DiscordManager>,
           platform::CreateManager<modes::MatchMakingManager>,
           platform::CreateManager<DiscordDebugManager>}) {
    Get<modes::FerroxManager>().SetAppVersion("1");
}

TestDiscord::TestDiscord() {
    platform::Config config;
    config.URL = Server.Url();
    config.Cert = Server.Authority();
    // The factory stays installed as long as this subscription lives. `_people` is declared after
    // it and so destroyed before it, which means that the players are gone before the channel
    // closes.
    _installed = LocalDiscordClient::Install(config);
}

TestDiscord::Person& TestDiscord::Add(const std::string& id) {
    Server.Players.Run(id, [&](localserver::Player& player) {
        Server.Get<localserver::ProfileService>().Set(player, "name", id);
    });
    return *_people.emplace_back(std::make_unique<Person>(Server, id));
}

TestDiscord::Person& TestDiscord::LogIn(const std::string& id) {
    Person& person = Add(id);
    LogIn(person);
    return person;
}

void TestDiscord::LogIn(Person& person) {
    // All logins are started before the first wait, so one that depends on another can still
    // finish.
    std::vector<base::AnyTask> logins;
    for (auto* callbacks : person.Root->GetManagersOfType<platform::LoginCallbacks>()) {
        logins.push_back(callbacks->OnLogin());
    }
    Wait(base::WhenAll(logins));
    // The session is fetched again in each frame, as it may be null at first.
    RunUntil([&] {
        const auto session = person.Discord.Session();
        return session && session->IsReady && person.Discord.IsIdle();
    });
}

void TestDiscord::LogOut(Person& person) {
    for (auto* callbacks : person.Root->GetManagersOfType<platform::LoginCallbacks>()) {
        Wait(callbacks->OnLogout());
    }
}

void TestDiscord::RunUntil(const std::function<bool()>& condition) {
    base::RunFramesUntil([&] {
        for (const auto& person : _people) person->Root->Update();
        return condition();
    });
}

}  // namespace social
