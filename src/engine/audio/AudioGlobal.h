#pragma once

#include <optional>
#include <string>

#include "engine/core/Component.h"

namespace engine {

/// Applies the player's volumes, and the speed of time in a fight, to all sounds. There is one
/// instance, which outlives all scenes.
class AudioGlobal final : public Component {
public:
    /// How strongly a fight's slow motion affects the sound, from 0 to 1.
    float SlowdownMultiplier = 1;
    std::string AudioSlowmoEvent;  ///< plays during slow motion
    OBJECT_FIELDS(AudioGlobal, Component, SlowdownMultiplier, AudioSlowmoEvent)

    /// Null before the first scene.
    static AudioGlobal* Instance();

    // Volumes from 0 to 100, which are 0 while the player has muted the sound. Once a changed
    // volume has settled, a click lets the player hear it. The initial values cause no click.
    void SetSFXVolume(float volume);
    void SetMusicVolume(float volume);
    float SFXVolume() const { return _sfxVolume.value_or(1); }  ///< 0 to 1
    float MusicVolume() const { return _musicVolume.value_or(1); }

    /// Has to be called in each frame by everything that moves slowly. The slowest speed applies.
    void SetAudioPlaybackSpeed(float speed);

    void OnCreate() override;
    void LateUpdate() override;
    void OnDestroy() override;

private:
    void SetVolume(std::optional<float>& volume, const char* parameter, float value);

    std::optional<float> _sfxVolume, _musicVolume;
    float _playbackSpeed = 1;
    std::optional<float> _reportedSpeed;  // lowest speed of this frame so far
    std::optional<float> _clicksIn;       // seconds until the click
};

}  // namespace engine
