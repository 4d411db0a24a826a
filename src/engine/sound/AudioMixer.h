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

/// Stands where all events have come together, before they join what sources play.
class AudioTail {
public:
    virtual ~AudioTail() = default;
    /// As `AudioFilter::Process`.
    virtual void ProcessEvents(std::span<float> samples, int channels) = 0;
};

/// Brings all that sounds together, in stereo. The main thread starts and stops voices; `Render`
/// runs on the sound device's thread, or on the main thread where there is no device. It allocates
/// nothing. There is one at a time, made by the application or by a test before its world.
class AudioMixer {
public:
    AudioMixer();
    AudioMixer(const AudioMixer&) = delete;
    ~AudioMixer();

    /// Throws `InvalidOperationError` when there is none.
    static AudioMixer& Current();

    static constexpr int Rate = 48000;
    static constexpr int Channels = 2;

    /// Something that sounds, or a silence for a filter to fill. Its numbers change under `Lock`.
    struct Voice {
        std::shared_ptr<const SoundData> Sound;
        const Node* Source = nullptr;  ///< whose filters it passes through
        float Volume = 1;
        float Pitch = 1;    ///< stands still at 0 and at what is no pitch
        float Pan = 0;      ///< -1 left, 1 right
        float Width = 1;    ///< of what is stereo; below 0 its sides have changed places
        float LowPass = 0;  ///< in hertz; 0 lets all through
        bool Loop = false;
        bool IsEvent = false;  ///< goes through the events' tail
        bool Ended = false;
        bool IsLeaving = false;  ///< fades out over one more block
        double Position = 0;     ///< in the sound's frames

        /// The volumes of the block before, left and right; they glide over a block.
        float LastVolumes[Channels] = {-1, -1};
        std::uint64_t LastBlock = 0;
        StateFilter Filters[Channels];
    };

    void Add(std::shared_ptr<Voice> voice);
    /// Takes a voice away, which fades out within some milliseconds.
    void Remove(const std::shared_ptr<Voice>& voice);
    void AddFilter(AudioFilter& filter);
    /// Takes a filter away. Once this returns it isn't called any more.
    void RemoveFilter(AudioFilter& filter);
    std::unique_lock<std::mutex> Lock() { return std::unique_lock(_mutex); }

    /// Null for none.
    void SetTail(AudioTail* tail);

    void SetVolume(float volume);

    /// Fills the block, whatever it held.
    void Render(std::span<float> block);

private:
    static constexpr size_t BlockSamples = 1024;

    void RenderBlock(std::span<float> block);
    void RenderEvents(std::span<float> block);
    // All voices of a node with filters pass them together.
    void RenderFiltered(const Node* source, std::span<float> block);
    // Adds to what the block holds.
    void Play(Voice& voice, std::span<float> block);
    // Fills `_channels` with the voice's next samples; returns how many there still are.
    size_t Read(Voice& voice, size_t count);
    // Keeps the peaks a decibel below the loudest there is. What is quieter passes unchanged.
    void Limit(std::span<float> block);

    std::mutex _mutex;
    std::vector<std::shared_ptr<Voice>> _voices;
    std::vector<AudioFilter*> _filters;
    float _volume = 1;
    float _lastVolume = 1;  // of the block before
    std::uint64_t _block = 0;
    AudioTail* _tail = nullptr;
    float _limit = 1;
    float _scratch[BlockSamples];
    float _channels[Channels][BlockSamples / Channels];
};

}  // namespace engine
