/*
 * Holds two benchmarks of the frame loop: the time it adds to 10,000 `Update` calls, and the
 * allocations it makes while nothing changes. The second relies on the replaced global `operator
 * new` at the end, which increments `allocations` on every call. Both run some frames before
 * measuring, so that starting the components is not counted.
 */
#include "engine/core/World.h"

#include <atomic>
#include <cstdlib>
#include <new>

#include "base/Bench.h"
#include "engine/Application.h"
#include "engine/sound/AudioSource.h"

namespace engine {
namespace {

// Atomic because any thread may allocate. It needs no code to initialize, so allocations made
// before `main` are counted correctly too.
std::atomic<long> allocations = 0;

struct Counter final : Component {
    int Count = 0;
    void Update() override { ++Count; }
};

// Measures how much the frame loop adds to 10,000 updates, in milliseconds per frame.
void UpdatesCostLittleMoreThanTheirCalls(benchmark::State& state) {
    World world;
    world.Clock.fixedDelta = 1 / 60.f;
    std::vector<Component*> components;
    for (int i = 0; i < 10000; ++i) {
        components.push_back(&Node::Create("node").AddComponent<Counter>());
    }
    // Runs the starts of all components outside the measurement.
    world.Step();
    double extra = 0;
    for (auto _ : state) {
        const double frame = base::MedianSeconds(50, [&] { world.Step(); });
        // The baseline makes the same virtual calls in a plain loop, so the difference is the cost
        // of the loop's bookkeeping.
        const double calls = base::MedianSeconds(50, [&] {
            for (Component* component : components) component->Update();
        });
        extra = (frame - calls) * 1000;
    }
    base::Goal(state, extra, 1);
}
// One iteration is enough, because the body takes medians of 50 runs itself.
BENCHMARK(UpdatesCostLittleMoreThanTheirCalls)->Iterations(1);

// Counts the allocations per frame while nothing changes, with components that update, render, play
// sounds and wait.
void AQuietFrameAllocatesNothing(benchmark::State& state) {
    Application application({.Output = ApplicationSettings::Outputs::None});
    Shader shader("Shader", "#pragma pass Forward LightMode=UniversalForward");
    Material material(shader);
    const auto cube = Mesh::Cube();
    Node::Create("camera").AddComponent<Camera>();
    AudioClip clip(SoundData{48000, 1, std::vector<float>(100)});
    for (int i = 0; i < 100; ++i) {
        Node& node = Node::Create("node");
        node.SetPosition({0, 0, 10});
        // The delay is far longer than the benchmark, so each node keeps a call waiting
        // throughout.
        node.AddComponent<Counter>().Invoke([] {}, 1000);
        auto& renderer = node.AddComponent<MeshRenderer>();
        renderer.Mesh = *cube;
        renderer.SharedMaterials = {material};
        auto& source = node.AddComponent<AudioSource>();
        source.Clip = clip;
        source.Loop = true;
    }
    DelayedCall(1000, [] {});
    // Lets the components start and buffers grow to their lasting size.
    application.Run(5);
    constexpr int Frames = 20;
    for (auto _ : state) {
        allocations = 0;
        application.Run(Frames);
    }
    const double each = static_cast<double>(allocations) / Frames;
    // Without this check, a frame that draws nothing could reach the goal of zero.
    if (application.Graphics().TakeCounters().Draws == 0)
        state.SkipWithError("no draw calls were made");
    base::Goal(state, each, 0);
}
BENCHMARK(AQuietFrameAllocatesNothing)->Iterations(1);

}  // namespace
}  // namespace engine

// Counts all allocations of the program.
void* operator new(size_t size) {
    // Must not allocate with `new` itself, which would recurse without end.
    ++engine::allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
// Matches the `malloc` in `operator new`.
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
