/*
 * Steps a silent application frame by frame with a fixed time step, so that the expected values
 * can be computed by hand. The first test runs the scenery components side by side on separate
 * nodes. The second lets two lightning emitters share one light and checks after each frame that
 * bolts, points and intensity agree.
 */
#include "fight/arenas/SceneBehaviours.h"

#include <gtest/gtest.h>

#include "engine/Application.h"
#include "engine/core/World.h"
#include "fight/arenas/LightningEmitter2D.h"

namespace fight {
namespace {

using engine::Node, engine::Vector3;

TEST(SceneBehaviours, MoveTheirNodesRelativeToTheirStartingPosition) {
    engine::Application application({.Output = engine::ApplicationSettings::Outputs::None});
    engine::World::Current().Clock.fixedDelta = 0.25f;
    Node& cloud = Node::Create("cloud");
    cloud.SetLocalPosition({1, 2, 3});
    auto& scroller = cloud.AddComponent<SeamlessScroller>();
    // The length of 2 must not double the speed, because the direction is normalized.
    scroller.LocalMoveDirection = {0, 0, 2};
    // The first frame adds 0.25 and reaches 20.125, so the wrap to 0.125 is tested at once.
    scroller.Offset = 19.875f;

    Node& lantern = Node::Create("lantern");
    lantern.SetLocalPosition({5, 5, 5});
    lantern.AddComponent<RandomDrift>();

    Node& axle = Node::Create("axle");
    Node& wheel = Node::Create("wheel", &axle);
    axle.AddComponent<SimpleRotate>().RotationSpeed = {0, 0, 30};
    // A node without children must be left alone rather than crash.
    Node::Create("bare").AddComponent<SimpleRotate>().RotationSpeed = {0, 0, 30};

    Node& star = Node::Create("star");
    star.SetLocalScale({2, 2, 2});
    star.AddComponent<PulseAndRotate>().RotationAxis = {0, 0, 5};

    for (int frame = 1; frame <= 8; ++frame) {
        application.Run(1);
        EXPECT_NEAR(cloud.LocalPosition().z, 3 + std::fmod(19.875f + 0.25f * frame, 20.f), 1e-3f);
        // The amplitudes 0.08, 0.12 and 0.05 together allow a distance of at most about 0.153.
        EXPECT_LE(Distance(lantern.LocalPosition(), {5, 5, 5}), 0.16f);
        EXPECT_NEAR(Angle(wheel.LocalRotation(), engine::Quaternion::Euler(0, 0, 7.5f * frame)), 0,
                    0.1f);
        // The starting scale of 2 is multiplied by 0.8 to 1.2.
        EXPECT_GE(star.LocalScale().x, 1.6f);
        EXPECT_LE(star.LocalScale().x, 2.4f);
        EXPECT_NEAR(Angle(star.LocalRotation(), engine::Quaternion::Euler(0, 0, 11.25f * frame)), 0,
                    0.1f);
    }
    // Eight frames have brought the offset to 1.875. One step of -7.5 leads to -5.625, which wraps
    // to 14.375.
    scroller.Speed = -30;
    application.Run(1);
    EXPECT_NEAR(cloud.LocalPosition().z, 3 + 14.375f, 1e-3f);
}

TEST(LightningEmitter2D, FlashesItsLightForEachBolt) {
    engine::Application application({.Output = engine::ApplicationSettings::Outputs::None});
    engine::World::Current().Clock.fixedDelta = 0.02f;
    auto& light = Node::Create("light").AddComponent<engine::Light>();
    light.Intensity = 0.5f;
    std::vector<LightningEmitter2D*> emitters;
    // Different strengths reveal which bolt determines the light.
    for (const float flash : {1.f, 2.f}) {
        Node& node = Node::Create("cloud");
        node.SetLocalPosition({0, 9, 0});
        auto& emitter = node.AddComponent<LightningEmitter2D>();
        emitter.DirectionalLight = light;
        emitter.FlashIntensity = flash;
        emitter.FlashCurve = {{{0, 1}}};
        emitters.push_back(&emitter);
    }
    std::set<float> seen;
    for (int frame = 0; frame < 300; ++frame) {
        application.Run(1);
        float most = 0;
        for (const LightningEmitter2D* const emitter : emitters) {
            const auto& points = emitter->SceneNode().GetComponent<engine::LineRenderer>()->Points;
            EXPECT_EQ(points.size(), emitter->IsActive() ? 16u : 0u);
            if (!emitter->IsActive()) continue;
            most = std::max(most, emitter->FlashIntensity);
            EXPECT_EQ(points.front(), (Vector3{0, 9, 0}));
            EXPECT_LE(Distance(points.back(), points.front()), 5.01f);
        }
        // Simultaneous flashes don't add up: the stronger one wins, giving 2.5 rather than 3.5.
        EXPECT_EQ(light.Intensity, 0.5f + most);
        seen.insert(most);
    }
    // The run must have included frames without a bolt, with only the weak one and with the strong
    // one.
    EXPECT_EQ(seen, (std::set{0.f, 1.f, 2.f}));
    while (!emitters.front()->IsActive()) application.Run(1);
    // Disabling an emitter in the middle of a bolt must remove its points and give the light its
    // original intensity back.
    for (LightningEmitter2D* const emitter : emitters) {
        emitter->SetEnabled(false);
        EXPECT_TRUE(emitter->SceneNode().GetComponent<engine::LineRenderer>()->Points.empty());
    }
    EXPECT_EQ(light.Intensity, 0.5f);
}

}  // namespace
}  // namespace fight
