#include "base/Bench.h"
#include "engine/graphics/PlainPictureTesting.h"
#include "fight/session/FightTesting.h"

namespace fight {
namespace {

int allocations = 0;

/// Returns the value below which the given share of the values lies.
double Quantile(double share, std::vector<double> values) {
    const auto found =
        values.begin() + static_cast<std::ptrdiff_t>(share * static_cast<double>(values.size()));
    std::nth_element(values.begin(), found, values.end());
    return *found;
}

double Median(const std::vector<double>& values) { return Quantile(0.5, values); }

/// Measures the frames of a fight at 1280 by 720.
struct Measurement {
    std::vector<double> Frames;  // seconds
    std::vector<double> Plain;   // the same for a plain picture, measured alternately
    // Time and allocations until the frame is drawn.
    std::vector<double> Before;
    std::vector<double> Allocations;

    static const Measurement& Get() {
        static const Measurement fight;
        return fight;
    }

private:
    Measurement() {
        using Clock = std::chrono::steady_clock;
        const auto since = [](Clock::time_point start) {
            return std::chrono::duration<double>(Clock::now() - start).count();
        };
        // Use the settings of devices without a GPU.
        render::MxRenderingConfig::Instance.desiredScreenWorkload = {
            .enabled = true, .msaa = 1, .shaderLod = 0.5f, .staticRenderScale = 1};
        FightScreen screen({.Output = FightScreen::Outputs::Offscreen});
        screen.Renderer.LoadResources();
        FightScreen::AddArena();
        FightScreen::AddCamera();
        screen.Begin();
        Clock::time_point begin;
        screen.Application.World().Loop.InsertBefore(engine::FrameLoop::Render,
                                                     {"Measuring",
                                                      [&] {
                                                          Before.push_back(since(begin));
                                                          Allocations.push_back(allocations);
                                                      },
                                                      {}});
        engine::PlainPicture plain;
        for (int frame = 0; frame < 600; ++frame) {
            begin = Clock::now();
            allocations = 0;
            screen.Step();
            screen.Application.ReadScreen();  // waits until it is drawn
            Frames.push_back(since(begin));
            Plain.push_back(base::MedianSeconds(1, [&] { plain.Draw(); }));
        }
        render::MxRenderingConfig::Instance = {};
    }
};

void AFrameOfAFightAgainstAPlainPicture(benchmark::State& state) {
    for (auto _ : state) Measurement::Get();
    state.counters["ms"] = Median(Measurement::Get().Frames) * 1000;
    base::Goal(state, Median(Measurement::Get().Frames) / Median(Measurement::Get().Plain), 3);
}
BENCHMARK(AFrameOfAFightAgainstAPlainPicture)->Iterations(1);

// The part of a frame's time that passes before it can be drawn.
void AFightIsMostlyDrawing(benchmark::State& state) {
    for (auto _ : state) Measurement::Get();
    base::Goal(state, Median(Measurement::Get().Before) / Median(Measurement::Get().Frames), 0.1);
}
BENCHMARK(AFightIsMostlyDrawing)->Iterations(1);

// Hits, new effects and the like allocate memory, but there are none in a third of the frames.
void AQuietFrameOfAFightAllocatesNothing(benchmark::State& state) {
    for (auto _ : state) Measurement::Get();
    base::Goal(state, Quantile(0.25, Measurement::Get().Allocations), 0);
}
BENCHMARK(AQuietFrameOfAFightAllocatesNothing)->Iterations(1);

}  // namespace
}  // namespace fight

// Counts the allocations of the whole program.
void* operator new(size_t size) {
    ++fight::allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
