/*
 * Mixes all voices into blocks of interleaved samples. `Render` splits the output into pieces, and
 * `RenderBlock` adds the voices to each: events first if there is a tail, then the others,
 * directly or through the filters of their node. The overall volume and a limiter come last.
 * Public methods that touch the voices, filters, tail or volume take the same lock, so they wait
 * while a block is being rendered.
 */
#include "engine/sound/AudioMixer.h"

#include <algorithm>
#include <cmath>

#include "base/Exception.h"
#include "engine/sound/AudioSource.h"

namespace engine {
namespace {

// Keeps the step finite: an infinite pitch would make the position infinite, and `fmod` would turn
// that into NaN.
constexpr float MaxPitch = 100;

AudioMixer* current = nullptr;

}  // namespace

AudioMixer::AudioMixer() { current = this; }
AudioMixer::~AudioMixer() { current = nullptr; }

AudioMixer& AudioMixer::Current() {
    if (!current) throw base::InvalidOperationError("The audio mixer isn't running");
    return *current;
}

void AudioMixer::Add(std::shared_ptr<Voice> voice) {
    const auto lock = Lock();
    _voices.push_back(std::move(voice));
}

void AudioMixer::Remove(const std::shared_ptr<Voice>& voice) {
    const auto lock = Lock();
    // Only asks the voice to leave. The next `Play` glides from its last volume to 0 and then
    // marks it as ended, which avoids a click.
    voice->IsLeaving = true;
    voice->Volume = 0;
    // A voice that hasn't been heard yet needn't fade out.
    if (voice->LastVolumes[0] < 0) voice->Ended = true;
    // Also erases voices from earlier calls that have faded out by now. Rendering erases nothing,
    // but skips voices that have ended.
    std::erase_if(_voices, [](const auto& each) { return each->IsLeaving && each->Ended; });
}

void AudioMixer::AddFilter(AudioFilter& filter) {
    const auto lock = Lock();
    // Only the address is kept, so a filter has to be removed before it is destroyed. Filters of
    // the same node run in the order in which they were added.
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
        // `RenderFiltered` needs as much scratch space as the piece is long, so longer requests
        // are split.
        const size_t count = std::min(block.size(), BlockSamples);
        RenderBlock(block.first(count));
        block = block.subspan(count);
    }
}

void AudioMixer::SetTail(AudioTail* tail) {
    const auto lock = Lock();
    _tail = tail;
}

