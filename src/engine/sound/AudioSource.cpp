/*
 * Ties a mixer voice to a component: each `Play` makes a fresh voice, `Update` copies the public
 * fields into it under the mixer's lock, and `Stop` gives it up.
 */
#include "engine/sound/AudioSource.h"

#include "engine/core/Node.h"

namespace engine {

void AudioSource::Play() {
    Stop();
    _voice = std::make_shared<AudioMixer::Voice>();
    _voice->Sound = Clip ? Clip->Data() : nullptr;
    _voice->Source = &SceneNode();
    _voice->Volume = Volume;
    _voice->Pitch = Pitch;
    _voice->Loop = Loop;
    AudioMixer::Current().Add(_voice);
}

void AudioSource::Stop() {
    if (_voice) AudioMixer::Current().Remove(_voice);
    _voice = nullptr;
}

bool AudioSource::IsPlaying() const {
    if (!_voice) return false;
    const auto lock = AudioMixer::Current().Lock();
    return !_voice->Ended;
}

void AudioSource::OnEnable() {
    // The first enabling leaves playing to `OnStart`.
    if (PlayOnStart && _hasStarted) Play();
}

void AudioSource::OnStart() {
    _hasStarted = true;
    // Keeps a voice that `Play` started earlier.
    if (PlayOnStart && !_voice) Play();
}

void AudioSource::Update() {
    if (!_voice) return;
    // `IsPlaying` takes and releases the lock, which isn't recursive, so this precedes the locking
    // below.
    if (!IsPlaying()) return Stop();
    const auto lock = AudioMixer::Current().Lock();
    _voice->Volume = Volume;
    _voice->Pitch = Pitch;
    _voice->Loop = Loop;
}

void AudioFilter::OnEnable() { AudioMixer::Current().AddFilter(*this); }
void AudioFilter::OnDisable() { AudioMixer::Current().RemoveFilter(*this); }

}  // namespace engine
