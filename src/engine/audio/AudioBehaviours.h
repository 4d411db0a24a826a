#pragma once

#include "engine/audio/AudioManager.h"
#include "engine/core/Node.h"

namespace engine {

/// Gives the program its sounds for as long as it is enabled. It stands in the first scene and
/// outlives all others; a second one goes at once.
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

/// Where the player's ears are: where the main camera is. The one enabled first counts.
class AudioListener final : public Component {
public:
    OBJECT_FIELDS(AudioListener, Component)

    /// -1 for what is heard from the left, 1 from the right.
    static float PanOf(Vector3 place);

    void OnEnable() override;
    void LateUpdate() override;
    void OnDisable() override;
};

/// What happens to a node.
enum class AudioBankEvent { None, ObjectStart, ObjectDestroy, ObjectEnable, ObjectDisable };
ENUM_NAMES(AudioBankEvent, None, ObjectStart, ObjectDestroy, ObjectEnable, ObjectDisable)

/// Has banks loaded while its scene needs them.
class AudioBankLoader final : public Component {
public:
    std::vector<std::string> Banks;  ///< addresses
    bool LoadOnAwake = true;
    AudioBankEvent LoadEvent = AudioBankEvent::None;  ///< where that is off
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

/// Plays an event for its node while it is enabled.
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
