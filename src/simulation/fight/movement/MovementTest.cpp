/*
 * Runs small simulations tick by tick and compares the resulting positions, animation steps and
 * components with values worked out by hand. Body serves the movement tests and Dancer the
 * animation tests with its own clips, while the throw needs the two fighters of a TestFight. Each
 * case builds a new fixture, so no motion carries over. The expected numbers assume 60 ticks per
 * second.
 */
#include <gtest/gtest.h>

#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/movement/Anim.h"
#include "simulation/fight/movement/AnimConstants.h"
#include "simulation/fight/movement/AnimInfo.h"
#include "simulation/fight/movement/AnimSystem.h"
#include "simulation/fight/movement/MovementSystems.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

/// An entity on the floor at x = 0 that faces right.
struct Body : TestSimulation {
    // Entity is declared further down but is created before this body runs, after the
    // TestSimulation base that provides F. The turn by 90 degrees points the local z axis along
    // world x.
    Body() {
        F.Set(Entity, Transform3D{.Rotation = FPQuaternion::Euler({0, 90, 0})});
        F.Add<IsActiveComponent>(Entity);
        // This also brings in gravity through GravityMovementSystem::OnAdded, which the knockup
        // tests depend on.
        F.Add<MovementComponent>(Entity);
    }
    FPVector3& Position() { return F.Get<Transform3D>(Entity).Position; }
    double XAfter(int ticks) {
        Run(ticks);
        return Position().X.ToDouble();
    }

    EntityRef Entity = F.Create();
};

TEST(Movement, PushesAndSlidesCoverTheirDistance) {
    using Start = std::function<void(Frame&, EntityRef)>;
    const struct {
        const char* What;
        Start Begin;
        // The expected x after 2 seconds. The body faces right, so a push back ends at a negative
        // x.
        double X;
    } cases[] = {
        {"knockback",
         [](Frame& f, EntityRef e) { KnockbackMovementSystem::ApplyKnockback(f, e, 2, {}); }, -2},
        {"knockback forward",
         [](Frame& f, EntityRef e) { KnockbackMovementSystem::ApplyKnockback(f, e, -1, {}, 20); },
         1},
        {"linear knockback",
         [](Frame& f, EntityRef e) {
             KnockbackMovementSystem::ApplyLinearKnockback(f, e, 3, {}, 0.5_fp);
         },
         -3},
        {"slide",
         [](Frame& f, EntityRef e) { SlideMovementSystem::ApplySlide(f, e, 20, 1.5_fp, -1); }, 1.5},
        {"acceleration",
         [](Frame& f, EntityRef e) {
             // The distance is v * t + a * t * t / 2, which for 2 seconds is 1 * 2 + 0.5 * 4 / 2 =
             // 3.
             f.Set(e, KinematicComponent{.Speed = {0, 0, 1}, .Acceleration = {0, 0, 0.5_fp}});
         },
         2 + 0.25 * 4},
        {"too short to be a push",
         [](Frame& f, EntityRef e) {
             // One raw step below the shortest duration that ApplyLinearKnockback accepts.
             KnockbackMovementSystem::ApplyLinearKnockback(f, e, 3, {}, FP::FromRaw(66));
         },
         0},
    };
    for (const auto& each : cases) {
        Body body;
        each.Begin(body.F, body.Entity);
        // The freeze comes after the motion has been set up, so this checks that a pending motion
        // waits and still covers its full distance later.
        body.F.Add<FreezeComponent>(body.Entity).FreezeDuration = 1000;
        EXPECT_EQ(body.XAfter(2), 0) << each.What;
        body.F.Remove<FreezeComponent>(body.Entity);
        // The tolerance is smaller than one tick of the linear knockback, which moves 3 / 0.5 / 60
        // = 0.1, so a tick too many or too few would be noticed.
        EXPECT_NEAR(body.XAfter(120), each.X, 0.06) << each.What;
    }
}

TEST(Movement, KnockupsHaveTheirHeightAndDurations) {
    const struct {
        FP Height, Rise, Fall, Float;
        // The floating case stays lower because the float threshold scales the start speed by
        // 0.94, and the height goes with its square: 2 * 0.8836 = 1.77. The second case rises for
        // twice as long as it falls, since its gravity scales differ by a factor of 4.
        double Top;
    } cases[] = {
        {2, 1, 1, 0, 2}, {3, 0.5_fp, 2, 0, 3}, {2, 1, 1, 0.5_fp, 2 * 0.94 * 0.94}, {0, 1, 1, 0, 0}};
    for (const auto& each : cases) {
        Body body;
        const double time = GravityMovementSystem::ApplyKnockup(body.F, body.Entity, each.Height,
                                                                each.Rise, each.Fall, each.Float)
                                .ToDouble();
        double top = 0;
        int ticks = 0;
        // The body starts at a height of 0, so the condition can only be checked after the first
        // tick. The knockup of height 0 leaves the loop right there.
        do {
            body.Run();
            ++ticks;
            top = std::max(top, body.Position().Y.ToDouble());
        } while (body.Position().Y > 0);
        EXPECT_NEAR(top, each.Top, 0.15);
        // The returned time comes from a formula and the movement from whole ticks, so they may
        // differ by about four ticks.
        EXPECT_NEAR(ticks / 60.0, time, 0.07);
    }
    Body body;
    // A negative height and a gravity scale one raw step below the minimum are both refused, which
    // shows as an air time of 0.
    for (const auto& [height, scale] : {std::pair{FP(-1), FP(1)}, {FP(1), FP::FromRaw(65)}}) {
        EXPECT_EQ(GravityMovementSystem::ApplyKnockup(body.F, body.Entity, height, scale, 0), 0);
    }
}

