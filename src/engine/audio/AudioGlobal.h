#pragma once

#include <optional>
#include <string>

#include "engine/core/Component.h"

namespace engine {

/// The player's volumes, and how fast time goes in a fight, for all sounds. There is one, which
/// outlives all scenes.
class AudioGlobal final : public Component {
public:
    /// How much of a fight's slow motion is heard, 0 to 1.
    float SlowdownMultiplier = 1;
    std::string AudioSlowmoEvent;  ///< plays meanwhile
    OBJECT_FIELDS(AudioGlobal, Component, SlowdownMultiplier, AudioSlowmoEvent)

    /// Null before the first scene.
    static AudioGlobal* Instance();

    // 0 to 100; 0 while the player has muted all. It clicks once they stay, so that one hears them;
    // the values at the program's start don't.
    void SetSFXVolume(float volume);
    void SetMusicVolume(float volume);
    float SFXVolume() const { return _sfxVolume.value_or(1); }  ///< 0 to 1
    float MusicVolume() const { return _musicVolume.value_or(1); }

    /// Who moves slowly says so in each frame; the slowest counts.
    void SetAudioPlaybackSpeed(float speed);

    void OnCreate() override;
    void LateUpdate() override;
    void OnDestroy() override;

private:
    void SetVolume(std::optional<float>& volume, const char* parameter, float value);

    std::optional<float> _sfxVolume, _musicVolume;
    float _playbackSpeed = 1;
    std::optional<float> _reportedSpeed;  // in this frame
    std::optional<float> _clicksIn;       // seconds
};

}  // namespace engine
