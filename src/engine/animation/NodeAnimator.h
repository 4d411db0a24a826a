#pragma once

#include "engine/animation/Animator.h"
#include "engine/core/DataAsset.h"
#include "engine/core/Ease.h"
#include "engine/core/FieldTypes.h"

namespace engine {

/// Describes how nodes move, relative to the node that plays the clip.
class AnimationClip final : public DataAsset {
public:
    struct Key {
        float Time = 0;
        Vector3 Position, Rotation;  ///< local; the rotation in degrees
        Vector3 Scale = Vector3::One;
        engine::Ease Ease = engine::Ease::InOutSine;  ///< between the previous key and this one
        FIELDS(Key, Time, Position, Rotation, Scale, Ease)
    };
    struct Track {
        std::string Path;  ///< of the node; empty for the one that plays the clip
        std::vector<Key> Keys;
        FIELDS(Track, Path, Keys)
    };
    std::vector<Track> Tracks;
    OBJECT_FIELDS(AnimationClip, DataAsset, Tracks)

    float Length() const;
};

/// Plays clips on its node and that node's descendants. Clips are identified by their asset names.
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
