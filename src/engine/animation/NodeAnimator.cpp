/*
 * Samples keyframe clips and writes the result to the local transforms of nodes. `Evaluate` takes
 * the topmost layer from `Animator::Current`, finds its clips by name, computes a `Place` per
 * track with `At` and mixes in the outgoing clip during a blend.
 */
#include "engine/animation/NodeAnimator.h"

#include <algorithm>

#include "engine/core/Node.h"

namespace engine {
namespace {

struct Place {
    Vector3 Position;
    Quaternion Rotation;
    Vector3 Scale;

    explicit Place(const AnimationClip::Key& key)
        : Position(key.Position), Rotation(Quaternion::Euler(key.Rotation)), Scale(key.Scale) {}
    void MoveTo(const Place& other, float share) {
        Position = LerpUnclamped(Position, other.Position, share);
        Rotation = Slerp(Rotation, other.Rotation, share);
        Scale = LerpUnclamped(Scale, other.Scale, share);
    }
};

// `keys` must not be empty and must be in ascending order of time. Before the first key its place
// is returned, after the last key that one's. With keys at 0 and 2, time 0.5 gives a share of
// 0.25, which the later key's ease then shapes.
Place At(const std::vector<AnimationClip::Key>& keys, float time) {
    const auto next =
        std::find_if(keys.begin(), keys.end(), [time](const auto& key) { return key.Time > time; });
    if (next == keys.begin()) return Place(*next);
    Place place(next[-1]);
    if (next != keys.end()) {
        // Can't divide by zero: the previous key is at or before `time`, and the next one is after
        // it.
        const float share = (time - next[-1].Time) / (next->Time - next[-1].Time);
        place.MoveTo(Place(*next), Evaluate(next->Ease, share));
    }
    return place;
}

}  // namespace

float AnimationClip::Length() const {
    float length = 0;
    for (const Track& track : Tracks) {
        if (!track.Keys.empty()) length = std::max(length, track.Keys.back().Time);
    }
    return length;
}

const AnimationClip* NodeAnimator::Find(std::string_view name) const {
    for (const Ref<AnimationClip>& clip : Clips) {
        if (clip && clip->Name() == name) return clip.Get();
    }
    return nullptr;
}

float NodeAnimator::LengthOf(std::string_view clip) const {
    const AnimationClip* const found = Find(clip);
    return found ? found->Length() : 0;
}

void NodeAnimator::Evaluate() {
    const Shown* const shown = Current();
    const AnimationClip* const clip = shown ? Find(shown->To.Clip) : nullptr;
    // An unknown clip leaves the nodes where they are.
    if (!clip) return;
    // Null if no blend is under way or the old clip is unknown; the new clip then counts fully.
    const AnimationClip* const before = shown->Share < 1 ? Find(shown->From.Clip) : nullptr;
    for (const AnimationClip::Track& track : clip->Tracks) {
        Node* const node = track.Path.empty() ? &SceneNode() : SceneNode().Find(track.Path);
        if (!node || track.Keys.empty()) continue;
        Place place = At(track.Keys, shown->To.Time);
        if (before) {
            for (const AnimationClip::Track& other : before->Tracks) {
                // Tracks are paired by path. One that only the new clip has isn't blended, and one
                // that only the old clip has isn't applied.
                if (other.Path != track.Path || other.Keys.empty()) continue;
                place.MoveTo(At(other.Keys, shown->From.Time), 1 - shown->Share);
            }
        }
        node->SetLocalPosition(place.Position);
        node->SetLocalRotation(place.Rotation);
        node->SetLocalScale(place.Scale);
    }
}

}  // namespace engine
