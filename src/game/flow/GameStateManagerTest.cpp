/*
 * Checks the order of steps and callbacks in state switches by comparing a text trace. Scripted
 * states write "+A" for an enter step, "-A" for an exit step and "exited:A" when they are left,
 * and the callbacks add "done:A" or "failed:A". A table of cases runs through one manager, which
 * is sent back to the null state before each case. Further tests cover quitting, the retry dialog
 * in a whole game, and telemetry names.
 */
#include "game/flow/GameStateManager.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "game/flow/Behaviour_SwitchState.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateHome.h"

namespace game {
namespace {

// Its text becomes part of the step name, so the trace shows the config with which a tree was
// built, such as "+A1".
struct TestConfig : IGameStateConfig {
    explicit TestConfig(std::string text) : Text(std::move(text)) {}
    const std::string Text;
};

// Keys of `scripts` choose where a state misbehaves. "+B" and "-B" are functions run by the enter
// or exit step. For "no+B", "no-B", "entered:B" and "exited:B" only the presence of the key
// counts: building the tree, entering or leaving throws, and the function isn't called.
struct GameFlowTest : testing::Test {
    // A state whose trees log to `trace` and follow the test's script.
    struct ScriptedState : GameState {
        ScriptedState(std::string name, GameFlowTest& test)
            : GameState(std::move(name)), Test(test) {}

        BehaviourNodePtr BuildEnterTree(GameStateContext&) override { return Build("+"); }
        BehaviourNodePtr BuildExitTree(GameStateContext&) override { return Build("-"); }
        void OnStateEntered() override {
            if (Test.scripts.contains("entered:" + Name())) throw base::ArgumentError("no");
        }
        void OnStateExited() override {
            // Logged before the possible throw, so the trace shows the attempt even when leaving
            // fails.
            Test.trace += "exited:" + Name() + " ";
            if (Test.scripts.contains("exited:" + Name())) throw base::ArgumentError("no");
            GameState::OnStateExited();
        }
        BehaviourNodePtr Build(const std::string& mark) {
            // Throws before there is a tree, so a switch that can't be built leaves no step in the
            // trace.
            if (Test.scripts.contains("no" + mark + Name())) throw base::ArgumentError("no config");
            const auto config = ConfigAs<TestConfig>();
            // The text is fixed when the tree is built; a config set later doesn't change what
            // this tree logs.
            const std::string step = mark + Name() + (config ? config->Text : "");
            return BehaviourTreeBuilder()
                .Sequence(step)
                .Do("trace",
                    [this, step](auto&) {
                        Test.trace += step + " ";
                        return BehaviourStatus::Succeeded;
                    })
                .Do("script",
                    [this, mark](auto&) {
                        // Looked up when the step runs, not when the tree is built, so a case can
                        // set or clear scripts while a switch is under way.
                        const auto script = Test.scripts.find(mark + Name());
                        return script == Test.scripts.end() ? BehaviourStatus::Succeeded
                                                            : script->second();
                    })
                .End()
                .Build();
        }
        GameFlowTest& Test;
    };

    GameFlowTest() {
        for (const char* name : {"A", "B", "C"}) {
            manager.AddState(std::make_unique<ScriptedState>(name, *this));
        }
    }
    void Switch(const std::string& name, const std::string& rollback = {}) {
        manager.SwitchState(
            name, nullptr, rollback, [this, name] { trace += "done:" + name + " "; },
            [this, name] { trace += "failed:" + name + " "; });
    }
    // Steps at least once, so that a switch posted from another thread gets to start. The limit of
    // 20 frames makes a switch that never ends fail its case instead of hanging the test.
    void Run() {
        for (int i = 0; i < 20 && (i == 0 || manager.IsTransitioning()); ++i) world.Step();
    }

