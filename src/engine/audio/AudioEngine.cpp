/*
 * Forwards the global audio functions to the current `AudioManager`, or to the `AudioInitializer`
 * for `InitAudioInitializer`. The instance is looked up in each call instead of being kept,
 * because it comes and goes with its component; a call without one is dropped and not made up for
 * later.
 */
#include "engine/audio/AudioEngine.h"

#include "engine/audio/AudioBehaviours.h"

namespace engine {

void AudioEngine::PlayAudioEvent(std::string_view path, Node* node) {
    if (auto* const manager = AudioManager::Instance()) manager->PlayAudioEvent(path, node);
}

void AudioEngine::StopAudioEvent(std::string_view path, Node* node, OnStopBehaviour behaviour) {
    if (auto* const manager = AudioManager::Instance()) {
        manager->StopAudioEvent(path, node, behaviour);
    }
}

void AudioEngine::SetParameterByName(std::string_view name, float value, bool ignoreSeekSpeed,
                                     Node* node) {
    if (auto* const manager = AudioManager::Instance()) {
        manager->SetParameterByName(name, value, ignoreSeekSpeed, node);
    }
}

void AudioEngine::InitAudioInitializer() {
    if (auto* const initializer = AudioInitializer::Instance()) initializer->Init();
}

}  // namespace engine
