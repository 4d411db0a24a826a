/*
 * Runs particle systems by hand through `Simulate`, so that no frame loop or real time is
 * involved, and checks what callers can observe: the particles and the mesh. The tests cover
 * repeatability for a seed, the end of emission and the geometry of trails.
 */
#include "engine/particles/ParticleSystem.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"

namespace engine {
namespace {

TEST(ParticleSystem, IsDeterministicRegardlessOfTheFrameRate) {
    World world;
    auto& sparks = Node::Create().AddComponent<ParticleSystem>();
    sparks.Burst = 5;
    sparks.Rate = 55;
    sparks.Lifetime = {0.4f, 0.8f};
    sparks.Speed = {1, 3};
    sparks.Force = {0, -9.8f, 0};
    // Only the first step restarts the system; the later ones continue from it. The seed is set
    // before that restart.
    const auto positions = [&](std::uint32_t seed, std::initializer_list<float> steps) {
        sparks.SetRandomSeed(seed);
        bool begins = true;
        for (const float step : steps) sparks.Simulate(step, std::exchange(begins, false));
        std::vector<Vector3> all;
        for (const auto& particle : sparks.Particles()) all.push_back(particle.Position);
        return all;
    };
    const auto whole = positions(3, {0.5f});
    const auto parts = positions(3, {0.2f, 0.2f, 0.1f});
    ASSERT_EQ(whole.size(), parts.size());
    // The burst of 5 and 55 × 0.5 ≈ 27 more make about 32, of which the shortest-lived may be gone
    // already.
    EXPECT_GT(whole.size(), 20u);
    for (size_t i = 0; i < whole.size(); ++i) EXPECT_LT(Distance(whole[i], parts[i]), 0.05f) << i;
    EXPECT_EQ(positions(3, {0.5f}), whole);
    EXPECT_NE(positions(4, {0.5f}), whole);
}

TEST(ParticleSystem, EndsWithItsLastParticleOrAtOnce) {
    World world;
    auto& puff = Node::Create().AddComponent<ParticleSystem>();
    puff.Loops = false;
    puff.Duration = 0.5f;
    puff.Rate = 100;
    puff.MaxParticles = 10;
    // The rate alone would give 100 × 0.4 = 40 particles, so this reaches the maximum.
    puff.Simulate(0.4f, true);
    EXPECT_EQ(puff.Particles().size(), 10u);
    EXPECT_TRUE(puff.ShownMesh());
    puff.Simulate(0.7f);
    EXPECT_FALSE(puff.Particles().empty());
    // After 1.7 s in total, even a particle launched at 0.5 s with the default lifetime of 1 s has
    // ended.
    puff.Simulate(0.6f);
    EXPECT_FALSE(puff.ShownMesh());

    puff.Simulate(0.4f, true);
    puff.Stop();
    EXPECT_FALSE(puff.Particles().empty());
    puff.Stop(true);
    EXPECT_TRUE(puff.Particles().empty());
}

TEST(ParticleSystem, TrailsFollowThePathsOfTheParticles) {
    World world;
    auto& spark = Node::Create().AddComponent<ParticleSystem>();
    spark.Rate = 0;
    spark.Burst = 1;
    spark.Speed = {10, 10};
    spark.Force = {0, -9.8f, 0};
    spark.TrailTime = 0.2f;
    spark.Simulate(0.3f, true);
    const Vector3 before = spark.Particles()[0].Position;
    spark.Simulate(0.2f);
    const Mesh& mesh = *spark.ShownMesh();
    ASSERT_EQ(mesh.SubMeshes.size(), 2u);
    const auto corner = [&](std::uint32_t index) { return mesh.Positions[mesh.Indices[index]]; };
    EXPECT_EQ(corner(mesh.SubMeshes[1].First), spark.Particles()[0].Position);
    // The trail covers 0.2 s, so at 0.5 s its last vertex lies where the particle was at 0.3 s.
    EXPECT_LT(Distance(mesh.Positions.back(), before), 0.05f);
}

}  // namespace
}  // namespace engine
