#pragma once

#include <map>
#include <set>

#include "engine/assets/AssetHandle.h"
#include "engine/audio/AudioEngine.h"
#include "engine/core/Component.h"
#include "engine/sound/AudioEvent.h"
#include "engine/sound/AudioMixer.h"

namespace engine {

/// The parameters of one node's sounds. Added to a node when it gets its first parameter or plays
/// its first event.
class AudioComponent final : public Component {
public:
    OBJECT_FIELDS(AudioComponent, Component)

    std::map<std::string, float, std::less<>> Params;
};

/// Plays the events of all loaded banks with a fixed number of voices. An event that finds no free
/// voice isn't played. Exists as long as there is an enabled `AudioInitializer`. Main thread only.
class AudioManager {
public:
    explicit AudioManager(const AudioSettings* settings);
    AudioManager(const AudioManager&) = delete;
    ~AudioManager();

    /// Returns null if there is none.
    static AudioManager* Instance();

    // These work as in `AudioEngine`.
    void PlayAudioEvent(std::string_view path, Node* node);
    void StopAudioEvent(std::string_view path, Node* node, OnStopBehaviour behaviour);
    void SetParameterByName(std::string_view name, float value, bool ignoreSeekSpeed, Node* node);

    /// A bank stays loaded until it has been unloaded as often as loaded.
    void LoadAudioBank(const std::string& address);
    void UnloadAudioBank(const std::string& address);
    bool IsLoadingBanks() const;

    /// Returns the paths of all playing events, in the order of their voices.
    std::vector<std::string> PlayingEvents() const;

    /// Call this once per frame.
    void Update(float delta);

private:
    struct Voice {
        std::shared_ptr<AudioMixer::Voice> Sound;
        std::shared_ptr<const AudioEvent> Event;  // null while the voice is free
        Ref<AudioComponent> Owner;
        Vector3 Place;
        float Level = 1, LevelPerSecond = 0;  // for fades
        float Pitch = 1;
        bool IsLeaving = false;
        bool IsNew = false;  // started since the last update
    };
    struct Bank {
        AssetHandle<AudioBank> Handle;
        int Loads = 0;
    };
    struct Waiting {
        std::string Path;
        Ref<Node> For;
    };
    struct Parameter {
        std::string Name;
        float Value, Wanted, Speed;
    };
    struct Sounding {
        float Volume = 1, Pitch = 1, LowPass = 0, Width = 1;

        void Apply(AudioCurveTarget target, float value);
    };

    void OnBankDone(const std::string& address);
    void AddEvents(const AudioBank& bank);
    /// Plays the events that have waited for their banks, unless a bank is still being loaded.
    void PlayWaiting();
    void Start(Voice& voice, std::shared_ptr<const AudioEvent> event, AudioComponent* owner);
    void Stop(Voice& voice);
    void Free(Voice& voice);
    /// Updates the volume, pitch and position of a voice. While the voice plays, the caller has to
    /// hold the mixer's lock.
    void Follow(Voice& voice);
    Sounding SoundingOf(const Voice& voice) const;
    float ValueOf(std::string_view parameter, const AudioComponent* owner) const;

    std::vector<AudioSettings::Bus> _buses;
    std::vector<Parameter> _parameters;
    std::vector<Voice> _voices;
    std::map<std::string, Bank> _banks;
    std::map<std::string, std::shared_ptr<const AudioEvent>, std::less<>> _events;
    std::vector<Waiting> _waiting;
    std::set<std::string, std::less<>> _unknown;  // names that have been logged already
};

}  // namespace engine
