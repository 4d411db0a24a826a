/*
 * Runs the launcher in a windowless game with a local server and checks logins, fights, the home
 * screen and reported failures. The fixture opens the launcher, then the tests either await the
 * `LaunchPaths` tasks or operate the controls of the screen. The helpers wait through `RunWhile`,
 * which keeps the game running as long as its condition holds. The steps of a test build on each
 * other: picks, login and current state carry over from one to the next.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Text.h"
#include "devtools/launcher/LaunchPaths.h"
#include "devtools/launcher/LauncherFetches.h"
#include "devtools/launcher/LauncherStates.h"
#include "devtools/launcher/SelectorScreen.h"
#include "economy/inventory/InventoryManager.h"
#include "engine/device/Preferences.h"
#include "game/client/ZEK.h"
#include "game/fight/FightControls.h"
#include "game/flow/GameStateManager.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateGameplay.h"
#include "game/steps/fight/ReplaySteps.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/NotificationsService.h"
#include "platform/login/LoginManager.h"
#include "screens/boot/GameLoadingScreen.h"
#include "screens/boot/LogInQueueScreen.h"
#include "toolkit/controls/DropDown.h"
#include "toolkit/controls/TextField.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "ui/foundation/InputScript.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "zek/assets/login/common/login_errors.pb.h"
#include "zek/services/data/common/v1/discovery.methods.h"

namespace devtools {
namespace {

using game::GameStateManager;

/// The game with the developers' launcher, without a window.
struct Launcher : testing::Test {
    // `Game` names a first state that is registered only here, once its services exist. The
    // condition also covers the time before the screen's instance is there.
    Launcher() {
        AddLauncherStates();
        EXPECT_TRUE(Game.RunWhile([] { return !SelectorScreen::Instance() || !IsAt("Selector"); }));
    }

    // False during a transition, so waiting for a state means waiting until it has been entered
    // completely. "Selector" stands for GameStateSelector and doesn't match
    // GameStateSelectorLogin.
    static bool IsAt(const std::string& state) {
        const auto& states = *GameStateManager::Instance();
        return !states.IsTransitioning() && states.CurrentStateName() == "GameState" + state;
    }
    /// Waits for the task and returns whether it succeeds.
    template <class T>
    bool Succeeds(const base::Task<T>& task) {
        // A task that fails just gives false, which some tests want. One that doesn't end within
        // the run also fails the test here.
        EXPECT_TRUE(Game.RunWhile([&] { return !task.IsDone(); }));
        return task.IsDone() && !task.Error();
    }
    static std::string Player() {
        return game::ManagerOf<platform::LoginManager>().LocalPlayerID();
    }

    // Declared before `Picks`, whose initializer needs the server's URL.
    game::TestGame Game{{{"FirstGameState", "GameStateSelector"}}};
    LauncherPicks Picks{.Server = {.Name = "Here", .Url = Game.Server.Url()},
                        .Namespace = "default",
                        .LanguageCode = "en-US",
                        .Authenticator = "guest",
                        .SkipAllTutorials = true};
};

std::shared_ptr<const ui::TrovStartDebugFightMessage::DebugFightCharacter> Fighter(
    const char* hero) {
    return std::make_shared<ui::TrovStartDebugFightMessage::DebugFightCharacter>(
        ui::TrovStartDebugFightMessage::DebugFightCharacter{.TemplateID = hero, .Level = 9});
}

TEST_F(Launcher, StartsFightsWithDifferentAccounts) {
    const auto snapshots = LauncherFetches::FetchSnapshots(Game.Server.Url(), "default", "en-US");
    ASSERT_TRUE(Succeeds(snapshots));
    ASSERT_GT(snapshots.Get().size(), 1);
    EXPECT_EQ(snapshots.Get()[1].Label, "All heroes (all-heroes)");

    std::set<std::string> players;
    std::vector<size_t> heroes;
    std::weak_ptr<platform::Root> lastClient;
    for (const SnapshotOption& snapshot : snapshots.Get()) {
        Picks.Snapshot = snapshot;
        ASSERT_TRUE(Succeeds(LaunchPaths::Login(Picks)));
        EXPECT_TRUE(SelectorScreen::Instance()->LoginStatus.Value());
        // In the first round the pointer is still empty and counts as expired. Later it tells
        // whether anything still owns the client of the round before.
        EXPECT_TRUE(lastClient.expired()) << "the previous platform client was not destroyed";
        lastClient = game::ZEK::CurrentRoot();
        players.insert(Player());
        heroes.push_back(game::ManagerOf<heroes::CharactersManager>().Characters().size());
    }
    EXPECT_EQ(players.size(), snapshots.Get().size());
    EXPECT_GT(heroes[1], heroes[0]);

    Picks.Scene = SceneInfo::NewArenaSceneInfo("courtyard", "courtyard");
    // Neither team has a main character yet. The login survives the refusal, so the next call can
    // start the fight without a new one.
    EXPECT_FALSE(Succeeds(LaunchPaths::Play(Picks)));
    EXPECT_EQ(Game.ReadNotice(), "Cannot start fight: Both teams need a main character.");

    Picks.LeftTeam.Main = Fighter("aska");
    Picks.RightTeam = {.AIProfileID = "medium", .Main = Fighter("borin")};
    ASSERT_TRUE(Succeeds(LaunchPaths::Play(Picks)));
    ASSERT_TRUE(IsAt("Gameplay"));
    game::FightControls::GoFromGameToUI();
    EXPECT_TRUE(Game.RunWhile([] { return !IsAt("Selector"); }));
    // Fights lead back to the state before the login, not to the one they were started from.
    EXPECT_FALSE(SelectorScreen::Instance()->LoginStatus.Value());
}

/// Uses the launcher's screen as a developer would.
struct LauncherScreen : Launcher {
    toolkit::Element& Part(const char* name) {
        const auto& node = SelectorScreen::Instance()->SceneNode();
        return ui::MustQ(*node.GetComponent<ui::UIDocument>()->Root(), name);
    }
    void Pick(toolkit::Element& row, const std::string& text) {
        auto& list = ui::MustQ<toolkit::DropDown>(row);
        // The choices can arrive later than the screen, as the snapshots do from the server, so
        // this waits for the text before selecting it.
        EXPECT_TRUE(Game.RunWhile([&] { return std::ranges::count(list.Choices(), text) == 0; }));
        list.SetValue(text);
    }
    void Pick(const char* row, const std::string& text) { Pick(Part(row), text); }
    void PickFighter(const char* side, const std::string& hero, const std::string& level) {
        toolkit::Element& fighter = Part(side);  // the main fighter
        for (const char* const row : {"Character", "Template"}) {
            Pick(ui::MustQ(fighter, row), hero);
        }
        ui::MustQ<toolkit::TextField>(ui::MustQ(fighter, "Level")).SetValue(level);
    }
    // Calls the button's handler directly once it is enabled, then waits for the end of the
    // transition. `leadsTo` must differ from the current state, or the last wait could end before
    // anything has happened.
    void Press(const char* button, const char* leadsTo) {
        const auto data = ui::MustQ<ui::StandardButton>(Part(button)).GetOrCreateData();
        EXPECT_TRUE(Game.RunWhile([&] { return !data->CanBePressed(); }));
        data->OnClick(*data);
        EXPECT_TRUE(Game.RunWhile([&] { return !IsAt(leadsTo); }));
    }
};

TEST_F(LauncherScreen, UsesAndRemembersTheSelectedOptions) {
    Pick("Snapshots", "All heroes (all-heroes)");
    Pick("FocusTimeout", "2 minutes");
    ui::MustQ<toolkit::TextField>(Part("TelemetryTag")).SetValue("night");
    Press("LoginBtn", "SelectorLogin");
    const auto& states = *GameStateManager::Instance();
    // A copy, as the current state and its config change with the fight below.
    const platform::Config login =
        *states.CurrentState().ConfigAs<game::LoginGameStateConfig>()->ZekConfig;
    EXPECT_EQ(login.URL, Game.Server.Url());
    EXPECT_EQ(login.Namespace, "default");
    EXPECT_EQ(login.Language, "en-US");
    EXPECT_EQ(login.SnapshotID, "all-heroes");
    EXPECT_EQ(login.FocusRegloginTimeout, 120);
    EXPECT_EQ(login.AdditionalHeaders.at("zek-telemetry-tag"), "night");

    // Scenes come from the logged-in client, so this has to follow the login.
    Pick("Scene", "PvE - Harbour");
    PickFighter("LeftCharacters", "Borin", "7");
    Pick(ui::MustQ(Part("LeftCharacters"), "PrimarySpecial"), "Avalanche (3)");
    // The level "none" results in level 1 in the setup.
    PickFighter("RightCharacters", "Torv", "none");
    Pick("TeamAI", "Hard");
    Press("PlayButton", "Gameplay");
    const auto setup =
        states.CurrentState().ConfigAs<game::GameStateGameplay::GameplayGameStateConfig>()->Setup;
    EXPECT_EQ(setup->environment(), "harbour");
    EXPECT_EQ(setup->left().main().template_i_d(), "borin");
    EXPECT_EQ(setup->left().main().level(), 7);
    EXPECT_EQ(setup->right().main().level(), 1);
    EXPECT_EQ(setup->right().ai_profile().i_d(), "hard");

    game::FightControls::GoFromGameToUI();
    EXPECT_TRUE(Game.RunWhile([] { return !IsAt("Selector"); }));
    // Nothing is picked again before this login. The scene and the teams are available only after
    // it, so the kept picks are read at the end.
    Press("LoginBtn", "SelectorLogin");
    const LauncherPicks kept = SelectorScreen::Instance()->Picks();
    EXPECT_EQ(kept.Snapshot.ID, "all-heroes");
    EXPECT_EQ(kept.TelemetryTag, "night");
    EXPECT_EQ(kept.Scene.EnvironmentID, "harbour");
    EXPECT_EQ(kept.LeftTeam.Main->SuperMove1, "avalanche");
    EXPECT_EQ(kept.RightTeam.AIProfileID, "hard");
}

TEST_F(Launcher, OpensTheHomeScreenWithAndWithoutTheStartScreens) {
    ui::InputScript taps(base::ReadFile("content/resources/input/NewPlayer.taps"));
    bool hasQueued = false;
    // The recorded taps lead through the start screens. The queue's screen is gone again by the
    // time home is reached, so each frame looks for it and the flag remembers it.
    Game.EachFrame = [&] {
        taps.Play(Game.Application->World().Input);
        hasQueued |= ui::ScreenManager::Instance()->IsShowing<ui::LogInQueueScreen>();
    };
    Picks.LoginQueue = "0m1s";
    ASSERT_TRUE(Succeeds(LaunchPaths::Launch(Picks)));
    // Launch passes through the start screens, so the test doesn't count on being at home as soon
    // as the task is done, as it does after `QuickPlay` below.
    ASSERT_TRUE(Game.RunWhile([] { return !IsAt("Home"); }));
    EXPECT_TRUE(hasQueued);
    const std::string player = Player();
    EXPECT_NE(player, "");

    Picks.Snapshot.ID = "full-purse";
    // `Picks.Scene` has no environment, which means home, so no teams are needed.
    ASSERT_TRUE(Succeeds(LaunchPaths::QuickPlay([this] { return Picks; })));
    EXPECT_TRUE(IsAt("Home"));
    EXPECT_NE(Player(), player);
    const auto coins = game::ManagerOf<economy::InventoryManager>().GetResource("currency/sc");
    ASSERT_TRUE(coins);
    EXPECT_GT(coins->Quantity(), 1'000'000);
}

TEST_F(Launcher, ReappearsAfterTheServerLogsThePlayerOut) {
    ASSERT_TRUE(Succeeds(LaunchPaths::Login(Picks)));
    Game.Server.Get<localserver::NotificationsService>().Push(
        zek::assets::login::common::LoggedOutNotification());
    EXPECT_TRUE(Game.ReadNotice().starts_with("LOGGED OUT!"));
    EXPECT_TRUE(Game.RunWhile([] { return !IsAt("Selector"); }));
    EXPECT_FALSE(SelectorScreen::Instance()->LoginStatus.Value());
}

TEST_F(Launcher, StaysOpenAndReportsInvalidChoices) {
    // The loading screen is left open for the next state, and must be closed on failure, too.
    Picks.Scene = SceneInfo::NewArenaSceneInfo("courtyard", "courtyard");
    EXPECT_FALSE(Succeeds(LaunchPaths::QuickPlay([this] { return Picks; })));
    EXPECT_EQ(Game.ReadNotice(), "Cannot start fight: Both teams need a main character.");
    EXPECT_FALSE(ui::ScreenManager::Instance()->StackContains<ui::GameLoadingScreen>());

    // The "ä" isn't ASCII, and the tag is sent as a header. The notice lacks the title that
    // `TellOf` uses, so the refusal doesn't come from the login step.
    Picks.TelemetryTag = "Nächte";
    EXPECT_FALSE(Succeeds(LaunchPaths::Login(Picks)));
    EXPECT_TRUE(Game.ReadNotice().starts_with("Telemetry Tag: "));
    Picks.TelemetryTag.clear();
    Picks.Authenticator = "mx";
    EXPECT_FALSE(Succeeds(LaunchPaths::Login(Picks)));
    EXPECT_EQ(Game.ReadNotice(), "The login failed: No account service is configured");
    Picks.Authenticator = "guest";
    Picks.Snapshot.ID = "gone";
    EXPECT_FALSE(Succeeds(LaunchPaths::Login(Picks)));
    EXPECT_TRUE(Game.ReadNotice().starts_with("The login failed: "));
    // The login tree handles the failure itself, so the state stays entered although the task is
    // cancelled.
    EXPECT_TRUE(IsAt("SelectorLogin"));

    Picks.Snapshot.ID = "all-heroes";
    EXPECT_TRUE(Succeeds(LaunchPaths::Login(Picks)));

    const auto replay = game::ReplayConfig::DefaultReplaysPath() / "replay.json";
    // Incomplete JSON. Both teams are set below, so missing fighters can't be the reason for the
    // refusal.
    base::WriteFile(replay, "{");
    Picks.LeftTeam.Main = Picks.RightTeam.Main = Fighter("aska");
    Picks.ShowsReplay = true;
    EXPECT_FALSE(Succeeds(LaunchPaths::Play(Picks)));
    EXPECT_TRUE(Game.ReadNotice().starts_with("Cannot start fight: " + replay.string() + ", "));
}

// Needs a game of its own because the fixture starts in the other state. No launcher is open yet,
// so the login tree has to load its scene, too.
TEST(LauncherWithALogin, CanBeTheFirstGameState) {
    game::TestGame game({{"FirstGameState", "GameStateSelectorLogin"}});
    AddLauncherStates();
    EXPECT_TRUE(game.RunWhile([] { return !Launcher::IsAt("SelectorLogin"); }));
    EXPECT_TRUE(SelectorScreen::Instance()->LoginStatus.Value());
    EXPECT_FALSE(ui::ScreenManager::Instance()->StackContains<ui::GameLoadingScreen>());
}

TEST_F(Launcher, SortsLikelyNamespacesFirst) {
    using namespace zek::services::data::common::v1;
    GetNamespaceResponse reply;
    // The request carries a time only without `showAll`, so the answer shows which request was
    // sent. `reply` is captured by reference, so later changes to it show in the answers.
    Game.Server.Handle(DiscoverServiceMethods::GetNamespaces,
                       [&reply](const GetNamespaceRequest& request, localserver::Call&) {
                           if (request.has_updated_since()) return reply;
                           GetNamespaceResponse all;
                           all.add_namespaces("old");
                           return all;
                       });
    const auto fetch = [this](bool showAll) {
        const auto offer = LauncherFetches::FetchNamespaces(Picks.Server, showAll);
        EXPECT_TRUE(Succeeds(offer));
        const auto answer = offer.Get();
        // Tells an unset list, "as before", from an empty one, which leaves nothing before the
        // bar.
        return (answer.Names ? base::Join(*answer.Names, " ") : "as before") + "|" + answer.Error;
    };
    engine::Preferences::SetString("last_non_default_namespace", "b");
    for (const char* const name : {"b", "default", "tests:1", "a"}) reply.add_namespaces(name);
    // "b" is second as the last pick and again in its regular place; "tests:1" is left out.
    EXPECT_EQ(fetch(false), "default b a b|");
    EXPECT_EQ(fetch(true), "old|");
    // The message outweighs the names that the reply still holds, and its 300 characters are cut
    // to 230.
    reply.set_status(std::string(300, 'x'));
    EXPECT_EQ(fetch(false), "as before|" + std::string(230, 'x'));
    // Nothing is expected to listen there. The list is then empty instead of unset.
    Picks.Server.Url = "https://127.0.0.1:1";
    EXPECT_EQ(fetch(false), "|Unable to connect to server. \"Here\"");
}

}  // namespace
}  // namespace devtools
