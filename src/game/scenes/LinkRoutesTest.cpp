/*
 * Runs the game against a test server and checks that links reach their content, whether they come
 * from a message, a notification or the config data. RunWhile takes the condition to wait through
 * and returns true once it no longer holds, so the conditions here are the negated goals. One test
 * needs no game and only reads the objectives' config. The others cover the refusal of social
 * links for children and the order of screens when a notification opens the app.
 */
#include "game/scenes/LinkRoutes.h"

#include <gtest/gtest.h>

#include <set>

#include "base/Files.h"
#include "base/Json.h"
#include "economy/inventory/InventoryManager.h"
#include "engagement/bulletins/BulletinManager.h"
#include "engagement/home/HomeScreenManager.h"
#include "engagement/links/LinkRoutingManager.h"
#include "engagement/motd/MotdManager.h"
#include "engine/device/Device.h"
#include "engine/services/DesktopNotificationCenter.h"
#include "game/client/ZEK.h"
#include "game/flow/GameStateManager.h"
#include "game/startup/GameTesting.h"
#include "localserver/LoginService.h"
#include "localserver/players.pb.h"
#include "platform/core/Root.h"
#include "platform/push/PushNotificationsManager.h"
#include "screens/home/HomePanelsScreen.h"
#include "screens/home/inbox/InboxScreen.h"
#include "screens/missions/select/MissionSelectScreen.h"
#include "screens/objectives/ReworkedObjectivesScreen.h"
#include "screens/pvp/PvPHubScreen.h"
#include "screens/social/FriendsScreenStates.h"
#include "screens/trials/TrialsScreen.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

/// Collects all strings in the JSON that are links.
void FindLinks(const base::Json& json, std::set<std::string>& links) {
    // Covers arrays and objects. Iterating over an object visits its values, so keys that look
    // like links aren't collected.
    if (json.is_structured()) {
        for (const base::Json& part : json) FindLinks(part, links);
    } else if (json.is_string() && json.get_ref<const std::string&>().starts_with("game://")) {
        // The set drops duplicates, so a link that occurs in several places is followed once.
        links.insert(json);
    }
}

