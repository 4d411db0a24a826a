/*
 * Tests how heroes, camera shots and stages behave behind the menus, with an asset system that
 * reads the small JSON files defined here. The fixture switches between a state with the director
 * and one without, asks for heroes and runs frames until the requests have ended. Callbacks and
 * status updates are gathered in short strings, which are compared with the expected sequence. The
 * heroes share one locator, so each one shown replaces the one before.
 */
#include "game/frontstage/FrontEndDirector.h"

#include <gtest/gtest.h>

#include "engine/Application.h"
#include "engine/Components.h"
#include "engine/assets/AssetSystem.h"
#include "engine/assets/ContentTesting.h"
#include "fight/Components.h"
#include "game/flow/GameStateManager.h"
#include "game/frontstage/Components.h"
#include "game/frontstage/FrontEndCameraController.h"
#include "game/frontstage/FrontEndCharacterController.h"
#include "game/frontstage/FrontEndStageManager.h"
#include "ui/core/store/GameUIManager.h"

namespace game {
namespace {

// The name has to equal the address, because `FrontEndDirectorConfigs` compares the two to see if
// a hero is already on the stage. `more` is pasted behind the first component, so it must be empty
// or begin with a comma.
std::string Hero(const std::string& name, const char* more) {
    return R"({"name": "heroes/)" + name + R"(", "components": [
        {"class": "FrontEndCharacterController", "PresetId": "all", "AnimController": "home/Moves"})" +
           more + "]}";
}
constexpr const char* Body =
    R"(, {"class": "CharacterModelController", "ModelLODs": ["models/body"]})";

/// Heroes "a" to "d", and "ghost", who has no model. The cache holds two heroes.
const std::map<std::string, std::string> Files{
    {"heroes/a.template.json", Hero("a", Body)},
    {"heroes/b.template.json", Hero("b", Body)},
    {"heroes/c.template.json", Hero("c", Body)},
    {"heroes/d.template.json", Hero("d", Body)},
    {"heroes/ghost.template.json", Hero("ghost", "")},
    {"models/body.template.json", R"({"name": "body", "components": [{"class": "NodeAnimator"}]})"},
    {"stages/hall.template.json",
     R"({"name": "hall", "components": [{"class": "FrontEndStage", "LocatorNodes": ["place"]}],
         "children": [{"name": "place"}]})"},
    {"home/Moves.data.json", R"({"class": "FrontEndAnimations", "States": [
        {"Name": "idle"}, {"Name": "wave", "Then": "idle"}]})"},
    {"home/all.data.json", R"({"class": "FrontEndCharacterPreset", "CameraShots": [
        {"EventId": "idle", "ShotId": "wide"}, {"EventId": "wave", "ShotId": "near"}]})"},
    {"home/wide.data.json", R"({"class": "FrontEndCameraShotPreset"})"},
    {"home/near.data.json", R"({"class": "FrontEndCameraShotPreset"})"},
    {"home/Rig.template.json", R"({"name": "Rig", "components": [
        {"class": "FrontEndCameraController", "VirtualCamera": "."}, {"class": "VirtualCamera"}]})"},
    {"home/Director.data.json", R"({"class": "FrontEndDirectorConfigs", "MaxCachedCharacters": 2,
        "CustomDirectorConfigs": [{"EventId": "party", "CharacterEventIds": ["wave"]}],
        "CharacterPresets": ["home/all"], "CameraShotPresets": ["home/wide", "home/near"],
        "CameraRig": "home/Rig"})"}};

struct Menus : GameState {
    static constexpr const char* StateName = "Menus";
    static inline std::function<void()> AskAtOnce;  // called while the director is still loading
    Menus() : GameState(StateName) {
        AddComponent<FrontEndDirector>();
        AddComponent<FrontEndStageManager>();
    }
    BehaviourNodePtr BuildEnterTree(GameStateContext&) override {
        return BehaviourTreeBuilder()
            .Do("init",
                [this](auto& context) {
                    const BehaviourStatus status = InitializeComponents(context);
                    // Taken out of the static variable before the call, so it runs once even if
                    // this step is executed again in later frames. It comes after
                    // `InitializeComponents`, when the configs are still loading.
                    if (const auto ask = std::exchange(AskAtOnce, nullptr)) ask();
                    return status;
                })
            .Build();
    }
    BehaviourNodePtr BuildExitTree(GameStateContext&) override {
        return BehaviourTreeBuilder()
            .Do("end", [this](auto& context) { return UnInitializeComponents(context); })
            .Build();
    }
};

