#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <span>
#include <vector>

#include "engine/sound/AudioClip.h"
#include "engine/sound/Effects.h"

namespace engine {

class AudioFilter;
class Node;

/// Processes the mix of all events before the sound of the sources is added.
class AudioTail {
public:
    virtual ~AudioTail() = default;
    /// Has the same constraints as `AudioFilter::Process`.
    virtual void ProcessEvents(std::span<float> samples, int channels) = 0;
};

/// Mixes all sounds in stereo. The main thread starts and stops voices. `Render` runs on the sound
/// device's thread, or on the main thread if there is no device, and allocates no memory. The
/// application, or a test, creates the mixer before the world; there can be only one.
class AudioMixer {
public:
    AudioMixer();
    AudioMixer(const AudioMixer&) = delete;
    ~AudioMixer();

    /// Throws `InvalidOperationError` if there is no mixer.
    static AudioMixer& Current();

    static constexpr int Rate = 48000;
    static constexpr int Channels = 2;

    /// A sound that is playing, or silence for a filter to fill. Once the voice has been added, its
    /// fields may only be changed while holding `Lock`.
    struct Voice {
        std::shared_ptr<const SoundData> Sound;
        const Node* Source = nullptr;  ///< the node whose filters it passes through
        float Volume = 1;
        float Pitch = 1;    ///< 0 and invalid values pause the voice
        float Pan = 0;      ///< -1 left, 1 right
        float Width = 1;    ///< of stereo sounds; below 0, left and right are swapped
        float LowPass = 0;  ///< cutoff frequency in hertz; 0 turns the filter off
        bool Loop = false;
        bool IsEvent = false;  ///< processed by the `AudioTail`
        bool Ended = false;
        bool IsLeaving = false;  ///< fades out over one more block
        double Position = 0;     ///< in frames of the sound

        /// The left and right volume of the previous block. Volumes change gradually over a block.
        float LastVolumes[Channels] = {-1, -1};
        std::uint64_t LastBlock = 0;
        StateFilter Filters[Channels];
    };

    void Add(std::shared_ptr<Voice> voice);
    /// Removes a voice, which fades out within some milliseconds.
    void Remove(const std::shared_ptr<Voice>& voice);
    void AddFilter(AudioFilter& filter);
    /// Removes a filter, which isn't called any more after this returns.
    void RemoveFilter(AudioFilter& filter);
    std::unique_lock<std::mutex> Lock() { return std::unique_lock(_mutex); }

    /// Passing null removes the tail.
    void SetTail(AudioTail* tail);

    void SetVolume(float volume);

    /// Overwrites the block with the next samples.
    void Render(std::span<float> block);

private:
    static constexpr size_t BlockSamples = 1024;

    void RenderBlock(std::span<float> block);
    void RenderEvents(std::span<float> block);
    // Mixes all voices of a node, passes the result through the node's filters, and adds it to the
    // block.
    void RenderFiltered(const Node* source, std::span<float> block);
    // Adds the voice's next samples to the block.
    void Play(Voice& voice, std::span<float> block);
    // Fills `_channels` with the voice's next samples, and returns how many there were.
    size_t Read(Voice& voice, size_t count);
    // Keeps peaks a decibel below the maximum level. Quieter sounds pass unchanged.
    void Limit(std::span<float> block);

    std::mutex _mutex;
    std::vector<std::shared_ptr<Voice>> _voices;
    std::vector<AudioFilter*> _filters;
    float _volume = 1;
    float _lastVolume = 1;  // of the previous block
    std::uint64_t _block = 0;
    AudioTail* _tail = nullptr;
    float _limit = 1;
    float _scratch[BlockSamples];
    float _channels[Channels][BlockSamples / Channels];
};

}  // namespace engine
