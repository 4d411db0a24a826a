/*
 * Exercises the settings, profile, profile editor, stats and achievement screens in a running test
 * interface. The usual path is to dispatch state to the shared `GameUIManager` store, show a
 * screen, tap elements found by name, and compare the elements or the UI messages that come out.
 * Tests that need managers log a client in to a local server and dispatch its `Root` before the
 * screen under test is shown, because a screen may look its managers up while binding. Answers and
 * store changes reach the elements while frames run, so the tests advance frames before they check
 * such results.
 */
#include <gtest/gtest.h>

#include "base/testing/Waiting.h"
#include "economy/testing/EconomyTest.h"
#include "engine/device/Log.h"
#include "events/services/gamestats/game/v1/gamestats.methods.h"
#include "localserver/players.pb.h"
#include "platform/push/PushNotificationsManager.h"
#include "platform/services/ClientTelemetryManager.h"
#include "pursuits/leaderboards/GameStatsManager.h"
#include "screens/ScreensTesting.h"
#include "screens/system/EditAchievements.h"
#include "screens/system/EditProfile.h"
#include "screens/system/NotificationSettingsModal.h"
#include "screens/system/PlayerProfile.h"
#include "screens/system/SettingsScreen.h"
#include "screens/system/ViewStats.h"
#include "social/discord/DiscordTesting.h"
#include "toolkit/controls/Label.h"
#include "toolkit/core/Panel.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/messages/SettingsMessages.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SettingsStrings.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/heroes/HeroPictures.h"
#include "ui/widgets/inputs/Choices.h"
#include "ui/widgets/menus/TabMenu.h"
#include "ui/widgets/stats/StatWidgets.h"
#include "zek/services/errors/common/v1/errors.pb.h"
#include "zek/services/profile/game/v1/playerprofile.methods.h"
#include "zek/services/push_notifs/game/v1/push_notifs.methods.h"

