/*
 * Runs whole fights through `FightScreen` and compares what the scene shows with the simulation's
 * displayed frame, and further tests cover cameras, props, pictures, pipelines and missing assets.
 * The fixture begins a fight in its constructor. Tests that need other buttons, an intro or an
 * earlier camera therefore shut the runner down, step once and call `Begin` again.
 * `GameBehaviour`, the runners and the rendering settings are global, so what a test changes there
 * outlives its fixture unless the test resets it.
 */
#include "fight/session/FightingViewUpdater.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "engine/graphics/PictureTesting.h"
#include "engine/graphics/QualitySettings.h"
#include "fight/camera/CameraController.h"
#include "fight/figures/Figure.h"
#include "fight/session/FightTesting.h"
#include "fight/timelines/TimelineRuntimeManager.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/TriggerPropOnCollision.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualMap.h"
#include "fight/visuals/VisualTeam.h"
#include "fight/visuals/VisualWorld.h"
#include "render/pipeline/MxDrawObjectsPass.h"
#include "render/prewarm/MxPsoTrace.h"
#include "render/prewarm/MxShaderPrewarmRun.h"
#include "simulation/fight/commands/FightCommands.h"
#include "simulation/fight/movement/AnimConstants.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/model/MovementComponents.h"

namespace fight {
namespace {

using simulation::FightingEntityState, simulation::InputButtons, simulation::Runners;

// Tests derive from the fixture, so the protected base lets them use `Step`, `Game` and `Buttons`
// directly.
class FightOnScreen : public testing::Test, protected FightScreen {
protected:
    explicit FightOnScreen(Outputs output = Outputs::None)
        : FightScreen({.Width = 640, .Height = 360, .Output = output}) {
        // A fight is already running when the body of a test starts. Only `Begin(false)` shows the
        // intro.
        Begin();
    }

    /// Presses and releases buttons in turn.
    InputButtons Tap(InputButtons buttons) const {
        // Ticks 0 to 3 of every eight press the buttons and ticks 4 to 7 release them: tick 16
        // presses (16 % 8 = 0), tick 21 doesn't (21 % 8 = 5). The rhythm follows the simulation's
        // tick instead of a counter, so repeated calls within a tick agree.
        return Game->PredictedFrame()->Number() % 8 < 4 ? buttons : InputButtons::None;
    }

    /// Returns the visible fighters with their sides and positions. Each change adds a line that
    /// starts with the displayed tick.
    std::string Watch(int ticks) {
        // `last` starts empty, so ticks before anybody is visible add no line. If everybody
        // disappears later, a line with only the tick is added.
        std::string text, last;
        for (; ticks > 0; --ticks) {
            Step();
            std::string now;
            for (const VisualEntityBase* const entity :
                 GameBehaviour::Instance()->EntityManager()->Entities()) {
                // The manager may list entities that aren't fighters, and fighters who are hidden.
                // Both are left out.
                const auto* const fighter = dynamic_cast<const VisualFighter*>(entity);
                if (!fighter || !fighter->SceneNode().ActiveInHierarchy()) continue;
                // Whole units keep small movements from adding lines: -1.4 becomes -1 and -1.6
                // becomes -2.
                now += " " + base::TextOf(fighter->Side()) + fighter->EntityName() + "@" +
                       std::to_string(std::lround(fighter->SceneNode().Position().x));
            }
            if (now == last) continue;
            last = now;
            // Reached only when the text changes, so a sub state that comes and goes between two
            // lines isn't recorded.
            subStates.insert(render::MxRendererWorldContext::SubStateId);
            text += std::to_string(Frames::Of(*Game).Shown().Number()) + now + "\n";
        }
        return text;
    }

