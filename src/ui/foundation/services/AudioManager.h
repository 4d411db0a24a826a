#pragma once

#include <deque>
#include <map>

#include "engine/sound/AudioSource.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

/// A named set of clips, one of which is chosen at random for each play.
struct Audio {
    std::string Name;
    std::vector<engine::Ref<engine::AudioClip>> Clips;
    float Volume = 1;
    FIELDS(Audio, Name, Clips, Volume)
};

/// Plays clips by the names under which a scene lists them. The game's scenes list none: its sounds
/// and its music are events from sound banks, which `engine::AudioManager` plays. There is one
/// instance, which outlives its scene.
class AudioManager final : public engine::Component, public IAudioForTweens {
public:
    static AudioManager* Instance();
    static inline bool MusicEnabled = true, SFXEnabled = true;

    std::vector<Audio> AudioClips;
    engine::Ref<engine::AudioSource> MusicSource, TimelineSource;
    OBJECT_FIELDS(AudioManager, Component, AudioClips, MusicSource, TimelineSource)

    void Play(const std::string& name, std::function<void()> ended = {});
    void PlaySoundForTween(const std::string& sound) override { Play(sound); }
    void PlayMusic(const std::string& name, bool loop = true);
    /// Plays the tracks one after the other.
    void PlayMusicSequence(std::vector<std::string> names, bool loopLastEntry = true);
    void StopMusic();

    void UpdateMusicVolume();
    void UpdateTimelineVolume();
    static float GetMusicVolume(float max);
    static float GetSFXVolume(float max);

    void OnCreate() override;
    void OnDestroy() override;

private:
    /// Returns the entry with that name, or null if it is missing or has no clips, which is logged.
    const Audio* Find(const std::string& name, const char* end) const;
    void PlayNextInSequence();
    engine::Routine WaitForEnd(engine::Ref<engine::AudioSource> source,
                               std::function<void()> ended);

    std::vector<std::unique_ptr<engine::AudioClip>> _clips;
    std::map<std::string, const Audio*> _audio;
    std::deque<engine::AudioSource*> _idleSources;
    std::vector<std::string> _sequence;
    size_t _sequenceIndex = 0;
    bool _loopLastInSequence = true;
    engine::RoutineId _sequenceRoutine = 0;
    std::string _currentMusic;
};

}  // namespace ui