void AudioMixer::RenderBlock(std::span<float> block) {
    ++_block;
    std::fill(block.begin(), block.end(), 0.f);
    // Comes first because the tail processes the whole block, which should hold nothing but events
    // at that time. Without a tail, the loop below plays events like other voices.
    if (_tail) RenderEvents(block);
    for (const auto& voice : _voices) {
        // `RenderFiltered` plays all voices of a node at once. The block's number marks them as
        // done, or the node's next voice would start the same work again.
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
    // Spreads a change of volume over the block to avoid a click. From 0 to 1 in four samples, the
    // factors are 0, 0.25, 0.5 and 0.75, and the next block starts at 1.
    const float glide = (_volume - _lastVolume) / static_cast<float>(block.size());
    for (size_t i = 0; i < block.size(); ++i) {
        block[i] *= _lastVolume + glide * static_cast<float>(i);
    }
    _lastVolume = _volume;
    Limit(block);
}

void AudioMixer::Limit(std::span<float> block) {
    constexpr float Recovery = 1 / (0.1f * Rate);
    constexpr float Ceiling = 0.82f;  // leaves room for the wave to rise higher between two samples
    for (size_t i = 0; i + 1 < block.size(); i += Channels) {
        const float peak = std::max(std::abs(block[i]), std::abs(block[i + 1]));
        // Drops at once for a loud frame, but recovers slowly: a peak of 1.64 halves the factor,
        // and after 0.1 s the gap of 0.5 has shrunk to about 0.18. Both channels share the factor,
        // which preserves their balance.
        _limit = std::min(_limit + (1 - _limit) * Recovery, peak > Ceiling ? Ceiling / peak : 1);
        // The recovery only approaches 1. This ends it, so that quiet sounds pass unchanged again.
        if (_limit > 0.9999f) _limit = 1;
        for (size_t c = 0; c < Channels; ++c) {
            block[i + c] = std::clamp(block[i + c] * _limit, -Ceiling, Ceiling);
        }
    }
}

void AudioMixer::RenderEvents(std::span<float> block) {
    for (const auto& voice : _voices) {
        if (voice->IsEvent && !voice->Ended) Play(*voice, block);
    }
    _tail->ProcessEvents(block, Channels);
}

void AudioMixer::RenderFiltered(const Node* source, std::span<float> block) {
    // A separate buffer keeps the filters from changing what other nodes have already added to the
    // block.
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

// Resamples up to `count` frames into `_channels` and returns how many it wrote, which is fewer
// only if the voice has ended. With a step of 0.5, every second frame is the mean of two
// neighbours.
size_t AudioMixer::Read(Voice& voice, size_t count) {
    const SoundData& sound = *voice.Sound;
    const size_t frames = sound.Frames();
    // A pitch that is negative or NaN counts as 0, which holds the voice at its position.
    const double pitch = voice.Pitch > 0 ? std::min(voice.Pitch, MaxPitch) : 0;
    const double step = pitch * sound.Rate / Rate;
    const auto channels = static_cast<size_t>(sound.Channels);
    for (size_t i = 0; i < count; ++i) {
        if (voice.Position >= static_cast<double>(frames)) {
            // An empty sound ends even if it loops, since there is nothing to wrap around to.
            if (!voice.Loop || frames == 0) {
                voice.Ended = true;
                return i;
            }
            // A step can be longer than the whole sound, so subtracting the length once may not
            // suffice: with 3 frames, 7.5 becomes 1.5.
            voice.Position = std::fmod(voice.Position, static_cast<double>(frames));
        }
        const auto at = static_cast<size_t>(voice.Position);
        const auto between = static_cast<float>(voice.Position - static_cast<double>(at));
        // After the last frame, a loop blends into its first one without a gap, while other sounds
        // hold the last.
        const size_t next = at + 1 < frames ? at + 1 : voice.Loop ? 0 : at;
        for (size_t c = 0; c < channels; ++c) {
            const float a = sound.At(at * channels + c);
            const float b = sound.At(next * channels + c);
            _channels[c][i] = a + (b - a) * between;
        }
        voice.Position += step;
    }
    return count;
}

void AudioMixer::Play(Voice& voice, std::span<float> block) {
    voice.LastBlock = _block;
    // Set in advance, but this block is still played, with the volume gliding to 0.
    if (voice.IsLeaving) voice.Ended = true;  // after this block
    if (!voice.Sound) return;
    const size_t length = block.size() / Channels;
    const size_t count = Read(voice, length);
    const bool isStereo = voice.Sound->Channels > 1;
    for (size_t i = 0; isStereo && voice.Width != 1 && i < count; ++i) {
        // Scales the difference between the channels and keeps their mean: with a width of 0.5,
        // 0.8 and 0.2 become 0.65 and 0.35.
        const float middle = (_channels[0][i] + _channels[1][i]) / 2;
        const float side = (_channels[0][i] - _channels[1][i]) / 2 * voice.Width;
        _channels[0][i] = middle + side;
        _channels[1][i] = middle - side;
    }
    if (voice.LowPass > 0) {
        // A mono sound is filtered once, since both outputs read its only channel.
        for (size_t c = 0; c < (isStereo ? Channels : 1); ++c) {
            voice.Filters[c].Tune(voice.LowPass, 0.7f, Rate);
            voice.Filters[c].Run(_channels[c], count, StateFilter::Low);
        }
    }
    for (size_t c = 0; c < Channels; ++c) {
        // Panning only weakens the far side: at 0.5, left gets 0.5 and right stays at 1.
        const float side = std::min(1.f, c == 0 ? 1 - voice.Pan : 1 + voice.Pan);
        const float target = voice.Volume * side;
        // A negative volume marks a voice that hasn't been heard yet. It starts at its full
        // volume, so the attack of the sound isn't softened.
        float volume = voice.LastVolumes[c] < 0 ? target : voice.LastVolumes[c];
        const float glide = (target - volume) / static_cast<float>(length);
        voice.LastVolumes[c] = target;
        const float* const samples = _channels[isStereo ? c : 0];
        for (size_t i = 0; i < count; ++i) {
            block[i * Channels + c] += samples[i] * volume;
            volume += glide;
        }
    }
}

}  // namespace engine
