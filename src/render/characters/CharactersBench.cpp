/*
 * Measures how many heap allocations a frame makes once four fighters with effects, visual states
 * and intents have settled. Replaced global `operator new` and `operator delete` count through one
 * shared counter, which the benchmark sets to zero just before the measured frames. The goal is
 * zero, and a check of the draw count makes sure that a low result doesn't come from objects that
 * were never drawn.
 */
#include <atomic>
#include <cstdlib>
#include <new>

#include "base/Bench.h"
#include "engine/core/Node.h"
#include "render/Renderer.h"

namespace render {
namespace {

// Atomic because `operator new` may be called on any thread. Its initial value is a constant, so
// it is ready before other static objects allocate.
std::atomic<long> allocations = 0;

// Counts the allocations in a frame in which nothing changes, with four fighters that use all
// effects.
void AQuietFrameOfFightersAllocatesNothing(benchmark::State& state) {
    engine::Application application({.Output = engine::ApplicationSettings::Outputs::None});
    Renderer renderer(application);
    engine::Shader shader(
        "Shader",
        "#pragma property _Shine Float 1\n"
        "#pragma pass P LightMode=UniversalForward PerCharacterProperties=_Shine");
    engine::Material material(shader);
    // Filled by hand in place of `LoadResources`, so the benchmark needs no content on disk.
    MxValkResources resources;
    resources.CharacterEffectCritCullBack = resources.CharacterEffectGlowCullBack =
        resources.CharacterEffectOutlineGlowCullBack =
            resources.CharacterEffectScreenSpaceCullBack =
                resources.CharacterEffectScreenSpaceXray = material;
    renderer.Data().Resources = resources;
    const auto cube = engine::Mesh::Cube();
    cube->SubMeshes.assign(8, cube->SubMeshes.front());
    engine::Node::Create("camera").AddComponent<engine::Camera>();
    for (int layer = 3; layer <= 6; ++layer) {
        engine::Node& node = engine::Node::Create("fighter");
        node.SetPosition({0, 0, 10});
        auto& body = node.AddComponent<engine::MeshRenderer>();
        auto& over = engine::Node::Create("effects", &node).AddComponent<engine::MeshRenderer>();
        body.Mesh = over.Mesh = *cube;
        body.SharedMaterials = {material};
        body.RenderingLayerMask = over.RenderingLayerMask = 1u << layer;
        auto& layers = node.AddComponent<MxCharacterEffectLayers>();
        layers.RenderingLayerIndex = static_cast<MxRenderingLayerIndex>(layer);
        // Four effect layers of two sub-meshes take 4 * 2 = 8 material slots, which is why the
        // cube was given eight sub-meshes. One effect of each kind below fills the four layers.
        layers.layerCount = 4;
        layers.rendererConfigs.resize(1);
        layers.rendererConfigs[0].originalRenderer = body;
        layers.rendererConfigs[0].effectRenderer = over;
        layers.rendererConfigs[0].subMeshCount = 2;
        layers.rendererConfigs[0].originalSubMeshCount = 1;
        auto& states = node.AddComponent<MxVisualStatesComponent>();
        states.defaultStates = states.dissolveStates = {{{material}}};
        auto& effects = node.AddComponent<MxCharacterEffectComponent>();
        effects.RenderingLayerIndex = layers.RenderingLayerIndex;
        for (const char* const kind : {"Crit", "SpecialGlow", "OutlineGlow", "ScreenSpace"}) {
            effects.effects.push_back(
                MxCharacterEffect::Make(std::string("MxCharacterEffect") + kind));
        }
        auto& intents = node.AddComponent<MxCharacterIntentComponent>();
        intents.RenderingLayerIndex = layers.RenderingLayerIndex;
        for (const char* const kind : {"Dissolve", "RimLighting"}) {
            intents.intents.push_back(
                MxCharacterIntent::Make(std::string("MxCharacterIntent") + kind));
        }
    }
    // Frames that warm up: buffers and caches can reach their final size here. Taking the counters
    // afterwards keeps these draws out of the check below.
    application.Run(5);
    application.Graphics().TakeCounters();
    constexpr int Frames = 20;
    for (auto _ : state) {
        allocations = 0;
        application.Run(Frames);
    }
    // Read before anything below can allocate. The division is done in `double`, so that 10
    // allocations in 20 frames show as 0.5 and not as 0.
    const double each = static_cast<double>(allocations) / Frames;
    // The limit is 20 * 24 = 480 draws, or six for each of the four fighters in a frame.
    if (application.Graphics().TakeCounters().Draws < Frames * 24) {
        state.SkipWithError("some objects weren't drawn");
    }
    base::Goal(state, each, 0);
}
// One iteration, because the counter restarts with each iteration while the draws would add up
// over several and weaken the check.
BENCHMARK(AQuietFrameOfFightersAllocatesNothing)->Iterations(1);

}  // namespace
}  // namespace render

// Count all allocations of the program.
void* operator new(size_t size) {
    ++render::allocations;
    if (void* memory = std::malloc(size)) return memory;
    // A plain `operator new` may not return null, so failure has to be an exception.
    throw std::bad_alloc();
}
// Both forms must use `free`, as the memory comes from `malloc`. The compiler may call either one.
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
