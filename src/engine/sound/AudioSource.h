#pragma once

#include <memory>
#include <span>

#include "engine/core/Component.h"
#include "engine/sound/AudioMixer.h"

namespace engine {

/// Plays a clip. Without one it plays silence for ever, which the filters on its node may fill.
class AudioSource final : public Component {
public:
    Ref<AudioClip> Clip;
    float Volume = 1;
    float Pitch = 1;
    bool Loop = false;
    bool PlayOnStart = true;  ///< and whenever it is enabled again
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

/// Works on what the sources of its node play.
class AudioFilter : public Component {
public:
    /// Changes samples in place, those of all channels side by side. Runs on the sound device's
    /// thread and must neither allocate nor wait.
    virtual void Process(std::span<float> samples, int channels) = 0;

    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace engine
