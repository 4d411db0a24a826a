/*
 * Captures the event mix of a block in `ProcessEvents` and adds it to the node's own samples in
 * `Process`, with `_count` telling the second call how many samples are waiting.
 */
#include "engine/sound/AudioOutputBridge.h"

#include <algorithm>

namespace engine {

void SonvexToNorvuAudioBridge::OnEnable() {
    constexpr size_t LongestBlock = 8192;
    // Comes before `SetTail`, so the buffer is ready when the first block arrives.
    _captured.resize(LongestBlock);
    AudioFilter::OnEnable();
    AudioMixer::Current().SetTail(this);
}

void SonvexToNorvuAudioBridge::OnDisable() {
    AudioMixer::Current().SetTail(nullptr);
    AudioFilter::OnDisable();
}

void SonvexToNorvuAudioBridge::ProcessEvents(std::span<float> samples, int) {
    _count = std::min(samples.size(), _captured.size());
    std::copy_n(samples.begin(), _count, _captured.begin());
    if (MuteSonvexDeviceOutput) std::fill(samples.begin(), samples.end(), 0.f);
}

void SonvexToNorvuAudioBridge::Process(std::span<float> samples, int) {
    // Taking the count resets it, so no capture is added twice.
    const size_t count = std::min(std::exchange(_count, 0), samples.size());
    for (size_t i = 0; i < count; ++i) samples[i] += _captured[i];
}

void StereoSwitcherAudioFilter::Process(std::span<float> samples, int channels) {
    if (!StereoSwitch || channels < 2) return;
    const auto step = static_cast<size_t>(channels);
    for (size_t i = 0; i + 1 < samples.size(); i += step) std::swap(samples[i], samples[i + 1]);
}

}  // namespace engine