    std::string trace;
    std::map<std::string, std::function<BehaviourStatus()>> scripts;
    engine::World world;
    GameStateManager& manager = GameStateManager::GetOrCreateInstance();
};

// Each case gives its actions, the exact trace and the state that must be current at the end.
// Switches made without callbacks, including rollbacks, leave no "done" or "failed" in the trace.
TEST_F(GameFlowTest, SwitchesRunInOrderAndFailedOnesAreUndone) {
    using Self = GameFlowTest;
    const auto fail = [] { return BehaviourStatus::Failed; };
    const struct {
        const char* Name;
        std::function<void(Self&)> Act;
        const char* Trace;
        const char* Current;
    } cases[] = {
        {"one switch", [](Self& t) { t.Switch("A"); }, "+A done:A ", "A"},
        {"switches run in sequence; a switch to the current state does nothing",
         [](Self& t) {
             // Starts at once, while the other three requests wait. When the second B has its
             // turn, B is already current, so it adds just "done:B" and no "-B" or "+B".
             t.Switch("A");
             t.Switch("B");
             t.Switch("B");
             t.Switch("C");
         },
         "+A done:A -A exited:A +B done:B done:B -B exited:B +C done:C ", "C"},
        {"a failed switch returns to the previous state, and waiting switches fail, too",
         [&](Self& t) {
             t.Switch("A");
             // A must be entered before B is requested, so that C is the only request left in the
             // queue when B fails.
             t.Run();
             t.scripts["+B"] = fail;
             t.Switch("B", "A");
             t.Switch("C");
         },
         "+A done:A -A exited:A +B -B exited:B failed:B failed:C +A ", "A"},
        {"a switch that can't start changes nothing, and the next one runs",
         [&](Self& t) {
             // B throws when its turn comes after A. The trees are built before A is left, so
             // "failed:B" follows "done:A" with no "-A" between them, and C then leaves A as
             // usual.
             t.scripts["no+B"] = fail;
             t.Switch("A");
             t.Switch("B");
             t.Switch("C");
         },
         "+A done:A failed:B -A exited:A +C done:C ", "C"},
        {"without a previous state, no state is active after a failure",
         [&](Self& t) {
             // No rollback is given, so the manager stays in the null state. The failure callback
             // that `Switch` passes also keeps the retry dialog away.
             t.scripts["+A"] = fail;
             t.Switch("A");
         },
         "+A -A exited:A failed:A ", "GameStateNull"},
        {"a step fails if it throws",
         [&](Self& t) {
             // The exception counts as a failed step: A is undone with "-A exited:A", and the
             // rollback enters B.
             t.scripts["+A"] = []() -> BehaviourStatus { throw base::ArgumentError("no"); };
             t.Switch("A", "B");
         },
         "+A -A exited:A failed:A +B ", "B"},
        {"a state is left even if its exit fails",
         [&](Self& t) {
             t.Switch("A");
             // Set before A has been entered, but it takes effect only when A is left. The throw
             // there doesn't keep B from being entered.
             t.scripts["exited:A"] = fail;
             t.Switch("B");
         },
         "+A done:A -A exited:A +B done:B ", "B"},
        {"a switch fails if its last step fails or can't be undone",
         [&](Self& t) {
             // Makes `OnStateEntered` throw after A's enter tree has succeeded, so the whole
             // switch is undone and B is entered instead.
             t.scripts["entered:A"] = fail;
             t.Switch("A", "B");
             t.Run();
             // Failing also plants "no-C", so the exit tree that should undo C can't be built. The
             // trace has "exited:C" without "-C", and the rollback to B still takes place.
             t.scripts["+C"] = [&t] {
                 t.scripts["no-C"] = {};
                 return BehaviourStatus::Failed;
             };
             t.Switch("C", "B");
         },
         "+A -A exited:A failed:A +B -B exited:B +C exited:C failed:C +B ", "B"},
        {"later callbacks run even if one throws",
         [](Self& t) {
             // This callback throws instead of logging, hence no "done:A". The waiting switch to B
             // must run all the same.
             t.manager.SwitchState("A", nullptr, {}, [] { throw base::ArgumentError("no"); });
             t.Switch("B");
         },
         "+A -A exited:A +B done:B ", "B"},
        {"a switch requested by a callback runs in the same frame",
         [](Self& t) {
             // B is requested from inside A's completion callback, and the check shows that a
             // switch is already under way before that callback returns.
             t.manager.SwitchState("A", nullptr, {}, [&t] {
                 t.Switch("B");
                 EXPECT_TRUE(t.manager.IsTransitioning());
             });
         },
         "+A -A exited:A +B done:B ", "B"},
        {"a failing exit is retried",
         [](Self& t) {
             t.Switch("A");
             t.Run();
             // Fails once and removes itself, so the second run of the exit step finds no script
             // and succeeds. That gives "-A -A" before "exited:A".
             t.scripts["-A"] = [&t] {
                 t.scripts.clear();
                 return BehaviourStatus::Failed;
             };
             t.Switch("B");
         },
         "+A done:A -A -A exited:A +B done:B ", "B"},
        {"a reload exits and enters with the same config",
         [](Self& t) {
             t.manager.SwitchState("A", std::make_shared<TestConfig>("1"));
             t.Run();
             t.manager.ReloadCurrentState();
             t.Run();
             // The same state is left and entered with a new config. The trace has "-A1" and then
             // "+A2", since the exit tree is built while the state still has the old config.
             t.manager.SwitchState("A", std::make_shared<TestConfig>("2"));
         },
         "+A1 -A1 exited:A +A1 -A1 exited:A +A2 ", "A"},
        {"an unknown state is rejected", [](Self& t) { t.Switch("X"); }, "done:X ",
         "GameStateNull"},
        {"a switch from another thread",
         [](Self& t) { std::thread([&t] { t.Switch("A"); }).join(); }, "+A done:A ", "A"},
    };
    for (const auto& [name, act, expected, current] : cases) {
        SCOPED_TRACE(name);
        scripts.clear();
        // No state has an empty name, so this leads to the null state. Scripts are cleared before
        // it, so that leaving the previous case's state can't fail, and the trace after it, so
        // that those steps don't count.
        manager.SwitchState("", nullptr);
        Run();
        trace.clear();
        act(*this);
        Run();
        EXPECT_EQ(trace, expected);
        EXPECT_EQ(manager.CurrentStateName(), current);
    }
}

// The request builds the trees, but after `Quit` the manager's `Update` returns before it ticks
// the transition, so no step reaches the trace.
TEST_F(GameFlowTest, NoStepBeginsOnceThePlayerQuits) {
    Switch("A");
    world.Quit();
    world.Step();  // the rest of the last frame
    EXPECT_EQ(trace, "");
}

/// A state that can be entered only while `isReady` is true.
struct UnreliableState : GameState {
    UnreliableState(std::string name, const bool& isReady)
        : GameState(std::move(name)), IsReady(isReady) {}
    BehaviourNodePtr BuildEnterTree(GameStateContext&) override {
        const auto enter = [this](auto&) {
            return IsReady ? BehaviourStatus::Succeeded : BehaviourStatus::Failed;
        };
        return BehaviourTreeBuilder().Do("enter", enter).Build();
    }
    // A reference, read when the enter step runs, so the test can make the state enterable between
    // two attempts.
    const bool& IsReady;
};

// Needs a whole game, because the manager shows its dialog only if there is a screen manager.
TEST(GameStates, CanBeRetriedIfTheyCannotBeEntered) {
    TestGame game(TestGame::AtHome());
    GameStateManager& states = *GameStateManager::Instance();
    // Both conditions are needed: the new state is already the current one while its switch is
    // still running.
    const auto isIn = [&](const std::string& state) {
        return game.RunWhile(
            [&] { return states.CurrentStateName() != state || states.IsTransitioning(); });
    };
    ASSERT_TRUE(isIn(GameStateHome::StateName));
    bool isReady = false;
    const bool always = true;
    states.AddState(std::make_unique<UnreliableState>("Unreliable", isReady));
    states.AddState(std::make_unique<UnreliableState>("Other", always));
    // The second time, the game has gone elsewhere by the time the player confirms the dialog.
    for (const std::string next : {"Unreliable", "Other"}) {
        isReady = false;
        // Without a rollback or a failure callback, the failure must end in the null state with
        // the dialog open.
        states.SwitchState("Unreliable", nullptr);
        ASSERT_TRUE(isIn("GameStateNull"));
        // Set before the dialog is answered, so that the retry succeeds in the first pass.
        isReady = true;
        // In the second pass the null state has been left while the dialog was open, so its answer
        // must not start the retry, and the game stays in "Other".
        if (next == "Other") states.SwitchState(next, nullptr);
        EXPECT_NE(game.ReadNotice(), "");
        game.Application->Run(10);
        EXPECT_EQ(states.CurrentStateName(), next);
    }
}

// Adds just enough to create a `TrovBehaviour` with a given name; the test below never runs it.
struct CountingStep : TrovBehaviour {
    explicit CountingStep(std::string name) : TrovBehaviour(std::move(name)) {}
    BehaviourStatus OnUpdate(GameStateContext&) override { return BehaviourStatus::Succeeded; }
};

// The cases fix three details: the prefix "Behaviour_" is dropped, "Behavior_" is kept as part of
// the name, and a run of capitals isn't split, so "GCCollect" becomes "gccollect".
TEST(TrovBehaviour, TelemetryNamesComeFromClassNames) {
    const std::pair<const char*, const char*> cases[] = {
        {"Behaviour_WaitForBootDependencies", "wait_for_boot_dependencies"},
        {"Behaviour_GCCollect", "gccollect"},
        {"Behavior_InitLattixAssetLoader", "behavior_init_lattix_asset_loader"}};
    for (const auto& [name, expected] : cases) {
        EXPECT_EQ(CountingStep(name).TelemetryName(), expected);
    }
}

}  // namespace
}  // namespace game
