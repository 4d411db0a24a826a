/*
 * Connects the nodes of a scene with the audio system. The first `AudioInitializer` owns the
 * `AudioManager` and updates it in each frame, the listener provides the panning, and the other
 * components turn events of their nodes into bank loads and sounds. The manager exists only while
 * its initializer is enabled, so the bank loader checks for null.
 */
#include "engine/audio/AudioBehaviours.h"

#include <algorithm>

#include "engine/core/World.h"
#include "engine/graphics/Camera.h"

namespace engine {
namespace {

AudioInitializer* initializer = nullptr;
std::vector<AudioListener*> listeners;

}  // namespace

AudioInitializer* AudioInitializer::Instance() { return initializer; }

void AudioInitializer::Init() { World::Current().KeepAcrossLoads(SceneNode()); }

void AudioInitializer::OnCreate() {
    if (initializer) return Destroy(SceneNode());
    initializer = this;
    Init();
}

void AudioInitializer::OnEnable() {
    // A second manager would replace the current instance, so a duplicate doesn't create one.
    if (initializer == this) _manager = std::make_unique<AudioManager>(Settings.Get());
}

void AudioInitializer::LateUpdate() {
    if (_manager) _manager->Update(Time().unscaledDelta);
}

void AudioInitializer::OnDestroy() {
    if (initializer == this) initializer = nullptr;
}

float AudioListener::PanOf(Vector3 place) {
    if (listeners.empty()) return 0;
    const Node& ears = listeners.front()->SceneNode();
    const Vector3 way = place - ears.Position();
    const float distance = way.Length();
    // This is the cosine of the angle to the right: a sound 3 to the right and 4 ahead gets 3 / 5
    // = 0.6. A sound at the listener's own place is centred, which avoids a division by zero.
    return distance > 0 ? Dot(way, ears.Right()) / distance : 0;
}

void AudioListener::OnEnable() { listeners.push_back(this); }
void AudioListener::OnDisable() { std::erase(listeners, this); }

void AudioListener::LateUpdate() {
    if (const Camera* const camera = Camera::Main()) {
        SceneNode().SetPosition(camera->SceneNode().Position());
    }
}

void AudioBankLoader::Load() {
    AudioManager* const manager = AudioManager::Instance();
    if (!manager) return;
    for (const std::string& bank : Banks) manager->LoadAudioBank(bank);
}

void AudioBankLoader::Unload() {
    AudioManager* const manager = AudioManager::Instance();
    if (!manager) return;
    for (const std::string& bank : Banks) manager->UnloadAudioBank(bank);
}

void AudioBankLoader::OnCreate() {
    if (LoadOnAwake) Load();
}

void AudioBankLoader::Handle(AudioBankEvent event) {
    // With `LoadOnAwake`, `OnCreate` has loaded the banks. Loading them again would raise their
    // counts, and one unload would no longer be enough.
    if (!LoadOnAwake && event == LoadEvent) Load();
    if (event == UnloadEvent) Unload();
}

void AudioEventPlayer::OnEnable() {
    if (!PlayOnStart || std::exchange(_isPlaying, true)) return;
    PlayAudioEvent(LinkedAudioEvent);
}

void AudioEventPlayer::OnDisable() {
    if (!std::exchange(_isPlaying, false)) return;
    AudioEngine::StopAudioEvent(LinkedAudioEvent, &SceneNode());
}

}  // namespace engine