    std::set<render::MxRendererWorldSubStateId> subStates;  // that `Watch` has seen
};

// If frames come faster than ticks, the last tick before the teams exist may still be displayed.
TEST(FightOnFastScreens, KnowsTheActiveFightersInTheFirstFrame) {
    // Doesn't use the fixture, whose constructor would already have gone past the frame in
    // question.
    FightScreen screen({.Output = FightScreen::Outputs::None});
    screen.Start();
    while (!GameBehaviour::GetLeftTeam()) screen.Step();
    screen.Application.Run(2);
    // Ends the test here if the fight isn't ready, since the loop dereferences both teams.
    ASSERT_TRUE(GameBehaviour::Instance()->IsReady());
    for (const VisualTeam* const team :
         {GameBehaviour::GetLeftTeam(), GameBehaviour::GetRightTeam()}) {
        EXPECT_EQ(team->ActivePlayerId(), team->Lineup().front());
        EXPECT_GT(team->MaxEnergy(), 0);
    }
}

// Checks each relation from both teams, so that an answer that mixes up the sides fails for at
// least one of them.
TEST_F(FightOnScreen, ListsTheMainFighterOfEachTeamFirst) {
    const VisualTeam *const left = GameBehaviour::GetLeftTeam(), *const right =
                                                                     GameBehaviour::GetRightTeam();
    ASSERT_TRUE(left && right);
    EXPECT_TRUE(GameBehaviour::Instance()->IsReady());
    EXPECT_EQ(GameBehaviour::GetCurrentMapData()->Name, "Courtyard");
    for (const VisualTeam* const team : {left, right}) {
        ASSERT_EQ(team->UIEntities().size(), 2u);
        VisualFighter* const main = team->GetMainEntity();
        EXPECT_EQ(team->Entities().front(), main);
        EXPECT_TRUE(main->IsPrimary());
        EXPECT_FALSE(team->GetBenchedEntity()->IsPrimary());
        EXPECT_EQ(GameBehaviour::GetTeammate(*main), team->GetBenchedEntity());
        EXPECT_EQ(GameBehaviour::GetOpponent(main->EntityRef()),
                  (team == left ? right : left)->GetMainEntity());
        const bool isLeft = team == left;
        using enum render::MxRenderingLayerType;
        // Each of the four fighters has a layer of their own. For the left team, the main fighter
        // must have `LeftPrimary` and the benched one `LeftSecondary`.
        for (const auto& [fighter, layer] :
             {std::pair(main, isLeft ? LeftPrimary : RightPrimary),
              {team->GetBenchedEntity(), isLeft ? LeftSecondary : RightSecondary}}) {
            // The argument `true` includes inactive nodes in the search, because the node of a
            // benched fighter is inactive.
            EXPECT_EQ(render::MxRenderingLayerMask::GetType(
                          *fighter->SceneNode().GetComponentInChildren<engine::Renderer>(true)),
                      layer);
        }
        EXPECT_EQ(main->Health(), main->MaxHealth());
        EXPECT_GT(main->Health(), 0);
    }
    EXPECT_EQ(left->PlayerNickName(), "Left");
}

// The fight has attacks, freezes, falls, side switches and partners who tag in.
TEST_F(FightOnScreen, FightersMatchTheStateOfTheSimulation) {
    std::set<FightingEntityState> seen;
    std::map<EntityRef, FightingEntityState> last;
    // Stops after the first tick with a failure, which would otherwise be reported again in up to
    // 1500 ticks.
    for (int tick = 0; tick < 1500 && !HasFailure(); ++tick) {
        Step();
        std::vector<PlayerSide> attackers;
        // The views follow the displayed frame, which can be older than the newest predicted one.
        const simulation::Frame& f = Frames::Of(*Game).Shown();
        for (const auto& [entity, machine, anim, transform] :
             f.Filter<simulation::FighterStateMachineComponent, simulation::AnimComponent,
                      simulation::Transform3D>()) {
            // Benched fighters have a visual object too; it is only hidden.
            const VisualFighter* const fighter = GameBehaviour::GetFighter(entity);
            ASSERT_TRUE(fighter);
            seen.insert(machine.State);
            // `exchange` stores the new state and returns the old one, so an attacker is listed
            // only in the tick in which the attack begins, not while it lasts.
            if (std::exchange(last[entity], machine.State) != machine.State &&
                machine.State == FightingEntityState::Attack) {
                attackers.push_back(fighter->Side());
            }
            SCOPED_TRACE(fighter->EntityName() + " in tick " + std::to_string(f.Number()) + ": " +
                         base::TextOf(machine.State));
            const engine::Node& node = fighter->SceneNode();
            EXPECT_EQ(node.ActiveSelf(),
                      machine.State != FightingEntityState::Bench &&
                          machine.State != FightingEntityState::TagOutDeathOutro);
            EXPECT_LT(Distance(node.Position(), ToEngine(transform.Position)), 0.3f);
            EXPECT_EQ(fighter->CurrentSimFSMState(), machine.State);
            EXPECT_EQ(fighter->IsMirrored(), fighter->Side() == PlayerSide::Right);
            const engine::Node* const bone =
                fighter->AttachmentTransforms()->GetTransform(Bones::Head);
            ASSERT_TRUE(bone);
            if (node.ActiveSelf()) {
                // Finds poses that collapse or fly away: even when a fighter falls, the head stays
                // near the node and above the ground.
                EXPECT_LT(Distance(bone->Position(), node.Position()), 3.5f);
                EXPECT_GT(bone->Position().y, 0);
            }
        }
        // The attacker's team is drawn in front of the other.
        if (attackers.size() == 1) {
            // The last layer in the list is the one in front. If both sides start an attack in the
            // same tick, `attackers` has two entries and no order is expected.
            EXPECT_EQ(render::MxRenderingLayerMask::IsRightSide(
                          render::MxRenderingLayerMask::FighterLayerIndices.back()),
                      attackers.front() == PlayerSide::Right);
        }
    }
    // Without these states, the checks above would have passed without testing much.
    for (const auto state : {FightingEntityState::Attack, FightingEntityState::HitReact,
                             FightingEntityState::Run, FightingEntityState::Bench}) {
        EXPECT_TRUE(seen.contains(state)) << base::TextOf(state);
    }
}

// Between two blocked hits, the fighter is idle for less than a tick.
TEST_F(FightOnScreen, FightersKeepTheirGuardUpBetweenBlockedHits) {
    Runners::Instance().Shutdown(simulation::FIGHT_RUNNER);
    // The views notice the end of the session in this step. The next `Begin` then starts without
    // the old teams.
    Step();
    // Player 1, whose team is on the right, holds the block all the time, while player 0 attacks
    // again and again.
    Buttons = [this](simulation::PlayerRef player) {
        return player == 1 ? InputButtons::Block : Tap(InputButtons::LightAttack);
    };
    Begin();
    const VisualFighter* const fighter = GameBehaviour::GetRightTeamMainFighter();
    const engine::Node& hand = *fighter->AttachmentTransforms()->GetTransform(Bones::LeftHand);
    auto last = FightingEntityState::None;
    for (int tick = 0, blocked = 0; blocked < 2; ++tick) {
        ASSERT_LT(tick, 300);
        // Read before the step, so this is the height in the last tick of the reaction whenever
        // the check below is reached.
        const float height = hand.Position().y;
        Step();
        const FightingEntityState before = std::exchange(last, fighter->CurrentSimFSMState());
        // Only the change from `BlockReact` to `Block` counts. A guard that drops in between would
        // show here as a jump of the hand.
        if (before != FightingEntityState::BlockReact || last != FightingEntityState::Block) {
            continue;
        }
        // From a height of 1.4, a hand at 1.45 passes and one at 1.2 fails.
        EXPECT_NEAR(hand.Position().y, height, 0.1f);
        ++blocked;
    }
}

// The expected text reads like a timetable: the left hero alone from tick 10, the right one alone
// from tick 100, all four from tick 190, and only the main fighters from tick 283.
TEST_F(FightOnScreen, IntroShowsTheFightersOneAfterTheOther) {
    Runners::Instance().Shutdown(simulation::FIGHT_RUNNER);
    Step();
    Begin(false);
    EXPECT_EQ(Watch(290),
              "10 LeftAska@0\n"
              "100 RightAska@0\n"
              "190 LeftAska@-1 RightAska@1 LeftBorin@-2 RightBorin@2\n"
              "283 LeftAska@-1 RightAska@1\n");
    using enum render::MxRendererWorldSubStateId;
    // The fixture's own fight doesn't add to this set, since only `Watch` fills it.
    EXPECT_EQ(subStates, (std::set{FightIntroLeft, FightIntroRight, FightPreStart}));
    // A fighter is removed during the intro.
    Runners::Instance().Shutdown(simulation::FIGHT_RUNNER);
    Step();
    Begin(false);
    Step(30);
    // Removes only the visual object. The simulation still has the fighter and continues its
    // intro.
    engine::DestroyNow(GameBehaviour::GetLeftTeamMainFighter()->SceneNode());
    // The left hero's turn passes without her, and the right one still has hers at tick 100, as in
    // the complete intro.
    EXPECT_EQ(Watch(80), "33 RightAska@1\n100 RightAska@0\n");
}

// Both players were about to start the cinematic, but the other one was faster.
TEST_F(FightOnScreen, ARollbackCanReplaceTheActorOfACinematic) {
    Runners::Instance().Shutdown(simulation::FIGHT_RUNNER);
    Step();
    Begin(false);
    // Makes sure that the left hero is the actor at first, so that the change below really
    // replaces somebody.
    EXPECT_EQ(Watch(30), "10 LeftAska@0\n");
    // New ticks could overwrite the drivers that are set below.
    Game->IsUpdateDisabled = true;
    const VisualFighter* const right = GameBehaviour::GetRightTeamMainFighter();
    // Both frames get the new driver, so it doesn't matter which of them the views read.
    for (const simulation::Frame* const f :
         {Game->PreviousPredictedFrame(), Game->PredictedFrame()}) {
        for (const auto& [world, cinematic] :
             ForQuery(*f).Filter<simulation::WorldStateCinematicContextComponent>()) {
            cinematic.Driver = right->EntityRef();
        }
    }
    // The compiler may evaluate the two arguments in either order. The result is the same, because
    // the displayed tick doesn't advance while updates are disabled.
    EXPECT_EQ(Watch(2), std::to_string(Frames::Of(*Game).Shown().Number()) + " RightAska@0\n");
}

// Without an intro, nothing gives the camera a position to start from.
TEST_F(FightOnScreen, TheCameraFramesTheFightersFromTheFirstFrame) {
    Runners::Instance().Shutdown(simulation::FIGHT_RUNNER);
    // The camera exists before the fight, so its position in the first frame has to come from the
    // fighters.
    const engine::Node& camera = AddCamera();
    Step(5);
    Begin();
    while (!GameBehaviour::GetLeftTeamMainFighter()->SceneNode().ActiveSelf()) Step();
    // Taken in the first frame that shows the left hero. A camera that glides in from elsewhere
    // would move further than the limit in the next 30 ticks.
    const engine::Vector3 first = camera.Position();
    Step(30);
    EXPECT_LT(Distance(camera.Position(), first), 0.5f);
}

// Follows the left hero until she has been thrown higher than 1 and is back on the ground, and
// remembers how low in the picture she came on the way down.
TEST_F(FightOnScreen, TheCameraKeepsUpWithAFallingFighter) {
    const auto& camera = *AddCamera().GetComponent<engine::Camera>();
    const engine::Node& fighter = GameBehaviour::GetLeftTeamMainFighter()->SceneNode();
    const engine::Vector3 thickness{0, 0.5f, 0};  // of the body when it lies on the ground
    // Viewport heights go from 0 at the bottom edge to 1 at the top, so 1 is a start that any
    // lower value replaces.
    float highest = 0, lowestInView = 1;
    for (int tick = 0; tick < 1000 && (highest < 1 || fighter.Position().y > 0); ++tick) {
        const float before = fighter.Position().y;
        Step();
        highest = std::max(highest, fighter.Position().y);
        // Ticks in which she rises or keeps her height don't count.
        if (fighter.Position().y >= before) continue;
        lowestInView =
            std::min(lowestInView, camera.WorldToViewport(fighter.Position() + thickness).y);
    }
    // If nobody was thrown, `lowestInView` could still be 1 and the next check would prove
    // nothing.
    EXPECT_GT(highest, 1);
    EXPECT_GT(lowestInView, 0);
}

/// A fight in which the right team's hero uses their second special move.
class SpecialOnScreen : public FightScreen {
public:
    explicit SpecialOnScreen(const char* fight) : FightScreen({.Output = Outputs::None}) {
        // These must be set before `Begin`, which starts the fight with them.
        Fight = fight;
        Energy = 300;
        Begin();
    }

