#pragma once

#include "engine/audio/AudioManager.h"
#include "engine/core/Node.h"

namespace engine {

/// Provides the `AudioManager` while it is enabled. It is part of the first scene and outlives all
/// scenes; further instances destroy themselves.
class AudioInitializer final : public Component {
public:
    Ref<AudioSettings> Settings;
    OBJECT_FIELDS(AudioInitializer, Component, Settings)

    static AudioInitializer* Instance();
    void Init();

    void OnCreate() override;
    void OnEnable() override;
    void LateUpdate() override;
    void OnDisable() override { _manager.reset(); }
    void OnDestroy() override;

private:
    std::unique_ptr<AudioManager> _manager;
};

/// The position from which the player hears sounds, which is that of the main camera. Only the
/// listener that was enabled first counts.
class AudioListener final : public Component {
public:
    OBJECT_FIELDS(AudioListener, Component)

    /// Returns where a sound at `place` is heard, from -1 (left) to 1 (right).
    static float PanOf(Vector3 place);

    void OnEnable() override;
    void LateUpdate() override;
    void OnDisable() override;
};

/// Events in the life of a node.
enum class AudioBankEvent { None, ObjectStart, ObjectDestroy, ObjectEnable, ObjectDisable };
ENUM_NAMES(AudioBankEvent, None, ObjectStart, ObjectDestroy, ObjectEnable, ObjectDisable)

/// Loads sound banks and keeps them loaded while its scene needs them.
class AudioBankLoader final : public Component {
public:
    std::vector<std::string> Banks;  ///< addresses
    bool LoadOnAwake = true;
    AudioBankEvent LoadEvent = AudioBankEvent::None;  ///< only if `LoadOnAwake` is off
    AudioBankEvent UnloadEvent = AudioBankEvent::ObjectDestroy;
    OBJECT_FIELDS(AudioBankLoader, Component, Banks, LoadOnAwake, LoadEvent, UnloadEvent)

    void Load();
    void Unload();

    void OnCreate() override;
    void OnStart() override { Handle(AudioBankEvent::ObjectStart); }
    void OnEnable() override { Handle(AudioBankEvent::ObjectEnable); }
    void OnDisable() override { Handle(AudioBankEvent::ObjectDisable); }
    void OnDestroy() override { Handle(AudioBankEvent::ObjectDestroy); }

private:
    void Handle(AudioBankEvent event);
};

/// Plays an event for its node while the component is enabled.
class AudioEventPlayer final : public Component {
public:
    std::string LinkedAudioEvent;
    bool PlayOnStart = false;
    OBJECT_FIELDS(AudioEventPlayer, Component, LinkedAudioEvent, PlayOnStart)

    void PlayAudioEvent(std::string_view path) { AudioEngine::PlayAudioEvent(path, &SceneNode()); }

    void OnEnable() override;
    void OnDisable() override;

private:
    bool _isPlaying = false;
};

}  // namespace engine
