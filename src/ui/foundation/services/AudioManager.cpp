/*
 * Plays clips by name, as short sounds, as music or as a sequence of tracks. OnCreate keeps the
 * first instance across scene loads and fills `_audio`, where Find looks up entries for Play and
 * PlayMusic. Sounds take their sources from a pool and give them back at the end, whereas all
 * music shares MusicSource. A sequence advances through a routine that waits for the track to end
 * and then calls PlayNextInSequence again.
 */
#include "ui/foundation/services/AudioManager.h"

#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"

namespace ui {

namespace {

AudioManager* instance = nullptr;
constexpr const char *SFXVolumeKey = "sfx_volume", *MusicVolumeKey = "music_volume";

// The entry must have at least one clip, which Find ensures.
engine::AudioClip* AnyOf(const Audio& audio) {
    return audio.Clips[engine::Random::Range(0, static_cast<int>(audio.Clips.size()))].Get();
}

}  // namespace

AudioManager* AudioManager::Instance() { return instance; }

void AudioManager::OnCreate() {
    if (instance) return engine::Destroy(SceneNode());
    instance = this;
    engine::World::Current().KeepAcrossLoads(SceneNode());
    for (Audio& audio : AudioClips) {
        for (auto& clip : audio.Clips) {  // copied, since the scene's clips are destroyed with it
            if (clip)
                clip = *_clips.emplace_back(std::make_unique<engine::AudioClip>(clip->Data()));
        }
        // Without null entries, AnyOf can't pick one. A list that ends up empty is reported by
        // Find.
        std::erase_if(audio.Clips, [](const auto& clip) { return !clip; });
        // Points into `AudioClips`, so that vector must not grow or shrink afterwards. Of two
        // entries with the same name, the first stays.
        _audio.emplace(audio.Name, &audio);
    }
    UpdateTimelineVolume();
    MarbolenTween::SetAudioForTweens(this);
}

void AudioManager::OnDestroy() {
    // A surplus instance, which OnCreate destroys, must not stop the music or unregister the real
    // one.
    if (instance != this) return;
    StopMusic();
    MarbolenTween::SetAudioForTweens(nullptr);
    instance = nullptr;
}

float AudioManager::GetMusicVolume(float max) {
    // An entry volume of 0.5 with a stored setting of 0.4 gives 0.2. Without a setting it stays
    // 0.5.
    return max * engine::Preferences::GetFloat(MusicVolumeKey, 1);
}

float AudioManager::GetSFXVolume(float max) {
    return max * engine::Preferences::GetFloat(SFXVolumeKey, 1);
}

void AudioManager::UpdateTimelineVolume() {
    if (TimelineSource && engine::Preferences::HasKey(SFXVolumeKey)) {
        TimelineSource->Volume = GetSFXVolume(1);
    }
}

void AudioManager::UpdateMusicVolume() {
    const auto playing = _audio.find(_currentMusic);
    if (MusicSource && playing != _audio.end()) {
        // Starts from the volume of the entry, not of the source, so repeated calls don't scale it
        // twice.
        MusicSource->Volume = GetMusicVolume(playing->second->Volume);
    }
}

const Audio* AudioManager::Find(const std::string& name, const char* end) const {
    const auto known = _audio.find(name);
    if (known == _audio.end()) {
        engine::Log::Error("AudioManager does not contain an entry for " + name);
        return nullptr;
    }
    if (known->second->Clips.empty()) {
        engine::Log::Error("No audio clips registered for " + name + end);
        return nullptr;
    }
    return known->second;
}

void AudioManager::Play(const std::string& name, std::function<void()> ended) {
    if (!SFXEnabled) return;
    const Audio* audio = Find(name, " entry.");
    if (!audio) return;
    engine::AudioSource* source;
    // Sources are added only when none is idle, so sounds can overlap without cutting each other
    // off.
    if (_idleSources.empty()) {
        source = &SceneNode().AddComponent<engine::AudioSource>();
        source->PlayOnStart = false;
    } else {
        source = _idleSources.front();
        _idleSources.pop_front();
    }
    source->Clip = AnyOf(*audio);
    source->Volume = GetSFXVolume(audio->Volume);
    source->Play();
    StartRoutine(WaitForEnd(*source, [this, source, ended = std::move(ended)] {
        // Returned before `ended` runs, so that a sound started there can already use this source.
        _idleSources.push_back(source);
        if (ended) ended();
    }));
}

// The parameters are taken by value, as the coroutine outlives the call that starts it.
engine::Routine AudioManager::WaitForEnd(engine::Ref<engine::AudioSource> source,
                                         std::function<void()> ended) {
    co_yield engine::Until{[source] { return !source || !source->IsPlaying(); }};
    ended();
}

void AudioManager::PlayMusic(const std::string& name, bool loop) {
    if (!MusicEnabled) return;
    if (!MusicSource) return engine::Log::Error("MusicSource not set up on AudioManager!");
    const Audio* audio = Find(name, "");
    if (!audio) return;
    MusicSource->Clip = AnyOf(*audio);
    MusicSource->Volume = GetMusicVolume(audio->Volume);
    MusicSource->Loop = loop;
    MusicSource->Play();
    _currentMusic = name;
}

void AudioManager::PlayMusicSequence(std::vector<std::string> names, bool loopLastEntry) {
    if (!MusicEnabled) return;
    if (!MusicSource) return engine::Log::Error("MusicSource not set up on AudioManager!");
    if (names.empty()) return;
    StopRoutine(_sequenceRoutine);  // of the previous sequence
    _sequence = std::move(names);
    _sequenceIndex = 0;
    _loopLastInSequence = loopLastEntry;
    PlayNextInSequence();
}

void AudioManager::PlayNextInSequence() {
    if (_sequenceIndex >= _sequence.size()) return;
    const std::string name = _sequence[_sequenceIndex++];
    // With A and B and looping, A plays once and a routine waits for its end. Then the index
    // reaches 2, so B loops and nothing waits.
    const bool rests = _loopLastInSequence && _sequenceIndex == _sequence.size();
    PlayMusic(name, rests);
    if (rests) return;
    _sequenceRoutine = StartRoutine(WaitForEnd(MusicSource, [this] { PlayNextInSequence(); }));
}

void AudioManager::StopMusic() {
    // The routine must go first, since it would take the stopped source for the end of a track and
    // start the next.
    StopRoutine(_sequenceRoutine);
    if (MusicSource) MusicSource->Stop();
}

}  // namespace ui