TEST(Home, ShowsNewsAndFollowsLinks) {
    TestGame game({{"FirstGameState", "GameStateHome"}});
    // Reads the store again on each call, so that the waiting conditions see new content and not a
    // snapshot.
    const auto state = [] { return ui::GameUIManager::Instance().Store.State(); };

    // The store's content after the login
    ASSERT_TRUE(game.RunWhile([&] { return !state()->HomeScreenLayout; }));
    ASSERT_TRUE(game.RunWhile([&] { return state()->Bulletins.Entities().size() < 2; }));
    const auto messages = state()->MotdMessages.Entities();
    EXPECT_EQ(messages.size(), 4);
    EXPECT_EQ(std::ranges::count_if(
                  messages, [](const auto& message) { return message->EndDate.has_value(); }),
              1);
    EXPECT_FALSE(state()->HomeScreenSideNavs.Entities().empty());

    // The reward of the welcome mail
    const auto root = ZEK::CurrentRoot();
    const auto& inventory = root->MustGetManagerOfType<economy::InventoryManager>();
    const auto coins = [&] { return inventory.GetResource("currency/sc")->Quantity(); };
    // The mails may arrive before the balance.
    ASSERT_TRUE(game.RunWhile([&] { return coins() == 0; }));
    // Taken only after the balance has arrived. With a value of 0 from before that, the balance
    // itself would be mistaken for part of the reward.
    const double before = coins();
    const auto mail = state()->Bulletins.Entities().at(0);
    EXPECT_EQ(mail->TryGetPresentable<engagement::CompoundBulletinPresentable>()->Subtitle,
              "From the harbor master");
    const auto claim =
        root->MustGetManagerOfType<engagement::BulletinManager>().ClaimBulletins({mail->ID()});
    // Waits for both effects of the claim, which may show up in different frames. The amount must
    // match exactly: a balance of 1000 has to become 1500.
    EXPECT_TRUE(game.RunWhile([&] { return coins() != before + 500 || !mail->Claimed(); }));
    claim.Get();

    // Links
    ASSERT_TRUE(game.RunWhile([] { return GameStateManager::Instance()->IsTransitioning(); }));
    std::string outside;
    // Records links that leave the app instead of opening a browser.
    engine::Device::Current().OpenUrl = [&outside](const std::string& url) { outside = url; };
    const auto follow = [](const std::string& link) {
        ui::GameUIManager::SendUIMessage(ui::TrovLinkMessage(link));
    };
    const auto& screens = *ui::ScreenManager::Instance();
    // Performs `how` and tells whether the downloads screen opens. Afterwards it closes the screen
    // and waits until it is gone, or the next call would succeed on the screen left by this one.
    const auto opensDownloads = [&](const std::function<void()>& how) {
        how();
        const bool isOpen =
            game.RunWhile([&] { return screens.ActiveScreen() != "DownloadStatusScreen"; });
        ui::ScreenManager::Instance()->ClearToRoot();
        game.RunWhile([&] { return screens.ActiveScreen() == "DownloadStatusScreen"; });
        return isOpen;
    };
    // Another host isn't a route of the game, so the address must reach the device unchanged,
    // including its query.
    follow("https://example.com/news?id=1");
    EXPECT_TRUE(game.RunWhile([&] { return outside != "https://example.com/news?id=1"; }));
    EXPECT_TRUE(opensDownloads([&] { follow("game://downloads"); }));
    // The web form with the host "game" must lead to the same route as the "game" scheme.
    EXPECT_TRUE(opensDownloads([&] { follow("https://game/downloads"); }));
    EXPECT_TRUE(opensDownloads([&] {
        // The cast to a reference throws if the notification center isn't the desktop one, which
        // can be operated by the test.
        auto& device =
            dynamic_cast<engine::DesktopNotificationCenter&>(engine::NotificationCenter::Current());
        const int shown = device.Schedule(
            {.Data = R"({"ID": "", "Link": "game://downloads", "NID": ""})"}, "", {});
        // The notification has to be delivered before it can be opened.
        game.RunWhile([&] { return !device.Delivered().contains(shown); });
        device.Open(shown);
        // The game is already running, so the test itself asks the manager to look for an opened
        // notification. The result isn't awaited here, since opensDownloads waits for the screen.
        base::FireAndForget(root->MustGetManagerOfType<platform::PushNotificationsManager>()
                                .CheckOpenNotification());
    }));

    // Returns the link to what the current screen shows.
    const auto shown = [&]() -> std::string {
        const auto screen = screens.CurrentScreen();
        // Returns nothing while a screen is still opening or closing, so a link only counts once
        // its screen has settled.
        if (!screen || screens.CurrentState() != ui::ScreenStates::ShowingScreen) return "";
        const ui::ScreenDataPtr data = screen->GetData();
        if (const auto* const inbox = dynamic_cast<ui::InboxScreenData*>(data.get())) {
            return "inbox?bulletinID=" + inbox->OpenToBulletinID;
        }
        if (const auto* const trials = dynamic_cast<ui::TrialsScreenData*>(data.get())) {
            return "trials?trialID=" + trials->Trial->TrialId;
        }
        if (const auto* const panels = dynamic_cast<ui::HomePanelsScreenData*>(data.get())) {
            // The category is the section that OpenPanels passed on, so it equals the name of the
            // route, "play" or "social".
            return panels->PanelCategory;
        }
        if (const auto* const goals = dynamic_cast<ui::ReworkedObjectivesScreenData*>(data.get())) {
            return "objectives?active_category=" + goals->InitialScreenTab;
        }
        if (const auto* const book = dynamic_cast<ui::MissionSelectScreenData*>(data.get())) {
            return "book?bookId=" + book->BookID;
        }
        if (const auto* const hub = dynamic_cast<ui::PvPHubScreenData*>(data.get())) {
            return "pvp?gameMode=" + hub->SelectedGameModeId();
        }
        // Reached if the data has none of the types above. The data isn't compared for friends:
        // the element for adding a friend tells the two links apart.
        const bool isSearch = screen->Q<ui::FriendsScreenAddFriendState>();
        return isSearch ? "friends?screenState=AddFriendScreen" : "friends";
    };
    // Consecutive links lead to different contents of the same screen.
    for (const std::string link :
         {"inbox?bulletinID=", "inbox?bulletinID=news", "inbox?bulletinID=gift",
          "trials?trialID=embers", "trials?trialID=deep-water", "play", "social",
          "objectives?active_category=daily", "objectives?active_category=voyage", "friends",
          "friends?screenState=AddFriendScreen", "book?bookId=harbor", "book?bookId=reef",
          "pvp?gameMode=quick-match", "pvp?gameMode=duels"}) {
        follow("game://" + link);
        // Compares the whole text, so the links in the list must be spelled just as `shown` builds
        // them. Nothing is closed between two links: the second one of a pair must replace the
        // content of the first.
        EXPECT_TRUE(game.RunWhile([&] { return shown() != link; })) << link;
    }

    // All links in the config data must lead somewhere.
    std::set<std::string> links;
    for (const auto& file : base::ListFiles("content/config")) {
        if (file.Path.extension() != ".json") continue;
        FindLinks(base::ParseJson(base::ReadFile(file.Path)), links);
    }
    // Without this check, a wrong folder or a changed scheme would leave the loop below empty and
    // the test would pass.
    EXPECT_FALSE(links.empty());
    for (const std::string& link : links) {
        // Checks only that a route accepts the link with its parameters. It doesn't wait for the
        // screens, so the links follow each other at once.
        EXPECT_TRUE(engagement::LinkRoutingManager::Instance().ProcessURL(link)) << link;
    }
}

TEST(Home, LeadsToAllObjectives) {
    const base::Json config = base::ParseJson(base::ReadFile("content/config/objectives.json"));
    for (const auto& [id, category] : config.at("zek.assets.objectives.client.Category").items()) {
        // The objectives screen shows "home", and the battle pass shows "season". Players can claim
        // the rewards of other categories only while a notification is visible.
        const auto tags = category.at("tags").get<std::set<std::string>>();
        EXPECT_TRUE(tags.contains("home") || tags.contains("season")) << id;
    }
    // Each objective leads to where the player can work on it, unless it only consists of others.
    const base::Json& objectives = config.at("zek.assets.objectives.common.Objective");
    for (const auto& [id, objective] : objectives.items()) {
        // The parts of an objective have its id with a number: "sail" may lack a call to action if
        // "sail#1" exists. The parts are entries of the same object, so the loop checks "sail#1"
        // in turn.
        EXPECT_TRUE(objective.contains("call_to_action") || objectives.contains(id + "#1")) << id;
    }
}

TEST(Home, TellsChildrenWhyLinksToFriendsDoNotOpen) {
    TestGame game(TestGame::AtHome());
    // Must be set before the game first runs, because the age has to be in place when the player
    // logs in. One year below the limit is the highest age that is still refused.
    game.Server.Get<localserver::LoginService>().BeforeLogin = [](localserver::Player& player) {
        player.State<localserver::Account>().set_age(localserver::LoginService::GrownUp - 1);
    };
    ASSERT_TRUE(game.RunWhile([] {
        // The screen manager doesn't exist during the first frames.
        const auto* const screens = ui::ScreenManager::Instance();
        return !screens || screens->ActiveScreen() != "HomeMenuScreen" ||
               GameStateManager::Instance()->IsTransitioning();
    }));
    // These are the three routes that call IsOldEnough. The hub does so only for duels, and only
    // after its check of the entitlement, so the player here must have that too.
    for (const char* const link : {"game://friends", "game://chat", "game://pvp?gameMode=duels"}) {
        EXPECT_FALSE(engagement::LinkRoutingManager::Instance().ProcessURL(link)) << link;
        // The result false alone doesn't prove the reason, since OpenHub also returns it without
        // the entitlement. The message does.
        EXPECT_TRUE(game.ReadNotice().starts_with("NOT YET")) << link;
    }
}

TEST(Home, FollowsTheLinkOfTheNotificationThatOpenedTheApp) {
    TestGame game(TestGame::AtHome());
    auto& device =
        dynamic_cast<engine::DesktopNotificationCenter&>(engine::NotificationCenter::Current());
    const int shown =
        device.Schedule({.Data = R"({"ID": "", "Link": "game://inbox", "NID": ""})"}, "", {});
    ASSERT_TRUE(game.RunWhile([&] { return !device.Delivered().contains(shown); }));
    // Unlike in the first test, nobody calls CheckOpenNotification here: the game has to find the
    // opened notification on its own while it starts.
    device.Open(shown);
    std::string way;
    int restsSince = 0;
    // Appends each new active screen to `way` and keeps the game running until nothing has
    // happened for a while. A new screen or a transition sets the count back to 0, and the 120th
    // quiet call in a row ends the wait.
    const auto follow = [&] {
        const auto* const screens = ui::ScreenManager::Instance();
        const std::string now = screens ? screens->ActiveScreen() : "";
        // A screen that stays active is already at the end of `way`, so it is listed once per
        // visit and not once per frame.
        const bool isNew = !now.empty() && !way.ends_with(now);
        if (isNew) way += " " + now;
        restsSince = isNew || GameStateManager::Instance()->IsTransitioning() ? 0 : restsSince + 1;
        return restsSince < 120;
    };
    ASSERT_TRUE(game.RunWhile(follow));
    ui::BackButtonManager::Get().TryGoBack();
    // The count is still 120 from the first wait. Without the reset, the next call could end the
    // wait before the way back has begun.
    restsSince = 0;
    ASSERT_TRUE(game.RunWhile(follow));
    // Compares only the end, so screens before the loading screen don't matter. The inbox must
    // open on top of the home menu, which is why going back leads there.
    EXPECT_TRUE(way.ends_with(" GameLoadingScreen HomeMenuScreen InboxScreen HomeMenuScreen"))
        << way;
}

}  // namespace
}  // namespace game
