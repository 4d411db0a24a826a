/*
 * Checks the gameplay camera and its helpers by feeding them small, hand-made inputs and comparing
 * the results with numbers that can be worked out on paper. The framing, modifier and push-in
 * tests call the calculations directly, with time passed in as a parameter. The tests of the rig
 * and of the shakes first create an application without output, and the lens test steps a world of
 * its own. Several expectations depend on the default values of the settings structs, so changing
 * a default can break them.
 */
#include <gtest/gtest.h>

#include "base/CompositeFormat.h"
#include "engine/Application.h"
#include "engine/cameras/GroupFraming.h"
#include "engine/core/World.h"
#include "engine/graphics/Camera.h"
#include "fight/camera/CameraController.h"
#include "fight/camera/GameplayCameraExtension.h"
#include "fight/effects/GameplayCameraShake.h"
#include "fight/visuals/VisualFighter.h"

namespace fight {
namespace {

using engine::Vector3;
using Target = GameplayCameraTarget;

// The small shift lifts a rounding error just below zero, such as -0.0000001, above it, so that
// such a value is formatted like a plain zero.
std::string Text(Vector3 v) {
    return base::CompositeFormat("{0:F2} {1:F2} {2:F2}", v.x + 1e-5, v.y + 1e-5, v.z + 1e-5);
}

// Two fighters, 1 wide and 2 high, on a stage whose walls stand at -10 and 10.
TEST(GameplayCamera, FramesBothFighters) {
    struct Case {
        const char* What;
        Vector3 Left, Right;
        CameraModifierValues Modifiers;
        const char *From, *LooksAt;
    };
    // In the air case, the height difference of 4 plus 2 for the fighters gives distance 6. Near a
    // wall, the camera body shifts by 1 towards the middle while the distance stays 5, so it ends
    // 5 / sqrt(26) = 0.98 to the side and 25 / sqrt(26) = 4.90 in front. Half a forced distance is
    // halfway between 5 and 3. In the floor case the target is at 1 + 0.2 - 3 = -1.8, and both
    // points rise by 1.8.
    const Case cases[] = {
        {"near each other", {-1, 1}, {1, 1}, {}, "0.00 1.20 -5.00", "0.00 1.20 0.00"},
        {"too far apart for that distance",
         {-4, 1},
         {4, 1},
         {},
         "0.00 1.20 -10.00",
         "0.00 1.20 0.00"},
        {"one fighter high in the air", {-1, 1}, {1, 5}, {}, "0.00 3.20 -6.00", "0.00 3.20 0.00"},
        {"near a wall, the camera moves away from it",
         {-9, 1},
         {-7, 1},
         {},
         "-7.02 1.20 -4.90",
         "-8.00 1.20 0.00"},
        {"near the other wall", {7, 1}, {9, 1}, {}, "7.02 1.20 -4.90", "8.00 1.20 0.00"},
        {"biased to the right fighter",
         {-1, 1},
         {1, 1},
         {.Bias = 1},
         "1.00 1.20 -5.00",
         "1.00 1.20 0.00"},
        {"half a forced distance",
         {-1, 1},
         {1, 1},
         {.DistanceOverride = 3, .DistanceOverrideWeight = 0.5f},
         "0.00 1.20 -4.00",
         "0.00 1.20 0.00"},
        {"never below the floor",
         {-1, 1},
         {1, 1},
         {.Offset = {0, -3}},
         "0.00 0.00 -5.00",
         "0.00 0.00 0.00"},
    };
    GameplayCameraFollowBehaviorSettings settings;
    // The offset explains the height of 1.20 for fighters at height 1, and the minimum explains
    // the distance of 5 wherever the fighters would fit into less.
    settings.TargetGroupOffset = {0, 0.2f, 0};
    settings.MinDistToTargets = 5;
    for (const Case& c : cases) {
        const Target targets[] = {{c.Left, {1, 2}}, {c.Right, {1, 2}}};
        // With this field of view, the visible height equals the distance.
        const auto state = GameplayCameraExtension::ComputeDesiredCamera(
            {.Fighters = FrameTargets(targets, VerticalTargetMethod::AverageY),
             .Left = &targets[0],
             .Right = &targets[1],
             .FieldOfView = 53.1301f,
             .Aspect = 1,
             .Walls = engine::Vector2{-10, 10}},
            settings, c.Modifiers);
        EXPECT_EQ(Text(state.Position), c.From) << c.What;
        EXPECT_EQ(Text(state.TargetPosition), c.LooksAt) << c.What;
    }
}

TEST(GameplayCamera, FollowsTheHeightOfItsTargets) {
    // The two flags mark the attacker and the defender, in that order: the one on the ground
    // attacks, the one in the air defends.
    const Target ground{{-1, 1}, {1, 2}, true, false}, air{{1, 5}, {1, 2}, false, true};
    using enum VerticalTargetMethod;
    const std::pair<VerticalTargetMethod, float> cases[] = {
        {MinY, 1}, {MaxY, 5}, {AverageY, 3}, {AttackerY, 1}, {DefenderY, 5}};
    for (const auto& [method, height] : cases) {
        const Target both[] = {ground, air};
        EXPECT_FLOAT_EQ(FrameTargets(both, method).center.y, height) << base::TextOf(method);
    }
    // Nobody attacks or defends here, so the method has no fighter to pick. The expected height is
    // that of the first and lower target, not the average of 3.
    const Target idle[] = {{{-1, 1}, {1, 2}}, {{1, 5}, {1, 2}}};
    EXPECT_FLOAT_EQ(FrameTargets(idle, DefenderY).center.y, 1);
}

TEST(GameplayCamera, PushesInDuringACombo) {
    const GameplayCameraComboPushInBehaviorSettings settings;
    GameplayCameraPushIn push(settings);
    // Advances in steps of 0.01 seconds, because the push-in eases over several updates, and
    // rounds to two decimals to hide what the steps add up to.
    const auto wait = [&](float seconds, float room = 5) {
        for (float t = 0; t < seconds; t += 0.01f) push.Update(room, false, 0.01f);
        return std::round(push.GetDistanceOffset() * 100) / 100;
    };
    simulation::HitResult hit;
    hit.AttackType = simulation::AttackType::Light;
    hit.Flags = simulation::HitResultFlags::Hit;
    hit.HitData.IsLastHit = true;
    // the last attack ends the combo string
    for (const float offset : {-0.15f, -0.3f, -0.45f, -0.75f}) {
        push.OnHitResult(hit);
        ++hit.AttackIndex;
        EXPECT_FLOAT_EQ(wait(0.15f), offset);
    }
    EXPECT_FLOAT_EQ(wait(0.1f, 0.5f), -0.5f);  // limited so that both fighters stay in view
    EXPECT_FLOAT_EQ(wait(2), 0);
    // With the default settings a blocked hit doesn't count, so the camera stays where it is.
    hit.Flags = hit.Flags | simulation::HitResultFlags::Blocked;
    push.OnHitResult(hit);
    EXPECT_FLOAT_EQ(wait(0.15f), 0);
}

TEST(GameplayCameraModifiers, ShareTheBlendWeight) {
    GameplayCameraModifiers modifiers;
    const auto first = modifiers.Add({.Offset = {0, 2}, .Distance = 10}, false);
    const auto second = modifiers.Add({.Offset = {4, 2}, .Orbit = {10, 20}, .Bias = 0.5f}, true);
    // Weights 1 and 3 give shares of 0.25 and 0.75. The second modifier is flipped, so its x
    // offset is -4 * 0.75 = -3 and its bias -0.5 * 0.75 = -0.375, while its yaw keeps its sign: 20
    // * 0.75 = 15. Only the first one has a distance, so that stays 10 with a weight of 0.25.
    modifiers.UpdateWeight(second, 3);
    const CameraModifierValues blend = modifiers.Evaluate();
    EXPECT_EQ(blend.Offset, engine::Vector2(-3, 2));
    EXPECT_EQ(blend.Orbit, engine::Vector2(7.5f, 15));
    EXPECT_FLOAT_EQ(blend.Bias, -0.375f);
    EXPECT_FLOAT_EQ(blend.DistanceOverride, 10);
    EXPECT_FLOAT_EQ(blend.DistanceOverrideWeight, 0.25f);
    EXPECT_TRUE(modifiers.Remove(first));
    EXPECT_FALSE(modifiers.Remove(first));
    // The remaining modifier has its full effect, although its weight is still 3.
    EXPECT_EQ(modifiers.Evaluate().Offset, engine::Vector2(-4, 2));
}

// Timelines can change the targets while the cameras are already active.
TEST(CameraController, UsesTheTargetsSetByTimelines) {
    const engine::Application application({.Output = engine::ApplicationSettings::Outputs::None});
    auto& rig = engine::Node::Create("Rig").AddComponent<CameraController>();
    const auto& fighter = engine::Node::Create("Fighter").AddComponent<VisualFighter>();
    // In the first round the KO camera isn't set yet, so this also covers a rig that lacks one of
    // its cameras.
    for (engine::Ref<engine::VirtualCamera>* const camera : {&rig.SpecialCamera, &rig.KOCamera}) {
        engine::Node& node = engine::Node::Create("Camera");
        *camera = node.AddComponent<engine::VirtualCamera>();
        const auto& group = node.AddComponent<engine::GroupFraming>().Group;
        // Enabling the same fighter twice must not add a second member.
        for (const bool enabled : {true, true, false}) {
            rig.EnableTarget(fighter, enabled);
            EXPECT_EQ(group.Members.size(), enabled ? 1u : 0u);
        }
    }
}

TEST(CameraLensOverride, OverridesOnlyTheClipPlanesThatAreSet) {
    engine::World world;
    engine::Node& node = engine::Node::Create("Eye");
    auto& camera = node.AddComponent<engine::Camera>();
    camera.NearClip = 1;
    camera.FarClip = 50;
    node.AddComponent<CameraLensOverride>().farClipPlane = 80;
    world.Step();
    EXPECT_EQ(camera.NearClip, 1);
    EXPECT_EQ(camera.FarClip, 80);
}

TEST(GameplayCameraShake, FadesUntilItIsOver) {
    const engine::Application application({.Output = engine::ApplicationSettings::Outputs::None});
    const double start = engine::Time().realtime;
    GameplayCameraShakes shakes;
    const GameplayCameraShakeSettings settings{.Amplitude = 50, .Frequency = 1, .Duration = 4};
    shakes.PlayShake(settings, ShakeDirection::Left, true);
    // At frequency 1 the wave peaks a quarter second after a whole second. That is 1.25 to 2.25
    // seconds after the start, well within the duration of 4.
    const double crest = std::ceil(start) + 1.25;
    // The shake fades linearly: if it starts at 10.5, the crest is at 12.25 and 1 - 1.75 / 4 =
    // 0.5625 of it is left. An amplitude of 50 means an offset of 0.5.
    const float left = static_cast<float>(1 - (crest - start) / 4);
    EXPECT_NEAR(shakes.Evaluate(crest).x, 0.5f * left, 1e-4);
    std::uint32_t manual = shakes.AddManualShakeOffset({0, 1});
    EXPECT_NEAR(shakes.Evaluate(crest).y, 1, 1e-4);
    shakes.RemoveManualShakeOffset(manual);
    const auto stopped = shakes.PlayShake(settings, ShakeDirection::Up, false);
    shakes.StopShake(stopped);
    EXPECT_EQ(shakes.Evaluate(crest).y, 0);
    // Evaluating at the end of the shake discards it, so even going back to the crest then gives
    // no offset.
    shakes.Evaluate(start + 4);
    EXPECT_EQ(shakes.Evaluate(crest), Vector3());
}

}  // namespace
}  // namespace fight