struct Fight : GameState {
    static constexpr const char* StateName = "Fight";
    Fight() : GameState(StateName) {}
};

struct FrontStageTest : testing::Test {
    FrontStageTest() {
        engine::RegisterComponents();
        fight::RegisterComponents();
        RegisterFrontStageComponents();
        (void)engine::AddressableManager::Instance().EnsureInitializationStarted();
        RunUntil([] { return engine::AddressableManager::Instance().Initialized(); });
        Game.AddState(std::make_unique<Menus>());
        Game.AddState(std::make_unique<Fight>());
        Enter<Menus>();
        Subscription =
            ui::GameUIManager::Instance()
                .Store.Select([](const ui::RootState& state) { return state.HeroModelStatus; })
                .Subscribe([this](const std::optional<ui::HeroModelStatusUpdate>& update) {
                    if (!update) return;
                    IsLoading = update->Status == ui::HeroModelStatus::Loading;
                    // Writes the id and a letter picked by the status: "0L 0S " means that request
                    // 0 was loading and then staged. In the cases below, D ends a request dropped
                    // by `UnstageCharacters`, and C one that failed or was turned down.
                    Statuses +=
                        std::to_string(update->RequestId) + "?LDSC"[int(update->Status)] + " ";
                });
    }
    ~FrontStageTest() override {
        // Leaves the menus while the assets and the application still exist, then ends the
        // subscription before its store is destroyed.
        Enter<Fight>();
        Subscription = {};
        ui::GameUIManager::Destroy();
    }