namespace ui {
namespace {

using SystemScreensTest = ScreenTest;

TEST_F(SystemScreensTest, AnAccountCanBeDeletedAfterTheSettingsClose) {
    std::vector<TrovSettingMessage> asked;
    const auto listening = GameUIManager::OnUIMessage<TrovSettingMessage>().Subscribe(
        [&](const TrovSettingMessage& message) { asked.push_back(message); });
    auto& settings = Show<SettingsScreen>();
    settings.SetSelectTab(SettingsScreen::Tab::ACCOUNT);
    Test.Application.Run(2);
    Tap(MustQ(settings, "settings__delete-account-button"));
    // Replaces the settings while the question is still open. The question is an overlay, so it
    // outlives the screen that asked it, and confirming it must still send the message.
    Show<ViewStats>();  // as if a link had led there
    ASSERT_EQ(Screens->OverlayScreens().size(), 1u);
    auto& question = *Screens->OverlayScreens().front();
    Tap(MustQ(question, "confirmation-modal__confirm-button"));
    // Stops the test before `asked[0]` is read from an empty vector.
    ASSERT_EQ(asked.size(), 1u);
    EXPECT_EQ(asked[0].Type, TrovSettingMessage::SettingsType::DeleteAccount);
    // The answer comes when the settings are no longer the current screen. Nothing is expected
    // afterwards: the test passes if the callback copes with that.
    asked[0].Callback(true);
}

TEST_F(SystemScreensTest, TheDeletionStatusIsFetchedEvenIfTheRequestHasFailed) {
    // Keeps the callback of the request, so that the test itself can play the part of the failing
    // server.
    std::function<void(bool)> answer;
    const auto listening = GameUIManager::OnUIMessage<TrovSettingMessage>().Subscribe(
        [&](const TrovSettingMessage& message) { answer = message.Callback; });
    auto& settings = Show<SettingsScreen>();
    settings.SetSelectTab(SettingsScreen::Tab::ACCOUNT);
    Test.Application.Run(2);
    Tap(MustQ(settings, "settings__delete-account-button"));
    Tap(MustQ(*Screens->OverlayScreens().front(), "confirmation-modal__confirm-button"));
    // Calling an empty `std::function` would throw, so a request that was not sent ends the test
    // here.
    ASSERT_TRUE(answer);
    int fetches = 0;
    // Subscribing this late leaves out fetches sent while the settings opened. What is counted is
    // caused by the answer.
    const auto fetching =
        GameUIManager::OnUIMessage<TrovFetchAccountDeletionStatusMessage>().Subscribe(
            [&](const auto&) { ++fetches; });
    answer(false);
    EXPECT_EQ(fetches, 1);
}

TEST_F(SystemScreensTest, TheMuteCheckboxFollowsChangesFromOutside) {
    auto& mute = MustQFromInstance<Checkbox>(Show<SettingsScreen>(), "settings__mute-checkbox");
    using Type = TrovSettingMessage::SettingsType;
    // A checkbox that ignored the messages would keep one value and so fail one of the two passes,
    // whichever state it starts in.
    for (const bool muted : {true, false}) {
        GameUIManager::SendUIMessage(
            TrovSettingMessage(muted ? Type::SoundWasMuted : Type::SoundWasUnmuted));
        EXPECT_EQ(mute.IsActive(), muted);
    }
}

TEST_F(SystemScreensTest, ChildrenHaveNoFriendsTabInTheSettings) {
    // Pairs of an age and the number of tabs expected for it. The third tab is the one with the
    // socials content, so `tabs == 3` also tells whether that content should exist.
    const std::pair<int, size_t> cases[] = {{9, 2}, {30, 3}};
    for (const auto& [age, tabs] : cases) {
        social::TestDiscord discord;
        auto& player = discord.Add("me");
        // The age has to be in the saved account before the login below, as the tabs are expected
        // to depend on it once the settings are shown.
        discord.Server.Players.Run("me", [age](localserver::Player& saved) {
            saved.State<localserver::Account>().set_age(age);
        });
        discord.Wait(player.Discord.OnLogin());
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(player.Root));
        auto& settings = Show<SettingsScreen>();
        EXPECT_EQ(settings.All<TabMenuItem>().size(), tabs) << age;
        EXPECT_EQ(settings.Q("settings__socials-content") != nullptr, tabs == 3) << age;
        // Moves away from the settings before this pass's `discord` and its player are destroyed,
        // and lets the next pass open them again for another age.
        Show<ViewStats>();
    }
}

TEST_F(SystemScreensTest, ShowsAnErrorIfNotificationSettingsCannotBeLoaded) {
    using namespace zek::services::push_notifs::game::v1;
    using platform::CreateManager;
    platform::TestClient client({CreateManager<platform::NotificationsManager>,
                                 CreateManager<platform::ClientTelemetryManager>,
                                 CreateManager<platform::PushNotificationsManager>});
    // The handler does nothing but throw, so its return type has to be written out; it would
    // otherwise be deduced as `void`.
    client.Server.Handle(
        PushNotificationsServiceMethods::GetMutedCategories,
        [](const GetMutedCategoriesRequest&, localserver::Call&) -> GetMutedCategoriesResponse {
            throw localserver::Error(grpc::NOT_FOUND, "no")
                .With(zek::services::errors::common::v1::LocalizedErrorDetails());
        });
    client.Get<platform::PushNotificationsManager>().OnLogin().Get();
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
    Show<ViewStats>();
    Screens->ShowOverlay<NotificationSettingsModal>(std::make_shared<ModalBaseScreenData>());
    Test.RunSeconds(1);
    // Guards the `front()` below, which must not be called on an empty list.
    ASSERT_EQ(Screens->OverlayScreens().size(), 1u);
    const auto& status = MustQ<toolkit::Label>(*Screens->OverlayScreens().front(),
                                               "notification-settings-modal__status");
    // A round updates the client, which brings in the failed answer, and then runs a frame for the
    // interface. The wait ends as soon as the loading text is gone, whatever follows it; the check
    // afterwards tells the error from a successful load.
    base::RunFramesUntil([&] {
        client.Root->Update();
        Test.Application.Run(1);
        return status.Text() != std::string(SettingsStrings::NotificationSettingsLoading);
    });
    EXPECT_EQ(status.Text(), std::string(SettingsStrings::NotificationSettingsUnavailable));
}

TEST_F(SystemScreensTest, PinnedAchievementsAreKeptWhenTheInventoryChanges) {
    // Borrows the economy fixture as a plain object, since this test already has a fixture for the
    // screens. The empty `TestBody` is needed because googletest leaves it pure virtual, and such
    // a class could not be instantiated.
    struct Player : economy::EconomyTest {
        void TestBody() override {}
        // Adds one item and waits until the client sees the total. `expected` therefore includes
        // earlier grants: the second "achievements/b" is awaited as 2.
        void Earn(const std::string& id, int expected) {
            Give("itm", id, 1);
            WaitFor([&] { return ItemQuantity(id) == expected; });
        }
        // The items are put in place before the assets are loaded, and the root is dispatched
        // last, so that the editor opens with both achievements already owned.
        Player() {
            for (const char* const id : {"achievements/a", "achievements/b"}) PutItem(id);
            client.LoadAssets();
            Login();
            Earn("achievements/a", 1);
            Earn("achievements/b", 1);
            GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
        }
    } player;
    auto& editor = Show<EditAchievements>();
    // Writes the cards' states in order, such as "pinned free " for two cards with the first
    // selected. One comparison thus covers their number, order and selection.
    const auto cards = [&] {
        std::string all;
        for (auto* const card : editor.All<AchievementCard>()) {
            all += card->HasClass("item--selected") ? "pinned " : "free ";
        }
        return all;
    };
    Tap(MustQ(*editor.Q<AchievementCard>(), "button"));
    EXPECT_EQ(cards(), "pinned free ");
    // Raises a quantity from 1 to 2, which changes the inventory without adding a card.
    player.Earn("achievements/b", 2);
    // Gives the editor time to react. Without these frames the check below could pass merely
    // because the cards had not been updated yet.
    Test.RunSeconds(0.1f);
    EXPECT_EQ(cards(), "pinned free ");
}

TEST_F(SystemScreensTest, OtherPlayersProfilesShowOnlyTheServersStatistics) {
    using namespace events::services::gamestats::game::v1;
    platform::TestClient client({platform::CreateManager<pursuits::GameStatsManager>});
    // Scores the first requested statistic with 7 for "bob" and 1 for anyone else, so the number
    // on the screen reveals whose statistics were requested.
    client.Server.Handle(GameStatServiceMethods::GetScores,
                         [](const GetScoresRequest& request, localserver::Call&) {
                             GetScoresResponse reply;
                             auto& score = *reply.add_scores();
                             score.set_stat_key(request.stat_keys(0));
                             score.set_value(request.entity_id() == "bob" ? 7 : 1);
                             return reply;
                         });
    // Holds the reply back until `answer` is called, which makes the state before the reply
    // observable.
    const auto answer = client.Server.HoldNext(GameStatServiceMethods::GetScores);
    const auto numbers = [&] {
        std::string all;
        for (auto* const stat : Screens->CurrentScreen()->All<StatGroup>()) {
            // Groups that are not shown remain in the tree and would be found too. It is their
            // parent that is hidden, so its display style is the one to look at.
            if (stat->Parent()->ResolvedStyle().Display == toolkit::Display::None) continue;
            // A space follows each label, so a statistic without a value ends in two spaces, as in
            // "WINS  ".
            for (auto* const label : stat->All<toolkit::Label>()) all += label->Text() + " ";
        }
        return all;
    };
    Show<PlayerProfile>();
    // Without data the screen shows the local player, here with three groups and no values.
    EXPECT_EQ(numbers(), "TEAM POWER  LEGENDS  WINS  ");
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
    Show<ViewStats>();
    Show<PlayerProfile>(std::make_shared<PlayerProfileData>("bob"));
    // The reply is still held. The groups that belong to the local player must be gone already,
    // not just once the score arrives.
    EXPECT_EQ(numbers(), "WINS  ");
    answer();
    base::RunFramesUntil([&] {
        client.Root->Update();
        Test.Application.Run(1);
        return numbers() != "WINS  ";
    });
    EXPECT_EQ(numbers(), "WINS 7 ");
}

TEST_F(SystemScreensTest, TheProfileShowsTheHeroOfTheAvatar) {
    auto& profile = Show<PlayerProfile>();
    // Pairs of an avatar and the image keys of the logo and the picture, joined by a space. A
    // leading space thus means that there is no logo. "torv" alone is not a portrait's key, so it
    // falls back to the default like the empty avatar.
    const std::pair<const char*, const char*> cases[] = {
        {"torv_base_portrait", "torv_hero_logo torv_base_pose"},
        {"torv", " default_base_portrait"},
        {"default_base_portrait", " default_base_portrait"},
        {"", " default_base_portrait"}};
    for (const auto& [avatar, expected] : cases) {
        PlayerData player;
        player.Avatar = avatar;
        GameUIManager::Instance().Store.Dispatch(SetPlayerData(player));
        // The same profile stays open for all cases and needs frames to follow the store. As the
        // first case sets a logo, the second also proves that it is removed again.
        Test.Application.Run(3);
        const auto& logo = MustQ<AsyncImage>(MustQ<HeroLogo>(profile));
        EXPECT_EQ(logo.ImageKey() + " " + MustQ<AsyncImage>(profile, "hero-0").ImageKey(), expected)
            << avatar;
        EXPECT_GT(MustQ<InfoButton>(profile).WorldBound().width, 0) << "explains the picture";
    }
}

TEST_F(SystemScreensTest, TappingAStatisticOpensTheListAndItsIconATooltip) {
    auto& profile = Show<PlayerProfile>();
    // Returns the screen that is active after the tap, which tells a tooltip on the profile from a
    // move to another screen.
    const auto tap = [&](const char* part) {
        Tap(MustQFromInstance(profile, "stat-wins", part));
        return Screens->ActiveScreen();
    };
    EXPECT_EQ(tap("stat-icon"), "PlayerProfile");
    tap("stat-icon");  // closes the explanation
    EXPECT_EQ(tap("stat-value"), "ViewStats");
}

TEST_F(SystemScreensTest, TheAvatarsFrameCanBeRemoved) {
    PlayerData player;
    player.Avatar = "torv_base_portrait";
    player.Frame = "frame_neon";
    GameUIManager::Instance().Store.Dispatch(SetPlayerData(player));
    // Collects the saves as "avatar frame;". A removed frame leaves nothing between the space and
    // the semicolon.
    std::string saved;
    const auto listening = GameUIManager::OnUIMessage<TrovAvatarMessage>().Subscribe(
        [&](const TrovAvatarMessage& message) {
            saved += message.AvatarID + " " + message.FrameID + ";";
        });
    auto& editor = Show<EditProfile>();
    const auto save = [&] { Tap(*MustQ<StandardButtonRow>(editor).GetButtons().back()); };
    // Saving without a change shows that the frame is loaded and kept. Otherwise an empty frame in
    // the second save would prove nothing.
    save();
    // The last tab offers the frames, and its first item stands for having none: the avatar is
    // saved unchanged and the frame becomes empty.
    Tap(*editor.All<TabMenuItem>().back());
    Tap(MustQ<AvatarSelectItem>(editor));
    save();
    EXPECT_EQ(saved, "torv_base_portrait frame_neon;torv_base_portrait ;");
}

TEST_F(SystemScreensTest, TheProfileEditorWrapsWideNames) {
    PlayerData player;
    // W is among the widest letters, so this name takes far more room than a usual one of 15
    // letters.
    player.Name = std::string(15, 'W');
    GameUIManager::Instance().Store.Dispatch(SetPlayerData(player));
    auto& editor = Show<EditProfile>();
    Test.RunSeconds(1);
    const toolkit::Rect name = MustQ(editor, "player-name").WorldBound();
    const toolkit::Rect panel = MustQ(editor, "left-panel").WorldBound();
    // One unit of slack on either side allows for rounding in the layout.
    EXPECT_GE(name.x, panel.x - 1);
    EXPECT_LE(name.x + name.width, panel.x + panel.width + 1);
}

// Inventory and login come from the economy fixture, so the test sets up the interface itself.
class OwnedAvatars : public economy::EconomyTest {};

TEST_F(OwnedAvatars, AreNotReorderedByUnrelatedChanges) {
    for (const char* const id : {"avatar/torv", "avatar/aska", "pepper"}) PutItem(id);
    client.LoadAssets();
    Login();
    const auto give = [this](const char* id) {
        Give("itm", id, 1);
        WaitFor([&] { return ItemQuantity(id) == 1; });
        Settle();
    };
    give("avatar/aska");
    TestInterface test;
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
    auto& screens = test.AddScreens();
    screens.ShowScreen<EditProfile>(std::make_shared<EditProfileData>());
    test.RunSeconds(1);
    const auto first = [&] { return screens.CurrentScreen()->Q<AvatarSelectItem>(); };
    // The pepper is no avatar, so the first item must stay the same element. A new avatar does
    // change the list and replaces it.
    for (const auto& [id, isSeen] : {std::pair("pepper", false), {"avatar/torv", true}}) {
        // A raw pointer could match by chance if a new element were created at the old address. A
        // weak pointer yields null once its element is gone, which differs from the new one.
        const std::weak_ptr<toolkit::Element> before = first()->weak_from_this();
        give(id);
        test.Application.Run(3);
        EXPECT_EQ(before.lock().get() != first(), isSeen) << id;
    }
    EXPECT_EQ(screens.CurrentScreen()->All<AvatarSelectItem>().size(), 3u);
    // The store was given this client's root, so it is torn down here, before the fixture and its
    // client go.
    GameUIManager::Destroy();
}

TEST_F(SystemScreensTest, OnlyAVisibleProfileShowsAnError) {
    using namespace zek::services::profile::game::v1;
    social::TestDiscord discord;
    auto& me = discord.LogIn("me");
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(me.Root));
    std::atomic<bool> answers = false;
    discord.Server.Handle(ProfileServiceMethods::Lookup,
                          [&](const LookupRequest&, localserver::Call&) -> LookupResponse {
                              // Blocks while the flag is false, so that the test decides whether
                              // the profile is left before the failure is sent.
                              answers.wait(false);
                              throw localserver::Error(grpc::NOT_FOUND, "no")
                                  .With(zek::services::errors::common::v1::LocalizedErrorDetails());
                          });
    int failures = 0, told = 0;
    // The failure is logged whether or not the player is told. That gives the test something to
    // wait for in the pass where no toast may appear.
    const auto log = engine::Log::Listen([&](const engine::Log::Message& line) {
        failures += line.Type == engine::LogType::Exception;
    });
    const auto listening = GameUIManager::OnUIMessage<TrovToastMessage>().Subscribe(
        [&](const TrovToastMessage&) { ++told; });
    for (const bool stays : {false, true}) {
        // Must be reset before the profile is shown, or the second lookup would be answered at
        // once.
        answers = false;
        Show<PlayerProfile>(std::make_shared<PlayerProfileData>("bob"));
        if (!stays) Show<ViewStats>();
        answers = true;
        answers.notify_all();
        // Both counters run on across the passes: 1 failure and 0 toasts after the first, 2
        // failures and 1 toast after the second.
        discord.RunUntil([&] { return failures == (stays ? 2 : 1); });
        EXPECT_EQ(told, stays ? 1 : 0);
    }
}

