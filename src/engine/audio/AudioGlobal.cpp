/*
 * Turns the player's volumes and the speeds reported by the game into audio parameters and events.
 * A volume is passed on at once, while its click and the speed wait for `LateUpdate`. That method
 * takes the lowest speed of the frame and clears it, so slow motion ends in the first frame in
 * which nobody reports it.
 */
#include "engine/audio/AudioGlobal.h"

#include <algorithm>

#include "engine/audio/AudioEngine.h"
#include "engine/core/World.h"

namespace engine {
namespace {

AudioGlobal* instance = nullptr;

}  // namespace

AudioGlobal* AudioGlobal::Instance() { return instance; }

void AudioGlobal::OnCreate() {
    if (instance) return Destroy(SceneNode());
    instance = this;
    World::Current().KeepAcrossLoads(SceneNode());
}

void AudioGlobal::OnDestroy() {
    if (instance == this) instance = nullptr;
}

void AudioGlobal::SetSFXVolume(float volume) { SetVolume(_sfxVolume, "SFXVolume", volume); }
void AudioGlobal::SetMusicVolume(float volume) { SetVolume(_musicVolume, "MusicVolume", volume); }

void AudioGlobal::SetVolume(std::optional<float>& volume, const char* parameter, float value) {
    value = Clamp01(value * 0.01f);
    const std::optional<float> before = std::exchange(volume, value);
    // Setting the same volume again neither plays a click nor postpones one.
    if (before == value) return;
    AudioEngine::SetParameterByName(parameter, value, true);
    constexpr float Rest = 0.15f;  // while a slider is dragged, its value changes more often
    if (before) _clicksIn = Rest;
}

void AudioGlobal::SetAudioPlaybackSpeed(float speed) {
    // Without an earlier report the limit is 1, so a speed above 1 counts as 1.
    _reportedSpeed = std::min(speed, _reportedSpeed.value_or(1));
}

void AudioGlobal::LateUpdate() {
    if (_clicksIn && (*_clicksIn -= Time().unscaledDelta) <= 0) {
        _clicksIn.reset();
        AudioEngine::PlayAudioEvent("event:/Sfx/_UI/Home/UI_Settings_Click");
    }
    const float speed = std::exchange(_reportedSpeed, {}).value_or(1);
    const float before = std::exchange(_playbackSpeed, speed);
    if (speed == before) return;
    // The sound starts only on the way from normal to slow. A change from 0.5 to 0.25 just sets
    // the parameter below.
    if (speed < 1 && before >= 1 && !AudioSlowmoEvent.empty()) {
        AudioEngine::PlayAudioEvent(AudioSlowmoEvent, &SceneNode());
    } else if (speed >= 1 && !AudioSlowmoEvent.empty()) {
        AudioEngine::StopAudioEvent(AudioSlowmoEvent, &SceneNode());
    }
    // The multiplier weakens the effect: a speed of 0.5 with a multiplier of 0.5 gives 1 - 0.5 *
    // 0.5 = 0.75.
    AudioEngine::SetParameterByName("PlaybackSpeed", 1 + (speed - 1) * Clamp01(SlowdownMultiplier));
}

}  // namespace engine
