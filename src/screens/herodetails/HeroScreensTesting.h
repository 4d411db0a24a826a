/*
 * Provides a logged-in player on a local server, together with the UI to look at that player's
 * heroes. The constructor prepares the services and managers, Own and OwnRune hand out content
 * through the server, and Begin creates the screens. What the player owns belongs to the client
 * and not to the screens, so it outlasts another Begin.
 */
#pragma once

#include <algorithm>

#include "engagement/reddots/RedDotManager.h"
#include "engagement/reddots/TrovRedDots.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/CharactersService.h"
#include "localserver/GamestoreService.h"
#include "localserver/GearsService.h"
#include "platform/data/ClientConfigsManager.h"
#include "screens/ScreensTesting.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"

namespace ui {

/// A test fixture: a player who owns heroes and runes of the game's own content, and the screens
/// about them.
class HeroScreens : public HeroCatalogTest {
protected:
    // The order matters: red dots and services are set up before Login, and the managers' OnLogin
    // follows it. Each Get waits, so a test begins with all of them finished. The references to
    // the managers are members with initializers and are already bound here.
    HeroScreens()
        : HeroCatalogTest({platform::CreateManager<platform::ClientConfigsManager>,
                           platform::CreateManager<engagement::RedDotManager>},
                          {"client_configs"}) {
        engagement::TrovRedDotSetup::RegisterAll(dots, *client.Root, "");
        client.Server.Get<localserver::GamestoreService>();
        client.Server.Get<localserver::GearsService>();
        client.Server.Get<localserver::CharactersService>();
        Login();
        gears.OnLogin().Get();
        roster.OnLogin().Get();
        dots.OnLogin().Get();
    }

    // Waits until the roster has grown, so it suits a hero whom the player doesn't own yet.
    heroes::ICharacterPtr Own(const std::string& templateId) {
        const size_t count = roster.Characters().size();
        Give("chr", templateId, 1);
        WaitFor([&] { return roster.Characters().size() > count; });
        const auto all = roster.Characters();
        return *std::ranges::find(all, templateId, &heroes::ICharacter::TemplateID);
    }
    // A player can own several runes of one template, so the new one is found as the first that
    // wasn't in the list before.
    heroes::GearPtr OwnRune(const std::string& templateId) {
        const auto before = gears.PlayerGears();
        Give("ger", templateId, 1);
        WaitFor([&] { return gears.PlayerGears().size() > before.size(); });
        const auto all = gears.PlayerGears();
        return *std::ranges::find_if(all, [&](const heroes::GearPtr& gear) {
            return std::ranges::find(before, gear) == before.end();
        });
    }
    // Also serves to start over: the former screens go first. The store then gets the client's
    // root, through which the screens reach the managers.
    void Begin(TestScreens::Outputs output = TestScreens::Outputs::None, float width = 1280) {
        player.reset();
        player.emplace(std::map<std::string, std::string>(), output, width);
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
    }
    /// Compares what `show` displays with the reference picture `name`.
    testing::AssertionResult Look(const std::string& name, const std::function<void()>& show) {
        return LooksInEachShape("screens/herodetails/testing/" + name, [&](float width) {
            Begin(TestScreens::Outputs::Offscreen, width);
            show();
            // Gives opening animations two seconds to settle before the picture is taken.
            player->Run(2);
            return player->Test.Application.ReadScreen();
        });
    }

    heroes::CharactersManager& roster = client.Get<heroes::CharactersManager>();
    heroes::GearsManager& gears = client.Get<heroes::GearsManager>();
    engagement::RedDotManager& dots = client.Get<engagement::RedDotManager>();
    // Declared last and so destroyed first, while the managers and the client that the screens use
    // still exist.
    std::optional<TestScreens> player;
};

}  // namespace ui
