/*
 * Checks how beams and joint chains follow points and splines, against fixed positions. Each scene
 * test builds its nodes after creating a local world and keeps the owning node inactive until its
 * components are configured. Beams are then driven by `Play`, `Simulate` and `world.Step()`,
 * joints by `world.Step()` or a direct `Evaluate`. The last test needs no world and checks blend
 * weights alone.
 */
#include <gtest/gtest.h>

#include "base/ClassName.h"
#include "engine/core/World.h"
#include "fight/effects/SplineConstraint.h"
#include "fight/effects/VFXBeamController.h"

namespace fight {
namespace {

using engine::Node, engine::Vector3;

Node& At(Vector3 position, Node* parent = nullptr) {
    Node& node = Node::Create("node", parent);
    node.SetPosition(position);
    return node;
}

// Has the same value at both ends, so expected results don't depend on where the curve is sampled.
engine::Curve Always(float value) { return engine::Curve::Linear(0, value, 1, value); }

/// An arc from the left over (0, 2) to the right.
engine::SplineContainer& Arc() {
    auto& container = Node::Create().AddComponent<engine::SplineContainer>();
    container.Spline.Knots = {{{-2, 0, 0}, {}, {0, 1, 0}, {}},
                              {{0, 2, 0}, {-1, 0, 0}, {1, 0, 0}, {}},
                              {{2, 0, 0}, {0, 1, 0}, {}, {}}};
    return container;
}

TEST(Beams, ConnectTwoPointsAndCanBeDrivenByATimeline) {
    engine::World world;
    Node& node = At({});
    node.SetActive(false);
    auto& line = Node::Create("line", &node).AddComponent<engine::LineRenderer>();
    auto& sparks = Node::Create("sparks", &node).AddComponent<engine::ParticleSystem>();
    sparks.Emitter.Kind = engine::EmitterShape::Edge;
    sparks.Rate = 10;
    auto& straight = node.AddComponent<VFXTwoPointBeamController>();
    auto& curved = node.AddComponent<VFXSplineBeamController>();
    auto& chain = node.AddComponent<VFXChainBeamController>();
    straight.UseOffsetCurves = true;
    chain.BeamJoints = {At({1, 1, 0}), At({2, 1, 0}), At({3, 1, 0})};
    curved.SplineContainer = Arc();
    curved.FollowSplineCurve = false;
    for (VFXBeamController* const beam :
         std::initializer_list<VFXBeamController*>{&straight, &curved, &chain}) {
        beam->BeamEndTarget = At({10, 0, 0});
        beam->YOffsetCurve = Always(0.5f);
        beam->OpacityCurve = Always(0.25f);
        // All three beams draw with the one line below this node, so only the beam under test may
        // be enabled.
        beam->SetEnabled(false);
    }
    node.SetActive(true);

    // The points run from the beam's end to its start. The offset of 0.5 lifts only the inner
    // points here: the top of the arc goes from 2 to 2.5 and the middle joint from 1 to 1.5, while
    // the ends stay in place.
    const std::pair<VFXBeamController*, std::vector<Vector3>> cases[] = {
        {&straight, {{10, 0, 0}, {20 / 3.f, 0.5f, 0}, {10 / 3.f, 0.5f, 0}, {0, 0, 0}}},
        {&curved, {{2, 0, 0}, {0, 2.5f, 0}, {-2, 0, 0}}},
        {&chain, {{3, 1, 0}, {2, 1.5f, 0}, {1, 1, 0}}}};
    for (const auto& [beam, points] : cases) {
        SCOPED_TRACE(base::ClassName(typeid(*beam)));
        beam->SetEnabled(true);
        beam->Play();
        beam->Simulate(0.1f, true, 0.5f);
        // Clears what the previous beam left, so the alpha checked below must come from this beam.
        line.Colors = {};
        world.Step();
        EXPECT_EQ(line.ShownMesh()->Colors.front().a, 0.25f) << "in its first frame";
        world.Step();
        EXPECT_EQ(line.Points, points);
        beam->Stop(true);
        EXPECT_FALSE(line.Enabled());
        beam->SetEnabled(false);
    }
    EXPECT_EQ(sparks.Rate, 20) << "the beam is twice as long as usual";

    // The chain ends at its last joint.
    chain.BeamEndTarget = chain.BeamJoints.back();
    chain.ClampOffsetEnds = false;
    chain.SetEnabled(true);
    chain.Play();
    // The end target is now a joint of the chain itself, and its unclamped end is lifted from 1 to
    // 1.5. Repeating the frame shows that the offset doesn't add up; written back to the joint, it
    // would give 2 and then 2.5.
    for (int frame = 0; frame < 3; ++frame) {
        chain.Simulate(0.1f, true, 0.5f);
        world.Step();
        EXPECT_EQ(line.Points.front(), (Vector3{3, 1.5f, 0}));
    }
}

TEST(Beams, EmitParticlesAtBothEndsOfTheirSpline) {
    engine::World world;
    Node& node = At({});
    node.SetActive(false);
    auto& beam = node.AddComponent<VFXSplineBeamController>();
    beam.SplineContainer = Arc();
    const auto sparks = [&]() -> engine::ParticleSystem& {
        auto& system = Node::Create("sparks", &node).AddComponent<engine::ParticleSystem>();
        system.Burst = 1;
        return system;
    };
    beam.BeamStartVFX = sparks();
    beam.BeamEndVFX = sparks();
    node.SetActive(true);
    beam.Play();
    beam.Simulate(0.01f, true, 0);
    world.Step();
    EXPECT_EQ(beam.BeamStartVFX->Particles().front().Position, (Vector3{-2, 0, 0}));
    EXPECT_EQ(beam.BeamEndVFX->Particles().front().Position, (Vector3{2, 0, 0}));
}

TEST(SplineConstraint, DistributesTheJointsAlongTheSpline) {
    engine::World world;
    Node& start = At({0, 0, 0});
    Node& middle = At({1, 0, 0}, &start);
    Node& end = At({2, 0, 0}, &middle);
    Node& owner = At({});
    owner.SetActive(false);
    auto& bend = owner.AddComponent<SplineConstraint>();
    bend.SplineContainer = Arc();
    bend.StartJoint = start;
    bend.EndJoint = end;
    owner.SetActive(true);
    const auto joints = [&] {
        return std::vector{start.Position(), middle.Position(), end.Position()};
    };
    world.Step();
    EXPECT_EQ(joints(), (std::vector<Vector3>{{-2, 0, 0}, {0, 2, 0}, {2, 0, 0}}));
    bend.ResetToBindPose();
    EXPECT_EQ(joints(), (std::vector<Vector3>{{0, 0, 0}, {1, 0, 0}, {2, 0, 0}}));
    // With this set, a world step leaves the joints in their bind pose, and the explicit
    // `Evaluate` moves them. Its weight of 0.5 puts the first joint halfway between 0 and -2, at
    // -1.
    bend.AllowSimulate = true;
    world.Step();
    EXPECT_EQ(joints().front(), Vector3());
    bend.Evaluate(0, 0.5f);
    EXPECT_EQ(joints().front(), (Vector3{-1, 0, 0}));
    bend.UnBindConstraint();
    EXPECT_EQ(joints().front(), Vector3());
}

TEST(BlendInfo, FadesInAndOut) {
    const BlendInfo blend{0.2f, 0.8f, engine::Ease::Linear, engine::Ease::Linear};
    // The weight rises until 0.2, so time 0.1 gives 0.1 / 0.2 = 0.5; it falls from 0.8 to 1, so
    // 0.9 gives 0.5 again.
    for (const auto& [time, weight] : {std::pair{0.1f, 0.5f}, {0.5f, 1.f}, {0.9f, 0.5f}, {1, 0}}) {
        EXPECT_NEAR(blend.Evaluate(time), weight, 1e-5f) << time;
    }
    EXPECT_EQ(BlendInfo().Evaluate(0), 1);
    EXPECT_EQ(BlendInfo().Evaluate(1), 1);
}

}  // namespace
}  // namespace fight