TEST(Movement, NewlySpawnedEntitiesCanOnlyTeleport) {
    Body body;
    body.F.Add<SpawnedFlagComponent>(body.Entity);
    // This overload takes a speed: 6 per second is 0.1 per tick.
    SlideMovementSystem::ApplySlide(body.F, body.Entity, 6);
    EXPECT_EQ(body.XAfter(1), 0);
    // The result is 0.1 and not 0.2, so the step requested in the spawn tick was dropped and not
    // postponed.
    EXPECT_NEAR(body.XAfter(1), 0.1, 0.001);
    body.F.Add<SpawnedFlagComponent>(body.Entity);
    body.F.Set(body.Entity, MoveToPositionTempComponent{{5, 0, 0}});
    // The slide is still running, yet the position is exactly 5 because the target position
    // replaces its step.
    EXPECT_EQ(body.XAfter(1), 5);
}

TEST(Movement, AHeldFighterFollowsUntilTheHoldersAnimationChanges) {
    TestFight fight;
    Frame& f = fight.F;
    const EntityRef holder = fight.Main(1);
    const EntityRef held = fight.Main(2);
    Anim::Play(f, holder, AnimConstants::attack_throw);
    // The hit reaction has to come first. SyncedMovementSystem throws if the fighter is in another
    // state when the hold ends.
    FightingUtils::HitReact(f, held, HitResult{.Attacker = holder, .Defender = held});
    f.Set(held, SyncedMovementComponent{.Target = holder,
                                        .TargetAnim = AnimConstants::attack_throw,
                                        .TargetBone = AnimBone::Root,
                                        .SourceBone = AnimBone::Root});
    // Moving only the holder shows that the held fighter is carried along.
    f.Get<Transform3D>(holder).Position.X = 3;
    fight.Run();
    EXPECT_TRUE(f.Has<SyncedMovementComponent>(held));
    EXPECT_GT(f.Get<Transform3D>(held).Position.X, 2);

    // A change of the holder's animation is all it takes to end the hold.
    Anim::Play(f, holder, AnimConstants::idle);
    fight.Run();
    EXPECT_FALSE(f.Has<SyncedMovementComponent>(held));
    EXPECT_EQ(Anim::GetNextOrCurrentState(f.Get<AnimComponent>(held)).Name,
              AnimConstants::hit_react_up);
}

// The positions are totals since the start of the clip, so Step moves by 1, 2 and 3, and Loop by 1
// and 2. A clip has one more position than it has frames.
constexpr const char* kClips = R"([
    {"class": "AnimSimData", "path": "Step", "Frames": 3,
     "Position": [{"Z": 0}, {"Z": 1}, {"Z": 3}, {"Z": 6}]},
    {"class": "AnimSimData", "path": "Loop", "Frames": 2, "Looping": true,
     "Position": [{"Z": 0}, {"Z": 1}, {"Z": 3}],
     "BoneData": [{"Positions": [{"Y": 1}, {"Y": 2, "Z": 1}, {"Y": 3, "Z": 4}]}]},
    {"class": "AnimInfo", "path": "Set", "Mapping": [
        {"AnimState": "run", "AnimSimData": "Loop"}, {"AnimState": "jump", "AnimSimData": "Step"}]}
])";

/// An animated fighter without an opponent.
struct Dancer : TestSimulation {
    Dancer() : TestSimulation(kClips) {
        F.Add<FighterComponent>(Entity);
        F.Add<IsActiveComponent>(Entity);
        // The mapping in Info is what leads from a state name such as jump to a clip.
        F.Set(Entity, AnimComponent{.Info = F.FindAsset<AnimInfo>("Set")});
    }
    const AnimComponent& Anim() { return F.Get<AnimComponent>(Entity); }
    /// Returns the distance that the root moves in each tick.
    std::string Steps(int ticks) {
        std::string steps;
        for (int i = 0; i < ticks; ++i) {
            Run();
            // Fixed-point values have an exact text form, so the tests can compare whole sequences
            // as strings.
            steps += Anim().DeltaPosition.Z.ToString() + " ";
        }
        return steps;
    }

    EntityRef Entity = F.Create();
};

