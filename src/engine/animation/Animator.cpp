/*
 * Keeps the list of enabled animators and the two layers that each one shows. Callers set states,
 * clips and times; a subclass's `Evaluate` then reads the outcome through `Current`.
 */
#include "engine/animation/Animator.h"

#include <algorithm>

namespace engine {
namespace {

std::vector<Animator*>& Running() {
    static std::vector<Animator*> animators;
    return animators;
}

}  // namespace

const std::vector<Animator*>& Animator::All() { return Running(); }
void Animator::OnEnable() { Running().push_back(this); }
void Animator::OnDisable() { std::erase(Running(), this); }

void Animator::Play(std::string_view state, float time) {
    _states.To.Clip = state;
    _states.To.Time = time;
    // Ends any blend: with the full weight on `To`, what is left in `From` no longer counts.
    _states.Share = 1;
}

void Animator::Blend(std::string_view from, float fromTime, std::string_view to, float time,
                     float share) {
    // Must come first, as `Play` resets the share to 1.
    Play(to, time);
    _states.From.Clip = from;
    _states.From.Time = fromTime;
    _states.Share = share;
}

Animator::ClipId Animator::AddClip(std::string_view clip) {
    // Ids start at 1 and aren't reused, so removing a clip twice does no harm.
    _clips.push_back({++_lastClip, {.To = {std::string(clip)}}});
    return _lastClip;
}

void Animator::SetClipTime(ClipId id, float time) {
    for (Clip& clip : _clips) {
        if (clip.Id == id) clip.What.To.Time = time;
    }
}

void Animator::RemoveClip(ClipId id) {
    std::erase_if(_clips, [id](const Clip& clip) { return clip.Id == id; });
}

const Animator::Shown* Animator::Current() const {
    if (!_clips.empty()) return &_clips.back().What;
    return _states.To.Clip.empty() ? nullptr : &_states;
}

}  // namespace engine
