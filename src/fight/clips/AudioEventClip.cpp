/*
 * Starts the sound once per graph start, at the bound node or, without a binding, at the
 * character, and passes the clip's stop behavior on when it pauses.
 */
#include "fight/clips/AudioEventClip.h"

namespace fight {

void AudioEventClip::OnBehaviourPlay() {
    if (AudioEvent.empty() || std::exchange(_hasPlayed, true)) return;
    _source = BindingId.empty() ? Run().Character.Get() : Run().Bindings.Find(BindingId);
    engine::AudioEngine::PlayAudioEvent(AudioEvent, _source.Get());
}

void AudioEventClip::OnBehaviourPause() {
    if (AudioEvent.empty() || _source.IsLost()) return;
    engine::AudioEngine::StopAudioEvent(AudioEvent, _source.Get(), OnStopBehaviour);
}

}  // namespace fight
