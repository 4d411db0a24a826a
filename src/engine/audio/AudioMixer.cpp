#include "engine/audio/AudioMixer.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/AudioSource.h"

namespace engine {

void AudioMixer::Add(std::shared_ptr<Voice> voice) {
    const auto lock = Lock();
    _voices.push_back(std::move(voice));
}

void AudioMixer::Remove(const std::shared_ptr<Voice>& voice) {
    const auto lock = Lock();
    std::erase(_voices, voice);
}

void AudioMixer::AddFilter(AudioFilter& filter) {
    const auto lock = Lock();
    _filters.push_back(&filter);
}

void AudioMixer::RemoveFilter(AudioFilter& filter) {
    const auto lock = Lock();
    std::erase(_filters, &filter);
}

void AudioMixer::SetVolume(float volume) {
    const auto lock = Lock();
    _volume = volume;
}

void AudioMixer::Render(std::span<float> block) {
    const auto lock = Lock();
    while (!block.empty()) {
        const size_t count = std::min(block.size(), BlockSamples);
        RenderBlock(block.first(count));
        block = block.subspan(count);
    }
}

void AudioMixer::RenderBlock(std::span<float> block) {
    std::fill(block.begin(), block.end(), 0.f);
    const std::span<float> scratch(_scratch, block.size());
    for (const auto& voice : _voices) {
        if (voice->Ended) continue;
        std::fill(scratch.begin(), scratch.end(), 0.f);
        Play(*voice, scratch);
        for (AudioFilter* filter : _filters) {
            if (&filter->SceneNode() == voice->Source) filter->Process(scratch, Channels);
        }
        for (size_t i = 0; i < block.size(); ++i) block[i] += scratch[i];
    }
    for (float& sample : block) sample = std::clamp(sample * _volume, -1.f, 1.f);
}

void AudioMixer::Play(Voice& voice, std::span<float> block) {
    if (!voice.Sound) return;
    const SoundData& sound = *voice.Sound;
    const size_t frames = sound.Frames();
    const double step = static_cast<double>(voice.Pitch) * sound.Rate / Rate;
    const size_t count = block.size() / Channels;
    float volume = voice.LastVolume < 0 ? voice.Volume : voice.LastVolume;
    const float glide = (voice.Volume - volume) / static_cast<float>(count);
    voice.LastVolume = voice.Volume;

    for (size_t i = 0; i < count; ++i) {
        if (voice.Position >= static_cast<double>(frames)) {
            if (!voice.Loop || frames == 0) {
                voice.Ended = true;
                return;
            }
            voice.Position = std::fmod(voice.Position, static_cast<double>(frames));
        }
        const auto at = static_cast<size_t>(voice.Position);
        const auto between = static_cast<float>(voice.Position - static_cast<double>(at));
        const size_t next = at + 1 < frames ? at + 1 : voice.Loop ? 0 : at;
        for (size_t c = 0; c < Channels; ++c) {
            const size_t channel = sound.Channels == 1 ? 0 : c;
            const float a = sound.Samples[at * static_cast<size_t>(sound.Channels) + channel];
            const float b = sound.Samples[next * static_cast<size_t>(sound.Channels) + channel];
            block[i * Channels + c] = (a + (b - a) * between) * volume;
        }
        volume += glide;
        voice.Position += step;
    }
}

}  // namespace engine
