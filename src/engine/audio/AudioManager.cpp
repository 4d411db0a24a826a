/*
 * Plays the events of loaded banks with a fixed number of voices. `PlayAudioEvent` looks up the
 * event, and `Start` gives it a free voice and hands that to the mixer; while banks are loading,
 * unknown events are queued for `PlayWaiting`. In each frame `Update` moves parameters and fades,
 * and `Follow` passes on what `SoundingOf` computes from the event, its bus and the other voices.
 * A voice ends through `Stop`, which may fade it out first, and `Free`. A voice without an event
 * is free.
 */
#include "engine/audio/AudioManager.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/AddressableManager.h"
#include "engine/audio/AudioBehaviours.h"
#include "engine/core/Node.h"
#include "engine/device/Log.h"

namespace engine {
namespace {

AudioManager* instance = nullptr;

}  // namespace

// Interpolates linearly between the points, which have to be sorted by x, and keeps the outer
// values beyond them. Without points it returns a value that changes nothing: 0 for a low pass,
// otherwise 1.
float AudioCurve::At(float parameter) const {
    if (Points.empty()) return To == AudioCurveTarget::LowPass ? 0 : 1;
    const auto next = std::ranges::find_if(Points, [&](Vector2 p) { return p.x > parameter; });
    if (next == Points.begin()) return next->y;
    if (next == Points.end()) return Points.back().y;
    const Vector2 before = *std::prev(next);
    // With the points (0, 1) and (1, -1), a parameter of 0.25 gives 0.5. `next` lies beyond the
    // parameter and `before` doesn't, so the divisor is positive.
    return Lerp(before.y, next->y, (parameter - before.x) / (next->x - before.x));
}

AudioManager* AudioManager::Instance() { return instance; }

AudioManager::AudioManager(const AudioSettings* settings) {
    const AudioSettings defaults;
    if (!settings) settings = &defaults;
    _buses = settings->Buses;
    for (const auto& [name, value, speed] : settings->Parameters) {
        _parameters.push_back({name, value, value, speed});
    }
    // The number of voices stays fixed from here on. A negative setting counts as 0, and then
    // nothing plays.
    _voices.resize(static_cast<size_t>(std::max(settings->MaxVoices, 0)));
    for (Voice& voice : _voices) voice.Sound = std::make_shared<AudioMixer::Voice>();
    instance = this;
}

AudioManager::~AudioManager() {
    for (Voice& voice : _voices) {
        if (voice.Event) AudioMixer::Current().Remove(voice.Sound);
    }
    for (const auto& [address, bank] : _banks) bank.Handle.Release();
    instance = nullptr;
}

void AudioManager::PlayAudioEvent(std::string_view path, Node* node) {
    if (path.empty()) {
        return Log::Error("AudioEngine: Tried playing an audio event with an empty name.");
    }
    const auto event = _events.find(path);
    if (event == _events.end()) {
        // The event may be in a bank that hasn't arrived yet, so it counts as missing only when no
        // bank is loading.
        if (IsLoadingBanks()) {
            _waiting.push_back({std::string(path), node});
        } else if (_unknown.emplace(path).second) {
            Log::Error("PlayAudioEvent: there is no event " + std::string(path));
        }
        return;
    }
    // A screen that opens sets all its switches at once. Playing the same sound for each of them
    // would only make it louder.
    const bool hasJustBegun = std::ranges::any_of(_voices, [&](const Voice& voice) {
        return voice.IsNew && voice.Event == event->second && !voice.Owner;
    });
    if (!node && event->second->IsOneShot() && hasJustBegun) return;
    const auto free =
        std::ranges::find_if(_voices, [](const Voice& voice) { return !voice.Event; });
    // When all voices are in use, the new event is dropped and the others play on.
    if (free == _voices.end()) return;
    Start(*free, event->second, node ? &node->GetOrAddComponent<AudioComponent>() : nullptr);
}

void AudioManager::Start(Voice& voice, std::shared_ptr<const AudioEvent> event,
                         AudioComponent* owner) {
    // This has already been logged when the bank was loaded.
    if (event->Sounds.empty() && !event->IsSnapshot()) return;
    voice.Event = std::move(event);
    voice.Owner = owner;
    voice.IsLeaving = false;
    voice.IsNew = true;
    // Loops and other events that don't end by themselves rise from silence: a fade of 0.1 seconds
    // raises the level by 10 per second. One-shot events start at full level, and their fade
    // matters only at the end.
    const bool swells = !voice.Event->IsOneShot() && voice.Event->Fade > 0;
    voice.Level = swells ? 0 : 1;
    voice.LevelPerSecond = swells ? 1 / voice.Event->Fade : 0;

    const auto& sounds = voice.Event->Sounds;
    // Starting from a fresh object clears what the voice's last sound has left behind, such as
    // `Ended`.
    AudioMixer::Voice fresh;
    fresh.IsEvent = true;
    fresh.Loop = voice.Event->Loop;
    if (!sounds.empty()) {
        fresh.Sound =
            sounds[static_cast<size_t>(Random::Range(0, static_cast<int>(sounds.size())))];
    }
    *voice.Sound = std::move(fresh);
    // A one-shot sound keeps its initial pitch, even if the next one gets another.
    voice.Pitch = SoundingOf(voice).Pitch;
    // The mixer gets the voice only after its volume, pitch and pan have been set, so that it
    // doesn't begin with default values.
    Follow(voice);
    AudioMixer::Current().Add(voice.Sound);
}

void AudioManager::StopAudioEvent(std::string_view path, Node* node, OnStopBehaviour behaviour) {
    const auto event = _events.find(path);
    const bool plays = behaviour == OnStopBehaviour::KeepPlaying && event != _events.end() &&
                       event->second->IsOneShot();
    if (plays) return;
    // Events that still wait for a bank have to be stopped too, or they would start once it has
    // loaded.
    std::erase_if(_waiting, [&](const Waiting& waiting) {
        return waiting.Path == path && (!node || waiting.For == node);
    });
    const AudioComponent* const owner = node ? node->GetComponent<AudioComponent>() : nullptr;
    // A node gets its `AudioComponent` with its first event, so without one no voice belongs to
    // it. Going on would compare with a null owner and stop the sounds that play for no node.
    if (node && !owner) return;
    for (Voice& voice : _voices) {
        const bool isMeant = !node || voice.Owner == owner;
        if (voice.Event && voice.Event->Path == path && isMeant) Stop(voice);
    }
}

// Needs a voice with an event. Without a fade the voice is freed at once, so a caller that goes on
// using it has to check its event again. Otherwise the level falls from where it is: a sound that
// has swelled to only 0.5 is gone after half the fade.
void AudioManager::Stop(Voice& voice) {
    if (voice.Event->Fade <= 0) return Free(voice);
    voice.IsLeaving = true;
    voice.LevelPerSecond = -1 / voice.Event->Fade;
}

void AudioManager::Free(Voice& voice) {
    AudioMixer::Current().Remove(voice.Sound);
    // The mixer keeps the sound until it has faded out, so the voice needs a new one.
    if (voice.Sound.use_count() > 1) voice.Sound = std::make_shared<AudioMixer::Voice>();
    voice.Event = nullptr;
    voice.Owner = nullptr;
}

void AudioManager::SetParameterByName(std::string_view name, float value, bool ignoreSeekSpeed,
                                      Node* node) {
    if (node) {
        // Values of a node apply at once, and their names aren't checked against the settings.
        auto& params = node->GetOrAddComponent<AudioComponent>().Params;
        const auto known = params.find(name);
        if (known == params.end()) {
            params.emplace(name, value);
        } else {
            known->second = value;
        }
        return;
    }
    const auto known = std::ranges::find(_parameters, name, &Parameter::Name);
    if (known == _parameters.end()) {
        if (_unknown.emplace(name).second) {
            Log::Error("SetParameterByName: there is no parameter " + std::string(name));
        }
        return;
    }
    known->Wanted = value;
    // Otherwise `Update` moves the value towards the wanted one, at the parameter's speed per
    // second.
    if (ignoreSeekSpeed || known->Speed <= 0) known->Value = value;
}

void AudioManager::LoadAudioBank(const std::string& address) {
    Bank& bank = _banks[address];
    // Further loads only raise the count, and `UnloadAudioBank` has to be called as often before
    // the bank goes.
    if (++bank.Loads > 1) return;
    bank.Handle = AddressableManager::Instance().LoadAssetAsync<AudioBank>(
        address, [this, address](AudioBank*) { OnBankDone(address); });
}

void AudioManager::OnBankDone(const std::string& address) {
    if (const AudioBank* const bank = _banks[address].Handle.Result()) {
        AddEvents(*bank);
    } else {
        Log::Error("The sound bank " + address + " can't be loaded");
    }
    // A failed bank has to release the queue too, or its events would wait forever instead of
    // being reported as missing.
    PlayWaiting();
}

void AudioManager::AddEvents(const AudioBank& bank) {
    for (const AudioEvent& event : bank.Events) {
        // If several banks contain the same path, the one added last wins. Voices that are playing
        // keep their old event, which they own together with this map.
        _events.insert_or_assign(event.Path, std::make_shared<const AudioEvent>(event));
    }
}

void AudioManager::PlayWaiting() {
    // Any of the banks may contain a waiting event, so the queue stays until all of them are done.
    if (IsLoadingBanks()) return;
    for (const Waiting& waiting : std::exchange(_waiting, {})) {
        const auto event = _events.find(waiting.Path);
        // An unknown event counts as well, so that `PlayAudioEvent` gets to log it.
        const bool endsByItself = event == _events.end() || event->second->IsOneShot();
        // A loop whose node is gone could never be stopped.
        if (endsByItself || !waiting.For.IsLost()) PlayAudioEvent(waiting.Path, waiting.For.Get());
    }
}

void AudioManager::UnloadAudioBank(const std::string& address) {
    const auto bank = _banks.find(address);
    if (bank == _banks.end() || --bank->second.Loads > 0) return;
    // Erasing the entry destroys its handle, and the bank's events are still needed below. The
    // entry has to go first, or the loop over the remaining banks would add these events again.
    const AssetHandle<AudioBank> handle = bank->second.Handle;
    _banks.erase(bank);
    if (const AudioBank* const gone = handle.Result()) {
        for (const AudioEvent& event : gone->Events) _events.erase(event.Path);
    }
    handle.Release();
    // Other banks may contain some of the same events, such as the music of an arena.
    for (const auto& [other, there] : _banks) {
        if (const AudioBank* const events = there.Handle.Result()) AddEvents(*events);
    }
    // Fade out the music of a scene that has ended. Short sounds may play to their end.
    for (Voice& voice : _voices) {
        if (!voice.Event || voice.IsLeaving || voice.Event->Fade <= 0) continue;
        // Compares paths, because the loop above may have replaced the event with a new object of
        // the same path.
        if (!_events.contains(voice.Event->Path)) Stop(voice);
    }
    // This may have been the last bank that was still loading, and then no callback would start
    // the waiting events.
    PlayWaiting();
}

bool AudioManager::IsLoadingBanks() const {
    return std::ranges::any_of(_banks, [](const auto& bank) { return !bank.second.Handle.Done(); });
}

// Lists the paths in the order of the voices, once for each voice, including those that are fading
// out.
std::vector<std::string> AudioManager::PlayingEvents() const {
    std::vector<std::string> paths;
    for (const Voice& voice : _voices) {
        if (voice.Event) paths.push_back(voice.Event->Path);
    }
    return paths;
}

void AudioManager::Update(float delta) {
    // Parameters move first, so that the voices follow the values of this frame.
    for (Parameter& parameter : _parameters) {
        parameter.Value = MoveTowards(parameter.Value, parameter.Wanted, parameter.Speed * delta);
    }
    for (Voice& voice : _voices) {
        // From now on the same event may start again; within one frame it is played only once.
        voice.IsNew = false;
        if (!voice.Event) continue;
        const bool isLost = voice.Owner.IsLost();
        // A loop whose node is gone is stopped here. Without a fade that frees the voice, so the
        // next line checks the event again.
        if (isLost && !voice.IsLeaving && !voice.Event->IsOneShot()) Stop(voice);
        if (!voice.Event) continue;
        // With a fade of 0.1 seconds, a frame of 0.02 seconds changes the level by 0.2.
        voice.Level = Clamp01(voice.Level + voice.LevelPerSecond * delta);
        bool isOver = voice.IsLeaving && voice.Level <= 0;
        if (!isOver) {
            // The mixer has this voice already, so its fields are read and written under the
            // mixer's lock.
            const auto lock = AudioMixer::Current().Lock();
            isOver = voice.Sound->Ended;
            Follow(voice);
        }
        // The event's effects on buses fade out after its sound has ended.
        const bool fades = !voice.Event->Buses.empty() && voice.Event->Fade > 0;
        // The sound has ended, but its level still controls the buses. The voice therefore stays
        // taken while the level falls, and is freed when that reaches 0.
        if (isOver && fades && !voice.IsLeaving) Stop(voice);
        if (isOver && (!fades || voice.Level <= 0)) Free(voice);
    }
}

// The caller holds the mixer's lock, unless the mixer doesn't have the voice yet, as in `Start`.
void AudioManager::Follow(Voice& voice) {
    const Sounding sounding = SoundingOf(voice);
    voice.Sound->Volume = sounding.Volume * voice.Level;
    voice.Sound->Pitch = voice.Event->IsOneShot() ? voice.Pitch : sounding.Pitch;
    voice.Sound->LowPass = sounding.LowPass;
    voice.Sound->Width = sounding.Width;
    if (!voice.Event->IsPlaced) return;
    // Once the owner is gone, the sound stays at its last place.
    if (voice.Owner) voice.Place = voice.Owner->SceneNode().Position();
    voice.Sound->Pan = AudioListener::PanOf(voice.Place);
}

// Volume, pitch and width are factors that multiply. Of several low passes the lowest applies, and
// 0 stands for none: 5000 followed by 800 gives 800, and a later 0 changes nothing.
void AudioManager::Sounding::Apply(AudioCurveTarget target, float value) {
    switch (target) {
        case AudioCurveTarget::Volume:
            Volume *= value;
            break;
        case AudioCurveTarget::Pitch:
            Pitch *= value;
            break;
        case AudioCurveTarget::LowPass:
            if (value > 0) LowPass = LowPass > 0 ? std::min(LowPass, value) : value;
            break;
        case AudioCurveTarget::Width:
            Width *= value;
    }
}

// Combines the event's own values and curves with those of its bus, then with the changes that
// playing events make to that bus. The voice's own level isn't included; `Follow` multiplies by
// it.
AudioManager::Sounding AudioManager::SoundingOf(const Voice& voice) const {
    const AudioEvent& event = *voice.Event;
    Sounding sounding{event.Volume, event.Pitch};
    const auto follow = [&](const std::vector<AudioCurve>& curves) {
        for (const AudioCurve& curve : curves) {
            sounding.Apply(curve.To, curve.At(ValueOf(curve.Parameter, voice.Owner.Get())));
        }
    };
    follow(event.Curves);
    const auto bus = std::ranges::find(_buses, event.Bus, &AudioSettings::Bus::Name);
    if (bus == _buses.end()) return sounding;
    sounding.Volume *= bus->Volume;
    follow(bus->Curves);
    for (const Voice& other : _voices) {
        if (!other.Event) continue;
        for (const AudioBusChange& change : other.Event->Buses) {
            if (change.Bus != event.Bus) continue;
            // The change grows with the level of the event that causes it: a volume of 0 at level
            // 0.25 leaves 0.75.
            sounding.Apply(AudioCurveTarget::Volume, Lerp(1.f, change.Volume, other.Level));
            if (change.LowPass <= 0) continue;
            constexpr float Open = 20'000;
            // Moves in equal ratios instead of equal steps: for a low pass of 200, level 0 gives
            // 20000, level 0.5 gives 2000 and level 1 gives 200.
            sounding.Apply(AudioCurveTarget::LowPass,
                           Open * std::pow(change.LowPass / Open, other.Level));
        }
    }
    return sounding;
}

// A value set for the owner hides the global one. A parameter that is found in neither place
// counts as 0.
float AudioManager::ValueOf(std::string_view parameter, const AudioComponent* owner) const {
    if (owner) {
        const auto local = owner->Params.find(parameter);
        if (local != owner->Params.end()) return local->second;
    }
    const auto global = std::ranges::find(_parameters, parameter, &Parameter::Name);
    return global == _parameters.end() ? 0 : global->Value;
}

}  // namespace engine