TEST(Animation, MovesTheRootFrameByFrame) {
    // A held end frame stops the movement but doesn't count as finished, and neither does a loop.
    // Skipping frame zero drops the first step, so 1 2 3 becomes 2 3.
    const struct {
        Anim::PlayOptions Options;
        AnimConstants::Ref Name;
        const char* Steps;
        bool IsFinished;
    } cases[] = {
        {{}, AnimConstants::jump, "1 2 3 0 0 ", true},
        {{.RootMotionScalar = 2, .HoldEndFrame = true}, AnimConstants::jump, "2 4 6 0 0 ", false},
        {{.SkipFrameZero = true}, AnimConstants::jump, "2 3 0 0 0 ", true},
        {{}, AnimConstants::run, "1 2 1 2 1 ", false},
    };
    for (const auto& each : cases) {
        Dancer dancer;
        Anim::Play(dancer.F, dancer.Entity, each.Name, each.Options);
        EXPECT_EQ(dancer.Steps(5), each.Steps);
        EXPECT_EQ(Anim::IsCurrentStateFinished(dancer.Anim()), each.IsFinished);
    }
}

TEST(Animation, PausesWhileFrozenAndBlendsIn) {
    Dancer dancer;
    Frame& f = dancer.F;
    Anim::Play(f, dancer.Entity, AnimConstants::run);
    dancer.Run();
    f.Add<FreezeComponent>(dancer.Entity).FreezeDuration = 3;
    EXPECT_EQ(dancer.Steps(2), "0 0 ");
    f.Remove<FreezeComponent>(dancer.Entity);

    // Blend over 4 ticks. Playing a name without a clip changes nothing.
    Anim::CrossFade(f, dancer.Entity, AnimConstants::jump, FP(4) / 60);
    Anim::Play(f, dancer.Entity, AnimConstants::dodge);
    // The new clip's steps 1, 2 and 3 are weighted with 1/4, 2/4 and 3/4. The old clip adds
    // nothing, or the first value would be larger.
    EXPECT_EQ(dancer.Steps(3), "0.25 1 2.25 ");
    EXPECT_TRUE(Anim::IsInTransition(dancer.Anim()));
    dancer.Run();
    EXPECT_FALSE(Anim::IsInTransition(dancer.Anim()));
}

TEST(Animation, CanStartWithoutBlending) {
    Dancer dancer;
    Frame& f = dancer.F;
    Anim::Play(f, dancer.Entity, AnimConstants::run,
               {.SnapToFirstFrame = true, .SkipFrameZero = true});
    // Calling the system directly avoids advancing the rest of the simulation by a tick.
    AnimSystem().Update(f);  // still in the tick in which the clip starts
    EXPECT_EQ(dancer.Anim().DeltaPosition.Z, 1);

    Anim::CrossFade(f, dancer.Entity, AnimConstants::jump, FP(4) / 60,
                    {.BypassRootMotionBlendOnEnter = true});
    // With blending, the first two steps would be 0.25 and 1, as in the test above.
    EXPECT_EQ(dancer.Steps(2), "1 2 ");
}

TEST(Animation, FollowsTheGameSpeed) {
    Dancer dancer;
    Variables(dancer.F).SetVariable(dancer.F, dancer.World(), VariableConstants::GameSpeedScale,
                                    0.5_fp);
    Anim::Play(dancer.F, dancer.Entity, AnimConstants::jump);
    // At half speed each step is spread over two ticks: 1 becomes 0.5 0.5, and 2 becomes 1 1. The
    // first tick yields no movement.
    EXPECT_EQ(dancer.Steps(5), "0 0.5 0.5 1 1 ");
}

TEST(Animation, ReturnsBonePositionsRelativeToTheRoot) {
    Dancer dancer;
    const AnimSimData& loop = *dancer.F.FindAsset<AnimSimData>("Loop");
    // Frame 5 wraps around the three stored positions to index 2. There the bone is at y = 3, z =
    // 4 and the root at z = 3, which leaves (0, 3, 1).
    EXPECT_EQ(loop.TryGetBonePosition(AnimBone::LeftProp, 2 + 3), FPVector3(0, 3, 1));
    EXPECT_EQ(loop.TryGetBonePosition(AnimBone::LeftProp, -1), std::nullopt);
    EXPECT_EQ(loop.TryGetBonePosition(AnimBone::Head, 0), std::nullopt);
    EXPECT_EQ(AnimSimData().GetAverageSpeed(), FPVector3());
    // A frame counts as reached up to 66 raw steps early, about 0.001 of a frame: 65536 - 65470 is
    // 66, while 65469 is one step too far away.
    EXPECT_EQ(Anim::GetFrameIndex({.ElapsedFrames = FP::FromRaw(4 * 65536 + 65470)}), 5);
    EXPECT_EQ(Anim::GetFrameIndex({.ElapsedFrames = FP::FromRaw(4 * 65536 + 65469)}), 4);
}

}  // namespace
}  // namespace simulation
