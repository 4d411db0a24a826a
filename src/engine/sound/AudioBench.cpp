#include "base/Bench.h"
#include "engine/math/Math.h"
#include "engine/sound/AudioMixer.h"

namespace engine {
namespace {

// Fifty voices that are filtered and glide: the share of the time that they sound.
void FiftyVoicesAreMixedInTime(benchmark::State& state) {
    AudioMixer mixer;
    std::vector<float> noise(88200);
    for (float& sample : noise) sample = Random::Range(-0.02f, 0.02f);
    const auto sound = std::make_shared<const SoundData>(44100, 2, noise);
    std::vector<std::shared_ptr<AudioMixer::Voice>> voices;
    for (int i = 0; i < 50; ++i) {
        voices.push_back(std::make_shared<AudioMixer::Voice>());
        voices.back()->Sound = sound;
        voices.back()->Loop = voices.back()->IsEvent = true;
        voices.back()->Pitch = 0.9f + 0.01f * static_cast<float>(i);
        mixer.Add(voices.back());
    }
    constexpr int Frames = 512;
    std::vector<float> block(Frames * AudioMixer::Channels);
    float cutoff = 500;
    double seconds = 0;
    for (auto _ : state) {
        seconds = base::MedianSeconds(200, [&] {
            cutoff = cutoff > 8000 ? 500 : cutoff * 1.01f;
            for (const auto& voice : voices) {
                voice->LowPass = cutoff;
                voice->Pan = cutoff / 10'000;
            }
            mixer.Render(block);
        });
    }
    base::Goal(state, seconds / (static_cast<double>(Frames) / AudioMixer::Rate), 0.05);
}
BENCHMARK(FiftyVoicesAreMixedInTime)->Iterations(1);

}  // namespace
}  // namespace engine