    // Tests the condition before each frame, so no frame runs if it already holds. After 100,000
    // frames it gives up, and the test fails instead of hanging.
    void RunUntil(const std::function<bool()>& holds) {
        for (int frame = 0; frame < 100'000 && !holds(); ++frame) Application.Run(1);
        EXPECT_TRUE(holds());
    }
    template <class T>
    void Enter() {
        Game.SwitchState<T>(nullptr);
        RunUntil(
            [&] { return !Game.IsTransitioning() && Game.CurrentStateName() == T::StateName; });
    }
    void Ask(const std::string& hero, std::function<bool()> confirm = {}) {
        FrontEndDirector::LoadAndStageCharacter(
            {.Address = "heroes/" + hero,
             .LocatorIndex = 0,
             .OnCharacterInitialized =
                 [this, hero](FrontEndCharacterController* staged) {
                     Called += hero + (staged ? " " : "! ");
                 },
             .ConfirmLoadStagedCharacter = std::move(confirm)});
    }
    /// Runs until all requests have ended.
    void Settle() {
        RunUntil([this] { return !IsLoading; });
        Application.Run(3);
    }
    static std::string Short(const std::vector<std::string>& addresses) {
        // Cuts off the 7 characters of "heroes/", so "heroes/a" becomes "a ". An address with
        // fewer than 7 characters would throw.
        std::string text;
        for (const std::string& address : addresses) text += address.substr(7) + " ";
        return text;
    }
    static std::string Standing() {
        std::vector<std::string> names;
        for (const auto* const hero : FrontEndDirector::GetStagedCharacters()) {
            names.push_back(hero->Name());
        }
        return Short(names);
    }

    const engine::Content Content{Files};
    engine::Application Application{
        engine::ApplicationSettings{.Output = engine::ApplicationSettings::Outputs::None}};
    engine::AssetSystem Assets{Content.Settings()};
    GameStateManager& Game = GameStateManager::GetOrCreateInstance();
    std::string Called, Statuses;
    bool IsLoading = false;
    base::Subscription Subscription;
};

TEST_F(FrontStageTest, EveryRequestCompletesAndTheLastOneWins) {
    using Self = FrontStageTest;
    const struct {
        const char* Name;
        std::function<void(Self&)> Act;
        // In `Called`, "!" marks an answer with null. `Cached` begins with the hero removed last.
        const char *Called, *Statuses, *Standing, *Cached;
    } cases[] = {
        {"one", [](Self& t) { t.Ask("a"); }, "a ", "0L 0S ", "a ", ""},
        {"a hero on the stage isn't loaded again",
         [](Self& t) {
             t.Ask("a");
             t.Settle();
             // Answered with the hero already there: the callback runs a second time, but no
             // second id is used.
             t.Ask("a");
         },
         "a a ", "0L 0S ", "a ", ""},
        {"quick requests are handled in sequence",
         [](Self& t) {
             t.Ask("a");
             t.Ask("b");
             // By the time this is handled, b has sent a to the cache. He returns under id 2, and
             // b takes his place there.
             t.Ask("a");
         },
         "a b a ", "0L 0S 1L 1S 2L 2S ", "a ", "b "},
        {"a hero removed before his turn never appears",
         [](Self& t) {
             const auto wanted = std::make_shared<std::string>();
             for (const char* const hero : {"a", "b", "c"}) {
                 *wanted = hero;
                 // When a has loaded, only c still matches. So a is turned down after loading and
                 // lands in the cache, while b is turned down before loading and doesn't. Neither
                 // gets a callback.
                 t.Ask(hero, [=] { return *wanted == hero; });
             }
         },
         "c ", "0L 0C 1L 1C 2L 2S ", "c ", "a "},
        {"removing all heroes includes those still loading",
         [](Self& t) {
             t.Ask("a");
             t.Ask("b");
             // The request for b hasn't started, so it uses no id and c gets 1. Hero a still ends
             // up in the cache, but is never shown.
             FrontEndDirector::UnstageCharacters();
             t.Settle();
             t.Ask("c");
         },
         "c ", "0L 0D 1L 1S ", "c ", "a "},
        {"a hero who can't be loaded doesn't block the next one",
         [](Self& t) {
             t.Ask("nobody");
             // His template loads but has no model, so he fails and stays in the cache, unlike
             // "nobody", who has no template.
             t.Ask("ghost");
             t.Ask("a");
         },
         "nobody! ghost! a ", "0L 0C 1L 1C 2L 2S ", "a ", "ghost "},
        {"a hero without a model is never shown",
         [](Self& t) {
             t.Ask("ghost");
             t.Settle();
             t.Ask("ghost");
         },
         "ghost! ghost! ", "0L 0C 1L 1C ", "", "ghost "},
        {"a fight starts while a hero is loading",
         [](Self& t) {
             t.Ask("a");
             t.Ask("b");
             // Drops both requests without a callback or a final status. The same director is used
             // afterwards, so d gets id 1 rather than 0.
             t.Enter<Fight>();
             t.Ask("c");  // ignored outside the menus
             t.Enter<Menus>();
             t.Ask("d");
         },
         "c! d ", "0L 1L 1S ", "d ", ""},
        {"only two removed heroes stay in the cache",
         [](Self& t) {
             // The cache goes from "a " to "b a " and then to "c b ", as a is evicted when d
             // replaces c.
             for (const char* const hero : {"a", "b", "c", "d"}) t.Ask(hero);
         },
         "a b c d ", "0L 0S 1L 1S 2L 2S 3L 3S ", "d ", "c b "},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.Name);
        Called.clear();
        Statuses.clear();
        Enter<Fight>();
        // A new state brings a new director with an empty cache and ids that start at 0, which the
        // expected strings rely on. It is added while `Fight` is current, so the old one isn't in
        // use.
        Game.AddState(std::make_unique<Menus>());
        Enter<Menus>();
        each.Act(*this);
        Settle();
        EXPECT_EQ(Called, each.Called);
        EXPECT_EQ(Statuses, each.Statuses);
        EXPECT_EQ(Standing(), each.Standing);
        EXPECT_EQ(Short(FrontEndDirector::Instance()->LruCharacterAddresses()), each.Cached);
    }
}

TEST_F(FrontStageTest, PlaysTheEventsOfAListOfHeroes) {
    int completed = 0;
    const auto apply = [&](const std::string& event, const std::string& heroes) {
        std::vector<FrontEndDirectorConfigs::Character> list;
        // Each letter stands for one hero, so "ab" gives "heroes/a" and "heroes/b".
        for (const char hero : heroes) list.push_back({std::string("heroes/") + hero, "picture"});
        FrontEndDirectorConfigs::ApplyDirectorConfig(
            event, list, {.Completion = [&](bool done) { completed += done; }});
        Settle();
    };
    // The entry for "party" gives a the event "wave"; b has no entry and plays "party" itself. The
    // list completes once, not once per hero.
    apply("party", "ab");
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(Standing(), "b ");
    EXPECT_EQ(FrontEndDirector::TryGetFirstCharacter()->LastEventId(), "party");
    apply("wave", "");  // applies to the hero on the stage
    EXPECT_EQ(completed, 2);
    EXPECT_EQ(FrontEndDirector::GetActiveCameraShotName(), "near");
    apply("idle", "b");
    EXPECT_EQ(completed, 3);
    EXPECT_EQ(FrontEndDirector::GetActiveCameraShotName(), "wide");
    EXPECT_EQ(FrontEndDirector::TryGetFirstCharacter()->LastEventId(), "idle");
}