    static const VisualFighter& Hero() { return *GameBehaviour::GetRightTeamMainFighter(); }
    // Asks the simulation's displayed frame, not the figure, so the answer changes exactly with
    // the tick on the screen.
    bool IsPlaying(simulation::AssetRef<simulation::AnimString> anim) const {
        const auto& f = Frames::Of(*Game).Shown();
        return f.TryGet<simulation::AnimComponent>(Hero().EntityRef())->CurrentState.Name == anim;
    }
    /// Returns when the hero begins this part of the move.
    void UseUntil(simulation::AssetRef<simulation::AnimString> part) {
        const auto special = std::make_shared<simulation::CommandSpecial>();
        // Indices start at 0, so 1 is the second special move.
        special->SpecialIndex = 1;
        for (int tick = 0; tick < 300 && !IsPlaying(part); ++tick) {
            // Sent before every step, since the hero may be unable to act when a single command
            // arrives.
            Game->SendCommand(1, special);
            Step();
        }
        // A failure returns only from this method. The caller goes on, but its test counts as
        // failed.
        ASSERT_TRUE(IsPlaying(part));
    }
};

TEST(FightCamera, ShowsTheHeadOfAHeroWhoPreparesASpecialMove) {
    const auto intro = simulation::AnimConstants::attack_special_intro_2;
    // Nyala is tall, and Aska rises on her toes.
    for (const auto& [fight, hero] : {std::pair("Rooftop", "Nyala"), {"Computers", "Aska"}}) {
        SpecialOnScreen screen(fight);
        // The limit below only means something if the fight really has the hero it was chosen for.
        ASSERT_EQ(screen.Hero().EntityName(), hero);
        const auto& camera = *screen.AddCamera().GetComponent<engine::Camera>();
        screen.UseUntil(intro);
        float highest = 0;
        // Looks at every tick of this part of the move and ends when the next part begins.
        for (; screen.IsPlaying(intro); screen.Step()) {
            auto& bones = *screen.Hero().AttachmentTransforms();
            const engine::Vector3 head = bones.GetTransform(Bones::Head)->Position();
            highest = std::max(highest, camera.WorldToViewport(head).y);
        }
        // The top edge is at 1, so the bone has to stay within the lower three quarters of the
        // picture.
        EXPECT_LT(highest, 0.75f) << "there is no room for the rest of " << hero
                                  << "'s head above its bone";
    }
}

TEST(FightCamera, CirclesTheFightersDuringASpecialMove) {
    SpecialOnScreen screen("Rooftop");
    engine::Node::Create("Rig").AddComponent<CameraController>();
    const engine::Node& camera = screen.AddCamera();
    // The angle to the default rotation, in which the camera looks straight at the fight.
    const auto turn = [&] { return engine::Angle(camera.Rotation(), {}); };
    screen.UseUntil(simulation::AnimConstants::attack_special_2);
    // The camera has to be on its way around the fighters after 27 ticks, and back after 27 + 33 =
    // 60.
    screen.Step(27);
    EXPECT_GT(turn(), 10);
    screen.Step(33);
    EXPECT_LT(turn(), 1);
}

TEST_F(FightOnScreen, FightersTriggerPropsInTheArena) {
    engine::Node& lamp = engine::Node::Create("Lamp");
    // Stays inactive until the trigger has its size and its script, so that it doesn't start
    // without them.
    lamp.SetActive(false);
    auto& flicker = lamp.AddComponent<engine::Light>();
    auto& trigger = lamp.AddComponent<TriggerPropOnCollision>();
    trigger.Size = {1, 4, 1};
    trigger.ScriptToEnable = flicker;
    lamp.SetPosition({50, 0, 0});
    lamp.SetActive(true);
    // At x = 50 the lamp is out of everybody's reach, so the light must be off.
    Step(60);
    EXPECT_FALSE(flicker.Enabled());
    lamp.SetPosition(GameBehaviour::GetLeftTeamMainFighter()->SceneNode().Position());
    Step(2);
    EXPECT_TRUE(flicker.Enabled());
    // The light has to stay on after the first contact, and goes out only when the lamp is far
    // away again.
    Step(170);
    EXPECT_TRUE(flicker.Enabled());
    lamp.SetPosition({50, 0, 0});
    Step(20);
    EXPECT_FALSE(flicker.Enabled());
}

class FightInPictures : public FightOnScreen {
protected:
    // The base has already begun the fight here, but nothing can be drawn offscreen before the
    // resources are loaded.
    FightInPictures() : FightOnScreen(Outputs::Offscreen) { Renderer.LoadResources(); }
};

TEST_F(FightInPictures, MatchesItsPicture) {
    Runners::Instance().Shutdown(simulation::FIGHT_RUNNER);
    Step();
    Buttons = [this](simulation::PlayerRef player) {
        return player == 0 ? Tap(InputButtons::LightAttack) : InputButtons::None;
    };
    Begin();
    // Effects with random values have to look the same in each run to match the stored picture.
    engine::Random::InitState(1);
    const VisualFighter* const right = GameBehaviour::GetRightTeamMainFighter();
    // Finds the first tick of the hit reaction instead of relying on a fixed number, which would
    // change with the timing of the moves.
    for (int tick = 0; tick < 1000 && !right->IsHitReacting(); ++tick) Step();
    ASSERT_TRUE(right->IsHitReacting());
    AddArena();
    engine::Node& viewer = engine::Node::Create("Camera");
    // The camera follows the place where the hit happens: with the right fighter at x = 1, it
    // stands at 0.2.
    viewer.SetPosition({right->SceneNode().Position().x - 0.8f, 1.2f, -4.6f});
    viewer.AddComponent<engine::Camera>().FieldOfView = 38;
    Step(2);
    EXPECT_TRUE(engine::LooksLike(Application.ReadScreen(), "fight/session/FightInPictures.png"));
}

// The parameter is the shader LOD, so the test runs once at full detail and once at half.
struct PrewarmTest : FightInPictures, testing::WithParamInterface<float> {};
INSTANTIATE_TEST_SUITE_P(Devices, PrewarmTest, testing::Values(1.f, 0.5f));

// Attacks, powers and tag-ins must not need pipelines that the GPU hasn't created before. Nothing
// may cast doubt on that result.
TEST_P(PrewarmTest, CreatesAllPipelinesBeforeTheFightBegins) {
    Runners::Instance().Shutdown(simulation::FIGHT_RUNNER);
    // Has to be on before the prewarming, or the trace couldn't tell which pipelines were created
    // in advance.
    render::MxRenderingConfig::Instance.psoTraceEnabled = true;
    render::MxRenderingConfig::Instance.desiredScreenWorkload = {.enabled = true,
                                                                 .shaderLod = GetParam()};
    Step();
    AddArena();
    engine::Node& viewer = engine::Node::Create("Camera");
    viewer.Tag = "MainCamera";
    viewer.SetPosition({0, 1.2f, -6});
    viewer.AddComponent<engine::Camera>();
    viewer.AddComponent<render::MxCamera>();
    viewer.AddComponent<render::PostProcessLayer>();
    auto& volume = viewer.AddComponent<render::PostProcessVolume>();
    const auto look = [](const char* address) {
        return dynamic_cast<render::PostProcessProfile*>(Load<engine::DataAsset>(address));
    };
    volume.SharedProfile = look("render/looks/Fight");
    // Begins before the fight does, so that the fight's objects are set up while the run is
    // active.
    render::MxShaderPrewarmRun::Begin(Application.Graphics(),
                                      render::MxShaderPrewarmPhaseKind::Fight, nullptr);
    Begin();
    // The roots of pooled timeline players are passed in because their effects would otherwise
    // first be drawn in the middle of the fight.
    auto drawing = render::MxShaderPrewarmRun::Draw([] {
        std::vector<engine::Node*> roots;
        for (int i = 0; i < TimelineRuntimeManager::Get().NumControllers(); ++i) {
            TimelineRuntimeManager::Get().GetControllerAt(i)->CollectPooledPlayerRoots(roots);
        }
        return roots;
    });
    std::string drift;
    {
        // Listens only within this block, so only messages from the prewarming count.
        const auto listening = engine::Log::Listen([&](const engine::Log::Message& message) {
            if (message.Text.find("INVARIANT DRIFT") != std::string::npos) drift = message.Text;
        });
        while (!drawing.Step()) Application.Run(1);
    }
    EXPECT_EQ(drift, "");

    render::MxDrawObjectsPass::ViewportScale = 0.05f;  // save time, since nobody looks
    // `Profile` takes precedence over `SharedProfile`. One step is drawn with the look of special
    // moves, and null brings back the usual one.
    volume.Profile = look("render/looks/Special");
    Step();
    volume.Profile = nullptr;
    for (int tick = 0; tick < 1500; ++tick) {
        // Every tick is simulated, but only every sixth is drawn, which makes 250 of 1500.
        Application.Scenes().DrawsCameras = tick % 6 == 0;
        Step();
    }
    render::MxDrawObjectsPass::ViewportScale = 1;
    const std::string report = render::MxPsoTrace::Instance().BuildReport();
    // The line breaks make sure that the whole line matches, not a part of another one.
    EXPECT_NE(report.find("\nnot-warmed 0\n"), report.npos) << report;
    // Shows that the trace has recorded this shader, since a report without entries could also
    // satisfy the check above.
    EXPECT_NE(report.find("  W render/shaders/CharacterCrit "), report.npos);
    // The settings are global, so later tests would otherwise run with the trace and the reduced
    // detail.
    render::MxShaderPrewarmRun::End();
    render::MxPsoTrace::Instance().StopRecording();
    render::MxRenderingConfig::Instance = {};
    engine::QualitySettings::Current() = {};
}

// A model, moves and a timeline are missing. Since both teams have a Borin, his errors may occur
// twice.
TEST(FightWithMissingAssets, ContinuesAndLogsEachMissingAssetOnce) {
    const base::TestFolder folder;
    const std::filesystem::path content = folder / "content";
    // The test removes files, so it works on a copy of the content.
    std::filesystem::copy("content", content, std::filesystem::copy_options::recursive);
    for (const char* const lost :
         {"figures/models/Borin.template.json", "timelines/hits/hit_light.template.json"}) {
        // `remove` returns false if there was no such file. A renamed asset therefore fails here
        // instead of leaving the test without a gap to examine.
        ASSERT_TRUE(std::filesystem::remove(content / lost));
    }
    const std::filesystem::path poses = content / "figures/moves/Poses.json";
    // Moves have no files of their own. They are entries of one JSON file, which is written again
    // without two of them.
    base::Json text = base::ParseJson(base::ReadFile(poses));
    for (const char* const lost : {"dash_loop", "attack_light_1"}) text["moves"].erase(lost);
    base::WriteFile(poses, base::WriteJson(text));

    std::map<std::string, int> errors;
    // Starts before the screen exists, so that errors during loading are counted too.
    const auto listening = engine::Log::Listen([&](const engine::Log::Message& message) {
        if (message.Type == engine::LogType::Error) ++errors[message.Text];
    });
    FightScreen screen({.Output = FightScreen::Outputs::None}, content);
    screen.Begin();
    std::set<std::string> seen;
    // Ends early once Borin has thrown somebody, which shows that he fights on without his model.
    for (int tick = 0; tick < 3000 && !seen.contains("Borin attack_throw"); ++tick) {
        screen.Step();
        for (const VisualEntityBase* const entity :
             GameBehaviour::Instance()->EntityManager()->Entities()) {
            const auto* const fighter = dynamic_cast<const VisualFighter*>(entity);
            if (!fighter || !fighter->SceneNode().ActiveSelf()) continue;
            seen.insert(fighter->EntityName() + " " + fighter->CurrentAnimStateName());
        }
    }
    // The move's poses are missing, yet the fighter still goes through its state.
    EXPECT_TRUE(seen.contains("Aska attack_light_1"));
    EXPECT_TRUE(seen.contains("Borin attack_throw"));
    std::string told;
    for (const auto& [text, count] : errors) {
        told += text + "\n";
        EXPECT_LE(count, text.find("Borin") == text.npos ? 1 : 2) << text;
    }
    // The counts above only set an upper limit. This makes sure that each gap is reported at all.
    for (const char* const lost :
         {"figures/models/Borin", "hit_light", "no move attack_light_1", "no move dash_loop"}) {
        EXPECT_NE(told.find(lost), told.npos) << lost << " isn't in\n" << told;
    }
}

// Counts the node itself and everything below it: 1 for a node without children, 3 for one with
// two leaves.
int Count(const engine::Node& node) {
    int count = 1;
    for (const auto& child : node.Children()) count += Count(*child);
    return count;
}

// Ends the fight twice while it runs.
TEST_F(FightOnScreen, CanRestartAfterItsSimulationEnds) {
    // Holds the number of nodes that remain after each fight. Equal numbers collapse into one
    // entry, while 120 and then 125 would make two and fail at the end.
    std::set<int> left;
    // The rounds differ in length, so that objects which pile up during a fight lead to different
    // numbers.
    for (const int ticks : {400, 500}) {
        Step(ticks);
        Runners::Instance().Shutdown(simulation::FIGHT_RUNNER);
        Step();
        EXPECT_FALSE(GameBehaviour::GetLeftTeam());
        EXPECT_TRUE(GameBehaviour::Instance()->EntityManager()->Entities().empty());
        EXPECT_FALSE(GameBehaviour::Instance()->IsReady());
        int nodes = 0;
        for (const auto& scene : engine::World::Current().Scenes()) {
            for (const auto& root : scene->Roots()) nodes += Count(*root);
        }
        left.insert(nodes);
        Begin();
        EXPECT_TRUE(GameBehaviour::Instance()->IsReady());
        EXPECT_TRUE(GameBehaviour::GetLeftTeamMainFighter());
        EXPECT_EQ(GameBehaviour::Instance()->EntityManager()->Entities().size(), 8u);
    }
    EXPECT_EQ(left.size(), 1u);
}

}  // namespace
}  // namespace fight
