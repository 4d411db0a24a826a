/*
 * Moves a timeline's time forward and shows the clips that belong to it. `OnCreate` gathers all
 * clips in one list and works out their ends and blends, on which everything later relies.
 * `Advance` then moves the time, reports markers, deals with the end and calls `Evaluate`, which
 * switches clips on or off before it hands the playing ones to their mixers.
 */
#include "fight/timelines/TimelineDirector.h"

#include <algorithm>
#include <limits>

namespace fight {

void TimelineDirector::OnCreate() {
    // `PassMarkers` stops at the first marker that is still ahead, so they must be in order of
    // time.
    std::ranges::sort(VfxMarkers, {}, &VfxTimelineMarker::Time);
    _run.Owner = &SceneNode();
    // `_clips` points into these lists, so they must not grow or shrink afterwards. `Blend` needs
    // the ends of all clips and therefore follows the last `Add`.
    for (ShowTrack& clip : Shows) Add(clip);
    for (ClipTrack& clip : Clips) Add(clip);
    for (const auto& clip : Tracks) {
        if (clip) Add(*clip);
    }
    Blend();
    for (TimelineClip* const clip : _clips) clip->OnCreate();
}

void TimelineDirector::Add(TimelineClip& clip) {
    const TimelineClipKind* const kind = TimelineClip::FindKind(clip.Class().Name);
    clip._run = &_run;
    clip._end = clip.To > 0 ? clip.To
                : kind      ? clip.From + kind->UsualLength
                            : std::numeric_limits<float>::infinity();
    // With a `Duration` of 0.5, an endless clip from 0.1 gets a length of 0.4. The maximum keeps a
    // clip that begins after `Duration` from cutting its length below zero.
    clip._length = std::min(clip._end, std::max(Duration, clip.From)) - clip.From;
    _clips.push_back(&clip);
    auto mixer = clip.CreateTrackMixer();
    if (!mixer) return;
    const auto mixed = std::ranges::find_if(_mixed, [&](const Mixed& each) {
        return &each.Clips.front()->Class() == &clip.Class() &&
               each.Clips.front()->BindingId == clip.BindingId;
    });
    if (mixed != _mixed.end()) {
        mixed->Clips.push_back(&clip);
    } else {
        _mixed.push_back({std::move(mixer), {&clip}, {}});
    }
}

void TimelineDirector::Blend() {
    for (TimelineClip* const clip : _clips) {
        for (TimelineClip* const next : _clips) {
            const float overlap = clip->_end - next->From;
            if (&clip->Class() != &next->Class() || clip->BindingId != next->BindingId ||
                next->From <= clip->From || overlap <= 0 || clip->_end > next->_end) {
                continue;
            }
            // If one clip lasts from 0 to 2 and the next from 1.5 to 4, both blend for 0.5 s.
            // Clips that lie within another one don't blend.
            clip->_blendOut = next->_blendIn = overlap;
        }
    }
}

void TimelineDirector::SetBindings(const TimelineBindingTable& bindings, engine::Node* character) {
    _run.Bindings = bindings;
    _run.Character = character;
}

void TimelineDirector::Play() {
    // The time is kept, so a start time is set beforehand. Manual mode has to be enabled
    // afterwards, as it is reset here.
    _isPlaying = true;
    _isManual = _isInterrupted = false;
    Begin();
}

void TimelineDirector::Begin() {
    _nextMarker = 0;
    _evaluated = _time;
    for (TimelineClip* const clip : _clips) clip->OnGraphStart();
}

void TimelineDirector::Stop() {
    _isPlaying = false;
    for (TimelineClip* const clip : _clips) {
        End(*clip);
        clip->OnGraphStop();
    }
    for (Mixed& mixed : _mixed) mixed.Mixer->ProcessFrame({});
}

void TimelineDirector::Advance(float seconds) {
    if (!_isPlaying || _isManual) return;
    _time += seconds * _speed;
    PassMarkers();
    if (!_isPlaying) return;  // a marker has stopped it
    if (_time >= Duration) {
        if (_wrapMode == TimelineWrapMode::None || _isInterrupted) {
            Evaluate();  // show clips that began in the last moment
            Stop();
            if (OnStopped) OnStopped();
            return;
        }
        if (_wrapMode == TimelineWrapMode::Loop && Duration > 0) {
            // At a `Duration` of 0.5, a time of 0.52 becomes 0.02. Markers before the end have
            // been passed above; those up to 0.02 follow now.
            _time = engine::Repeat(_time, Duration);
            Begin();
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
        // After a start at 0.5, a marker at 0.3 is still reported, 0.2 s late, but one at 0.1 is
        // skipped.
        if (late <= TooLate && !_isInterrupted && OnMarker) OnMarker(marker, late);
    }
}

void TimelineDirector::SetNormalizedTimeAndEvaluate(float share) {
    SetTime(engine::Clamp01(share) * Duration);
    Evaluate();
}

void TimelineDirector::Evaluate() {
    for (TimelineClip* const clip : _clips) Evaluate(*clip);
    for (Mixed& mixed : _mixed) {
        mixed.Playing.clear();
        std::ranges::copy_if(mixed.Clips, std::back_inserter(mixed.Playing),
                             &TimelineClip::IsPlaying);
        mixed.Mixer->ProcessFrame(mixed.Playing);
    }
    _evaluated = _time;
}

void TimelineDirector::Evaluate(TimelineClip& clip) {
    // A clip that is shorter than a frame is shown for one frame.
    const bool isNow = _time >= clip.From && (_time < clip._end || _evaluated < clip.From);
    const bool mayPlay = !_isInterrupted || (clip._isPlaying && clip.OutlastsInterrupt());
    if (!isNow || !mayPlay || !clip.MeetsCondition()) return End(clip);

    clip._time = _time - clip.From;
    const auto share = [](float time, float blend) {
        return blend > 0 ? engine::Clamp01(time / blend) : 1;
    };
    // In the middle of an overlap of 0.5 s, 0.25 / 0.5 gives both clips a weight of 0.5.
    clip._weight = share(clip._time, clip._blendIn) * share(clip._end - _time, clip._blendOut);
    if (!std::exchange(clip._isPlaying, true)) clip.OnBehaviourPlay();
    clip.ProcessFrame();
}

void TimelineDirector::End(TimelineClip& clip) {
    // Callers may end a clip that isn't playing; the exchange limits the call to one for each time
    // it has played.
    if (std::exchange(clip._isPlaying, false)) clip.OnBehaviourPause();
}

}  // namespace fight
