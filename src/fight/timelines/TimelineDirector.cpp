#include "fight/timelines/TimelineDirector.h"

#include <algorithm>

#include "engine/device/Log.h"

namespace fight {

void TimelineDirector::OnCreate() {
    std::ranges::sort(VfxMarkers, {}, &VfxTimelineMarker::Time);
    for (const ShowTrack& track : Shows) {
        Show& show = _shows.emplace_back();
        show.Node = SceneNode().Find(track.Node);
        if (!show.Node) {
            engine::Log::Warning("The timeline " + Name() + " has no node " + track.Node);
            continue;
        }
        show.Samplers = show.Node->GetComponentsInChildren<IVFXSampler>(true);
        // Films are drawn now, not when they are to be seen.
        std::uint32_t seed = track.Seed;
        for (IVFXSampler* const sampler : show.Samplers) sampler->SetRandomSeed(seed++);
        show.Node->SetActive(false);
    }
    _clips.resize(Clips.size());
}

void TimelineDirector::SetBindings(const TimelineBindingTable& bindings, engine::Node* character) {
    for (size_t i = 0; i < Clips.size(); ++i) {
        _clips[i].Animator =
            bindings.FindComponent<engine::Animator>(Clips[i].BindingId, character);
    }
}

void TimelineDirector::Play() {
    _isPlaying = true;
    _isManual = _isInterrupted = false;
    // What lies before its begin has been.
    _nextMarker = 0;
    while (_nextMarker < VfxMarkers.size() && VfxMarkers[_nextMarker].Time < _time) ++_nextMarker;
}

void TimelineDirector::Stop() {
    _isPlaying = false;
    for (Show& show : _shows) {
        if (show.Time < 0) continue;
        show.Time = -1;
        for (IVFXSampler* const sampler : show.Samplers) sampler->Stop(true);
        if (show.Node) show.Node->SetActive(false);
    }
    for (Clip& clip : _clips) {
        if (clip.Id && clip.Animator) clip.Animator->RemoveClip(clip.Id);
        clip.Id = 0;
    }
}

void TimelineDirector::Advance(float seconds) {
    if (!_isPlaying || _isManual) return;
    _time += seconds * _speed;
    PassMarkers();
    if (!_isPlaying) return;  // a marker has stopped it
    if (_time >= Duration) {
        if (_wrapMode == TimelineWrapMode::None || _isInterrupted) {
            Stop();
            if (OnStopped) OnStopped();
            return;
        }
        if (_wrapMode == TimelineWrapMode::Loop && Duration > 0) {
            _time = engine::Repeat(_time, Duration);
            _nextMarker = 0;
            PassMarkers();
        }
    }
    if (_isPlaying) Evaluate();
}

void TimelineDirector::PassMarkers() {
    constexpr float TooLate = 1 / 3.f;
    while (_nextMarker < VfxMarkers.size() && VfxMarkers[_nextMarker].Time <= _time) {
        const VfxTimelineMarker& marker = VfxMarkers[_nextMarker++];
        const float late = _time - marker.Time;
        if (late <= TooLate && !_isInterrupted && OnMarker) OnMarker(marker, late);
    }
}

void TimelineDirector::SetNormalizedTimeAndEvaluate(float share) {
    _time = engine::Clamp01(share) * Duration;
    Evaluate();
}

void TimelineDirector::Evaluate() {
    for (size_t i = 0; i < Shows.size(); ++i) Evaluate(Shows[i], _shows[i]);
    for (size_t i = 0; i < Clips.size(); ++i) Evaluate(Clips[i], _clips[i]);
}

bool TimelineDirector::Contains(float from, float to) const {
    return _time >= from && (to <= 0 || _time < to);
}

void TimelineDirector::Evaluate(const ShowTrack& track, Show& show) {
    if (!show.Node) return;
    if (!Contains(track.From, track.To)) {
        if (show.Time < 0) return;
        show.Time = -1;
        for (IVFXSampler* const sampler : show.Samplers) sampler->Stop(true);
        return show.Node->SetActive(false);
    }
    if (show.Time < 0 && _isInterrupted) return;
    const float now = _time - track.From;
    const bool begins = show.Time < 0 || now < show.Time;
    if (show.Time < 0) {
        show.Node->SetActive(true);
        std::uint32_t seed = track.Seed;
        for (IVFXSampler* const sampler : show.Samplers) {
            sampler->SetRandomSeed(seed++);
            sampler->Play();
        }
    }
    const float length = (track.To > 0 ? track.To : Duration) - track.From;
    const float share = length > 0 ? engine::Clamp01(now / length) : 0;
    for (IVFXSampler* const sampler : show.Samplers) {
        sampler->Simulate(begins ? now : now - show.Time, begins, share);
    }
    show.Time = now;
}

void TimelineDirector::Evaluate(const ClipTrack& track, Clip& clip) {
    if (!clip.Animator) return;
    if (!Contains(track.From, track.To) || _isInterrupted) {
        if (clip.Id) clip.Animator->RemoveClip(clip.Id);
        clip.Id = 0;
        return;
    }
    if (!clip.Id) clip.Id = clip.Animator->AddClip(track.Clip);
    clip.Animator->SetClipTime(clip.Id, track.ClipTime + _time - track.From);
}

}  // namespace fight
