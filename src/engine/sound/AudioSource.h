#pragma once

#include <memory>
#include <span>

#include "engine/core/Component.h"
#include "engine/sound/AudioMixer.h"

namespace engine {

/// Plays a clip. Without a clip, it plays endless silence, which the filters on its node can fill.
class AudioSource final : public Component {
public:
    Ref<AudioClip> Clip;
    float Volume = 1;
    float Pitch = 1;
    bool Loop = false;
    bool PlayOnStart = true;  ///< also whenever it is enabled again
    OBJECT_FIELDS(AudioSource, Component, Clip, Volume, Pitch, Loop, PlayOnStart)

    /// Plays the clip from the beginning.
    void Play();
    void Stop();
    bool IsPlaying() const;

    void OnEnable() override;
    void OnStart() override;
    void Update() override;
    void OnDisable() override { Stop(); }

private:
    std::shared_ptr<AudioMixer::Voice> _voice;
    bool _hasStarted = false;
};

/// Processes the sound of all sources on its node.
class AudioFilter : public Component {
public:
    /// Changes interleaved samples in place. Runs on the sound device's thread, and must neither
    /// allocate memory nor block.
    virtual void Process(std::span<float> samples, int channels) = 0;

    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace engine