TEST_F(SystemScreensTest, AnInvitedPlayerCannotBeInvitedAgain) {
    social::TestDiscord discord;
    auto& me = discord.LogIn("me");
    discord.LogIn("bob");
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(me.Root));
    std::vector<TrovFriendsListMessage> asked;
    const auto listening = GameUIManager::OnUIMessage<TrovFriendsListMessage>().Subscribe(
        [&](const TrovFriendsListMessage& message) { asked.push_back(message); });
    auto& profile = Show<PlayerProfile>(std::make_shared<PlayerProfileData>("bob"));
    const auto buttons = [&] { return MustQ<StandardButtonRow>(profile, "buttons").GetButtons(); };
    // A failed invitation must leave the button in place, which is what allows the second pass to
    // tap it again. The successful one removes it.
    for (const bool succeeds : {false, true}) {
        ASSERT_EQ(buttons().size(), 1u);
        Tap(*buttons().front());
        asked.back().Callback(succeeds);
    }
    EXPECT_EQ(asked.size(), 2u);
    EXPECT_EQ(buttons().size(), 0u);
}

TEST_F(SystemScreensTest, AFormerFriendCanBeInvitedAgain) {
    social::TestDiscord discord;
    auto& me = discord.LogIn("me");
    auto& bob = discord.LogIn("bob");
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(me.Root));
    auto& profile = Show<PlayerProfile>(std::make_shared<PlayerProfileData>("bob"));
    // Waiting is the check in this test: the button has to appear or vanish for the wait to end as
    // intended.
    const auto waitForButton = [&](bool isThere) {
        const auto& buttons = MustQ<StandardButtonRow>(profile, "buttons");
        discord.RunUntil([&] { return !buttons.GetButtons().empty() == isThere; });
    };
    // The button is there for a stranger, goes with a pending invitation, returns after the
    // friendship has ended, goes again for a blocked player and returns when the block is lifted.
    waitForButton(true);
    discord.Wait(me.Discord.Invite("bob"));
    waitForButton(false);
    discord.Wait(bob.Discord.Accept("me"));
    discord.Wait(me.Discord.Remove("bob"));
    waitForButton(true);
    discord.Wait(me.Discord.Block("bob"));
    waitForButton(false);
    discord.Wait(me.Discord.Unblock("bob"));
    waitForButton(true);
}

}  // namespace
}  // namespace ui