TEST_F(FrontStageTest, EarlyRequestsAreHandledOnceTheDirectorIsReady) {
    for (const bool isSentAway : {true, false}) {
        std::string completed;
        Menus::AskAtOnce = [&] {
            ASSERT_FALSE(FrontEndDirector::Instance()->Configs());
            for (const char* const hero : {"a", "b"}) {
                // The director keeps a single wish, so the request for b replaces the one for a,
                // whose `Completion` isn't called.
                FrontEndDirectorConfigs::ApplyDirectorConfig(
                    "wave", {{std::string("heroes/") + hero, ""}},
                    {.Completion = [&, hero](bool done) { completed += done ? hero : "!"; }});
            }
            if (isSentAway) FrontEndDirector::UnstageCharacters();
        };
        Enter<Fight>();
        Enter<Menus>();
        Settle();
        EXPECT_EQ(completed, isSentAway ? "" : "b");
        EXPECT_EQ(Standing(), isSentAway ? "" : "b ");
    }
}

TEST_F(FrontStageTest, UninitializingTheDirectorRemovesTheCameraRig) {
    const auto rig = [this] { return Application.World().Find<FrontEndCameraController>(); };
    RunUntil([&] { return rig(); });
    FrontEndDirector::Instance()->UnInitialize(Game.CurrentState());
    // No frame runs in between, so the rig has to be gone when `UnInitialize` returns.
    EXPECT_FALSE(rig());
}

TEST_F(FrontStageTest, TheCameraStandsFartherAwayOnNarrowScreens) {
    auto& node = engine::Node::Create("Rig");
    auto& rig = node.AddComponent<FrontEndCameraController>();
    rig.Camera = &node.AddComponent<engine::Camera>();
    rig.VirtualCamera = &node.AddComponent<engine::VirtualCamera>();
    FrontEndCameraShotPreset shot;
    shot.PositionMode = PositionModes::ORIGIN_XYZ;
    shot.LookMode = LookModes::AIM_XYZ;
    shot.CameraOrigin = {0, 1, -3};
    shot.CameraAim = {0, 1, 0};
    rig.ChangeShot(shot);
    // At 4:3 the distance grows by (16 / 9) / (4 / 3) = 4 / 3, from 3 to 4, so distance times
    // aspect is the same as at 16:9. The wider 20:9 stays at 3.
    for (const auto [aspect, distance] :
         {std::pair{20 / 9.f, 3.f}, {16 / 9.f, 3.f}, {4 / 3.f, 4.f}}) {
        rig.Camera->AspectOverride = aspect;
        rig.SnapToTarget();
        EXPECT_NEAR(node.Position().z, -distance, 1e-4f) << aspect;
    }
}

TEST_F(FrontStageTest, AStageIsShownOnceItIsLoaded) {
    auto& stages = *FrontEndStageManager::Instance();
    bool loaded = false;
    const auto name = [&] { return stages.CurrentStage().Name(); };
    Ask("a");
    Settle();
    stages.LoadStage("stages/hall", [&] { loaded = true; });
    stages.SwitchStage("hall");
    // The switch takes effect only when the stage is loaded. Until then "DummyStage" is current,
    // and the hero has left the stage.
    EXPECT_EQ(name(), "DummyStage");
    EXPECT_EQ(Standing(), "");
    // He was loaded before, so he has to be staged within this call, without a frame being run.
    Ask("a");
    EXPECT_EQ(Standing(), "a ");
    RunUntil([&] { return loaded; });
    EXPECT_EQ(name(), "hall");
    EXPECT_EQ(Standing(), "a ") << "must keep a hero who was loaded before his stage";
    EXPECT_TRUE(stages.CurrentStage().SceneNode().ActiveInHierarchy());

    // The heroes of an unloaded stage stay in the cache.
    Ask("b");
    Settle();
    stages.UnloadStage("stages/hall");
    Application.Run(2);
    // Hero a went to the cache when b replaced him, and b when the stage was unloaded, so b comes
    // first.
    EXPECT_EQ(Short(FrontEndDirector::Instance()->LruCharacterAddresses()), "b a ");
    int answers = 0;
    stages.LoadStage("stages/hall", [&] { ++answers; });
    // Has to answer the pending request before it returns, as no frame runs before the check.
    stages.UnloadStage("stages/hall");
    EXPECT_EQ(answers, 1) << "requests for a replaced stage are answered";
    for (int i = 0; i < 2; ++i) stages.LoadStage("stages/none", [&] { ++answers; });
    RunUntil([&] { return answers == 3; });
    EXPECT_EQ(name(), "DummyStage");
}

}  // namespace
}  // namespace game
