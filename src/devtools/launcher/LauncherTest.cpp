#include <gtest/gtest.h>

#include "base/Text.h"
#include "devtools/launcher/LaunchPaths.h"
#include "devtools/launcher/LauncherFetches.h"
#include "devtools/launcher/LauncherStates.h"
#include "devtools/launcher/SelectorScreen.h"
#include "engine/device/Preferences.h"
#include "game/fight/FightControls.h"
#include "game/platform/ZEK.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateGameplay.h"
#include "game/states/GameStateManager.h"
#include "heroes/roster/CharactersManager.h"
#include "platform/login/LoginManager.h"
#include "screens/boot/GameLoadingScreen.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "zek/services/data/common/v1/discovery.methods.h"

namespace devtools {
namespace {

using game::GameStateManager;

/// The game as developers start it, without its window.
struct Launcher : testing::Test {
    Launcher() {
        AddLauncherStates();
        EXPECT_TRUE(Game.RunWhile([] { return !SelectorScreen::Instance() || !IsAt("Selector"); }));
    }

    static bool IsAt(const std::string& state) {
        const auto& states = *GameStateManager::Instance();
        return !states.IsTransitioning() && states.CurrentStateName() == "GameState" + state;
    }
    /// Whether it ends well.
    template <class T>
    bool Succeeds(const base::Task<T>& task) {
        EXPECT_TRUE(Game.RunWhile([&] { return !task.IsDone(); }));
        return task.IsDone() && !task.Error();
    }
    static std::string Player() {
        return game::ManagerOf<platform::LoginManager>().LocalPlayerID();
    }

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

TEST_F(Launcher, LeadsAsSeveralPlayersIntoAFightAndBack) {
    const auto snapshots = LauncherFetches::FetchSnapshots(Game.Server.Url(), "default", "en-US");
    ASSERT_TRUE(Succeeds(snapshots));
    ASSERT_EQ(snapshots.Get().size(), 3);
    EXPECT_EQ(snapshots.Get()[1].Label, "All heroes (all-heroes)");

    std::set<std::string> players;
    std::vector<size_t> heroes;
    std::weak_ptr<platform::Root> lastClient;
    for (const SnapshotOption& snapshot : snapshots.Get()) {
        Picks.Snapshot = snapshot;
        ASSERT_TRUE(Succeeds(LaunchPaths::Login(Picks)));
        EXPECT_TRUE(SelectorScreen::Instance()->LoginStatus.Value());
        EXPECT_TRUE(lastClient.expired()) << "something of the last login goes on";
        lastClient = game::ZEK::CurrentRoot();
        players.insert(Player());
        heroes.push_back(game::ManagerOf<heroes::CharactersManager>().Characters().size());
    }
    EXPECT_EQ(players.size(), 3);
    EXPECT_GT(heroes[1], heroes[0]);

    Picks.Scene = SceneInfo::NewArenaSceneInfo("courtyard", "courtyard");
    EXPECT_FALSE(Succeeds(LaunchPaths::Play(Picks)));
    EXPECT_EQ(Game.ReadNotice(), "Cannot start fight: Both teams need a main character.");

    Picks.LeftTeam.Main = Fighter("aska");
    Picks.RightTeam = {.AIProfileID = "medium", .Main = Fighter("borin")};
    ASSERT_TRUE(Succeeds(LaunchPaths::Play(Picks)));
    ASSERT_TRUE(IsAt("Gameplay"));
    game::FightControls::GoFromGameToUI();
    EXPECT_TRUE(Game.RunWhile([] { return !IsAt("Selector"); }));
    EXPECT_FALSE(SelectorScreen::Instance()->LoginStatus.Value());
}

TEST_F(Launcher, StaysWhereThereIsNothingToBeginWith) {
    // The loading screen, which is left open for what follows at once, goes too.
    Picks.Scene = SceneInfo::NewArenaSceneInfo("courtyard", "courtyard");
    EXPECT_FALSE(Succeeds(LaunchPaths::QuickPlay([this] { return Picks; })));
    EXPECT_EQ(Game.ReadNotice(), "Cannot start fight: Both teams need a main character.");
    EXPECT_FALSE(ui::ScreenManager::Instance()->StackContains<ui::GameLoadingScreen>());

    Picks.Snapshot.ID = "gone";
    EXPECT_FALSE(Succeeds(LaunchPaths::Login(Picks)));
    EXPECT_TRUE(Game.ReadNotice().starts_with("The login has failed: "));
    EXPECT_TRUE(IsAt("SelectorLogin"));

    Picks.Snapshot.ID = "all-heroes";
    EXPECT_TRUE(Succeeds(LaunchPaths::Login(Picks)));
}

TEST_F(Launcher, PutsTheNamespacesThatAreLikelyFirst) {
    using namespace zek::services::data::common::v1;
    GetNamespaceResponse reply;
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
        return (answer.Names ? base::Join(*answer.Names, " ") : "as before") + "|" + answer.Error;
    };
    engine::Preferences::SetString("last_non_default_namespace", "b");
    for (const char* const name : {"b", "default", "tests:1", "a"}) reply.add_namespaces(name);
    EXPECT_EQ(fetch(false), "default b a b|");
    EXPECT_EQ(fetch(true), "old|");
    reply.set_status(std::string(300, 'x'));
    EXPECT_EQ(fetch(false), "as before|" + std::string(230, 'x'));
    Picks.Server.Url = "https://127.0.0.1:1";
    EXPECT_EQ(fetch(false), "|Unable to connect to server. \"Here\"");
}

}  // namespace
}  // namespace devtools
