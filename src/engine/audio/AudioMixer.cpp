/*
 * Mixes the playing voices into interleaved blocks of samples. `Render` takes the lock once and
 * cuts its output into pieces of at most `BlockSamples`. In each piece, the voices of a node with
 * filters are mixed and filtered together before they join the others, and the master volume comes
 * last. Volume changes glide over one piece, so a removed voice fades out before it ends.
 */
#include "engine/audio/AudioMixer.h"

#include <algorithm>
#include <cmath>

#include "base/Exception.h"
#include "engine/audio/AudioSource.h"

namespace engine {
namespace {

constexpr float MaxPitch = 100;

AudioMixer* current = nullptr;

}  // namespace

AudioMixer::AudioMixer() { current = this; }
AudioMixer::~AudioMixer() { current = nullptr; }

AudioMixer& AudioMixer::Current() {
    if (!current) throw base::InvalidOperationError("There is no audio mixer");
    return *current;
}

void AudioMixer::Add(std::shared_ptr<Voice> voice) {
    const auto lock = Lock();
    _voices.push_back(std::move(voice));
}

// A voice that is still sounding stays in the list for one more block, in which `Play` glides it
// to zero and ends it. A later call then erases it.
void AudioMixer::Remove(const std::shared_ptr<Voice>& voice) {
    const auto lock = Lock();
    voice->IsLeaving = true;
    voice->Volume = 0;
    if (voice->LastVolume < 0) voice->Ended = true;  // nobody has heard it yet
    std::erase_if(_voices, [](const auto& each) { return each->IsLeaving && each->Ended; });
}

// The mixer keeps only the pointer, so a filter has to be removed before it is destroyed.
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
    ++_block;
    std::fill(block.begin(), block.end(), 0.f);
    for (const auto& voice : _voices) {
        // `RenderFiltered` plays all voices of a node at once. Those further down the list then
        // carry this block's number and must not be mixed again.
        if (voice->Ended || voice->LastBlock == _block) continue;
        const bool isFiltered = std::any_of(
            _filters.begin(), _filters.end(),
            [&](const AudioFilter* filter) { return &filter->SceneNode() == voice->Source; });
        if (isFiltered) {
            RenderFiltered(voice->Source, block);
        } else {
            Play(*voice, block);
        }
    }
    // For a change from 0 to 1 over 4 samples, the factors are 0, 0.25, 0.5 and 0.75. The next
    // block starts at 1, so there is no audible step.
    const float glide = (_volume - _lastVolume) / static_cast<float>(block.size());
    for (size_t i = 0; i < block.size(); ++i) {
        const float volume = _lastVolume + glide * static_cast<float>(i);
        block[i] = std::clamp(block[i] * volume, -1.f, 1.f);
    }
    _lastVolume = _volume;
}

void AudioMixer::RenderFiltered(const Node* source, std::span<float> block) {
    const std::span<float> scratch(_scratch, block.size());
    std::fill(scratch.begin(), scratch.end(), 0.f);
    for (const auto& voice : _voices) {
        if (voice->Source == source && !voice->Ended) Play(*voice, scratch);
    }
    for (AudioFilter* filter : _filters) {
        if (&filter->SceneNode() == source) filter->Process(scratch, Channels);
    }
    for (size_t i = 0; i < block.size(); ++i) block[i] += scratch[i];
}

void AudioMixer::Play(Voice& voice, std::span<float> block) const {
    voice.LastBlock = _block;
    if (voice.IsLeaving) voice.Ended = true;  // with this block
    if (!voice.Sound) return;
    const SoundData& sound = *voice.Sound;
    const size_t frames = sound.Frames();
    // A pitch of zero or less holds the position still, so it never runs backwards out of the
    // samples.
    const double pitch = voice.Pitch > 0 ? std::min(voice.Pitch, MaxPitch) : 0;
    const double step = pitch * sound.Rate / Rate;
    const size_t count = block.size() / Channels;
    // A negative `LastVolume` marks a voice's first block, which starts at the voice's volume
    // instead of fading in.
    float volume = voice.LastVolume < 0 ? voice.Volume : voice.LastVolume;
    const float glide = (voice.Volume - volume) / static_cast<float>(count);
    voice.LastVolume = voice.Volume;

    for (size_t i = 0; i < count; ++i) {
        if (voice.Position >= static_cast<double>(frames)) {
            // An empty sound ends even if it loops, since `fmod` by zero would give NaN.
            if (!voice.Loop || frames == 0) {
                voice.Ended = true;
                return;
            }
            // Keeps the overshoot: with 100 frames, position 250.5 becomes 50.5.
            voice.Position = std::fmod(voice.Position, static_cast<double>(frames));
        }
        const auto at = static_cast<size_t>(voice.Position);
        const auto between = static_cast<float>(voice.Position - static_cast<double>(at));
        // The last frame blends into the first one in a loop, and into itself otherwise.
        const size_t next = at + 1 < frames ? at + 1 : voice.Loop ? 0 : at;
        for (size_t c = 0; c < Channels; ++c) {
            const size_t channel = sound.Channels == 1 ? 0 : c;
            const float a = sound.Samples[at * static_cast<size_t>(sound.Channels) + channel];
            const float b = sound.Samples[next * static_cast<size_t>(sound.Channels) + channel];
            block[i * Channels + c] += (a + (b - a) * between) * volume;
        }
        volume += glide;
        voice.Position += step;
    }
}

}  // namespace engine
