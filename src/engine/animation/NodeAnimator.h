#pragma once

#include "engine/animation/Animator.h"
#include "engine/core/DataAsset.h"
#include "engine/core/Ease.h"
#include "engine/core/FieldTypes.h"

namespace engine {

/// How nodes move, seen from the one that plays it.
class AnimationClip final : public DataAsset {
public:
    struct Key {
        float Time = 0;
        Vector3 Position, Rotation;  ///< local; degrees
        Vector3 Scale = Vector3::One;
        engine::Ease Ease = engine::Ease::InOutSine;  ///< on the way to this key
        FIELDS(Key, Time, Position, Rotation, Scale, Ease)
    };
    struct Track {
        std::string Path;  ///< of the node; empty for the one that plays it
        std::vector<Key> Keys;
        FIELDS(Track, Path, Keys)
    };
    std::vector<Track> Tracks;
    OBJECT_FIELDS(AnimationClip, DataAsset, Tracks)

    float Length() const;
};

/// Plays clips on its node and those below it, by the names of the assets.
class NodeAnimator final : public Animator {
public:
    std::vector<Ref<AnimationClip>> Clips;
    OBJECT_FIELDS(NodeAnimator, Animator, Clips)

    float LengthOf(std::string_view clip) const override;
    void Evaluate() override;

private:
    const AnimationClip* Find(std::string_view name) const;
};

}  // namespace engine
