/*
 * Times two functions against each other: one renders a block with fifty looping voices, the other
 * runs just the low-pass filters on as many samples. Both use the same noise and the same moving
 * cutoff. What differs is the work of reading, panning and mixing the voices.
 */
#include "base/Bench.h"
#include "engine/math/Math.h"
#include "engine/sound/AudioMixer.h"

namespace engine {
namespace {

// Compares fifty voices with filters and gliding volumes to the filters alone.
void FiftyVoicesAgainstTheirFilters(benchmark::State& state) {
    AudioMixer mixer;
    std::vector<float> noise(88200);
    for (float& sample : noise) sample = Random::Range(-0.02f, 0.02f);
    const auto sound = std::make_shared<const SoundData>(44100, 2, noise);
    std::vector<std::shared_ptr<AudioMixer::Voice>> voices;
    for (int i = 0; i < 50; ++i) {
        voices.push_back(std::make_shared<AudioMixer::Voice>());
        voices.back()->Sound = sound;
        voices.back()->Loop = voices.back()->IsEvent = true;
        // Pitches from 0.9 to 1.39 let the voices drift apart in the sound that they share.
        voices.back()->Pitch = 0.9f + 0.01f * static_cast<float>(i);
        mixer.Add(voices.back());
    }
    constexpr int Frames = 512;
    std::vector<float> block(Frames * AudioMixer::Channels);
    float cutoff = 500;
    std::vector<StateFilter> filters(voices.size() * AudioMixer::Channels);
    std::vector<float> samples(Frames);
    double times = 0;
    for (auto _ : state) {
        times = base::TimesOf(
            201,
            [&] {
                // Rises by 1 % per call from 500 to just over 8000, then starts again. The pan
                // follows from 0.05 to about 0.8, which keeps the left volume gliding.
                cutoff = cutoff > 8000 ? 500 : cutoff * 1.01f;
                for (const auto& voice : voices) {
                    voice->LowPass = cutoff;
                    voice->Pan = cutoff / 10'000;
                }
                mixer.Render(block);
            },
            [&] {
                for (StateFilter& filter : filters) {
                    // `Run` filters in place, so without a fresh copy each filter would get the
                    // output of the one before.
                    std::copy_n(noise.begin(), Frames, samples.begin());
                    filter.Tune(cutoff, 0.7f, AudioMixer::Rate);
                    filter.Run(samples.data(), Frames, StateFilter::Low);
                }
            });
    }
    base::Goal(state, times, 2.5);
}
BENCHMARK(FiftyVoicesAgainstTheirFilters)->Iterations(1);

}  // namespace
}  // namespace engine
